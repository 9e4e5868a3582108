const textIds = /((?:["_]i|[a-z]I)d": ?)"([1-9]\d{0,14})"/g

/**
 * Some servers now and then write an id as text, but the client compares numbers. So ids become numbers wherever an
 * answer is parsed, which takes a millisecond for thousands of records.
 */
export const parseRecords = (text: string) => JSON.parse(text.replace(textIds, '$1$2'))

/** Converts ids in data that is already parsed. */
export const readRecords = <Data>(data: Data): Data => data && parseRecords(JSON.stringify(data))

/** Some servers leave empty lists out: this adds them. */
export function addLists<Data extends object>(record: Data, ...names: (keyof Data)[]) {
  for (const name of names) record[name] ??= [] as Data[keyof Data]
  return record
}

export const withLists = <Data extends object>(answer: Promise<Data>, ...names: (keyof Data)[]) =>
  answer.then((data) => addLists(data, ...names))

/**
 * The record that a save has stored. Some servers answer only "ok", {} or its id: then it is as it was sent, and a new
 * one may still lack its id.
 */
export async function savedRecord<Data>(answer: Promise<Data>, sent: object) {
  const data = await answer
  const members = data && typeof data === 'object' ? Object.entries(data) : []
  const known = sent as Record<string, unknown>
  const isRecord = members.some(([name, value]) => name !== 'id' && name in sent && typeof value === typeof known[name])
  return isRecord ? data : ({ ...sent, ...Object.fromEntries(members.filter(([name]) => name === 'id')) } as Data)
}
