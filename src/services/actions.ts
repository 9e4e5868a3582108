import { reactive, toRaw } from 'vue'
import { isCancelled } from '@/core/alert/alert'
import { tell } from '@/core/alert/questions'
import { quietly, type ErrorBody } from '@/core/http'
import { noteChange } from './registry'

interface Action<Answer> {
  /** Changes what the person sees before the server has answered. Returns the way back. */
  show?: () => () => void
  send: () => Promise<Answer>
  /** Puts in place what only the answer holds. */
  settle?: (answer: Answer) => void
  /** Key of the words that tell that it is done. */
  done?: string
  /** Key of the words for a failure; null when the screen shows it. Without it the request tells it as every other. */
  failed?: string | null | ((failure: ErrorBody) => string)
  /** How long these words stay, in ms. */
  duration?: number
}

const running = reactive(new Map<object, string[]>())

/** Whether the server still works on something that the person did to a record. */
export const isActing = (record: object, name: string) => running.get(toRaw(record))?.includes(name) ?? false

/**
 * What a person does to a record: seen at once, undone when it fails, and done one at a time,
 * so that a second press sends nothing. Returns whether it was done.
 */
export async function act<Answer>(
  record: object,
  name: string,
  { show, send, settle, done, failed, duration }: Action<Answer>,
) {
  if (isActing(record, name)) return false
  const key = toRaw(record)
  running.set(key, [...(running.get(key) ?? []), name])
  if (show) noteChange(record, true)
  const putBack = show?.()
  try {
    const sending = send()
    const answer = await (failed === undefined ? sending : quietly(sending))
    settle?.(answer)
    if (done) tell(done, duration)
    return true
  } catch (failure) {
    putBack?.()
    if (isCancelled(failure)) return false // the person was asked something on the way
    if (failure instanceof Error) throw failure // a fault of the client, not of the call
    const words = typeof failed === 'function' ? failed(failure as ErrorBody) : failed
    if (words && (failure as ErrorBody)?.status !== 401) tell(words, duration) // a lost session has words of its own
    return false
  } finally {
    const others = running.get(key)!.filter((each) => each !== name)
    if (others.length) running.set(key, others)
    else {
      running.delete(key)
      noteChange(record)
    }
  }
}

/**
 * For a call that only turns a switch over: another person or window may have done so already, and would find it turned
 * back. Reads what holds the switch first; a record that doesn't tell it has it off.
 */
export async function setSwitch<Holder extends object, Answer>(
  wanted: boolean,
  read: () => Promise<Holder | undefined>,
  name: keyof Holder,
  turnOver: () => Promise<Answer>,
) {
  const holder = await read()
  if (!holder || Boolean(holder[name]) !== wanted) return turnOver()
}

/** For taking something back: what is gone already, as from another window, counts as taken back. */
export async function withdraw(answer: Promise<unknown>) {
  const isGone = ({ status }: ErrorBody) => status === 404
  await quietly(answer, isGone).catch((failure) => {
    if (!isGone(failure)) throw failure
  })
  return null
}

interface Entry {
  user: { id: number }
}

/** Takes a person out of a list of likes or reactions. Returns whether they were in it. */
export function removePerson(entries: Entry[], userId: number) {
  const count = entries.length
  for (let index = count - 1; index >= 0; index--)
    if (Number(entries[index].user.id) === Number(userId)) entries.splice(index, 1)
  return entries.length < count
}

/** Puts a person into a list once, however often it is told. Returns whether they are new in it. */
export function addPerson<Kind extends Entry>(entries: Kind[], entry: Kind) {
  const isNew = !removePerson(entries, entry.user.id)
  entries.push(entry)
  return isNew
}
