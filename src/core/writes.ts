import { person } from './user/person'

/**
 * The server keeps its answers to writes, and compares what decisions rest on. It says so among its settings: any other
 * gets only what the interface names.
 */
export const knowsWriteIds = () => person.hasRole('HAS_WRITE_IDS')

/**
 * The id of one press. Only who must find out after a reload what became of it makes one, and sends it within the
 * record: `{ ...record, ...newPress() }`. All other writes get theirs by themselves.
 */
export interface Press {
  $$write?: string
}

const newId = () =>
  `${person.getUserObject()?.id ?? 0}.${[...crypto.getRandomValues(new Uint32Array(3))].map((part) => part.toString(36)).join('')}`

export const newPress = (): Press => (knowsWriteIds() ? { $$write: newId() } : {})

/** The id with which a body travels. It stands in the body itself, or in the record that this holds. */
export function nameWrite(body: unknown) {
  if (!knowsWriteIds()) return undefined
  const presses = [body, ...Object.values(Object(body))] as (Press | null | undefined)[]
  return presses.find((each) => each?.$$write)?.$$write ?? newId()
}
