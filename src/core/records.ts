const textIds = /((?:["_]i|[a-z]I)d": ?)"([1-9]\d{0,14})"/g

/**
 * Some servers write an id as text now and then; the client compares numbers. Where an answer is read is the one place
 * for it, and a text of many thousands of records takes a millisecond more.
 */
export const parseRecords = (text: string) => JSON.parse(text.replace(textIds, '$1$2'))

/** The same for what somebody else has parsed. */
export const readRecords = <Data>(data: Data): Data => data && parseRecords(JSON.stringify(data))

/** Servers leave empty lists out as well: these are there afterwards. */
export function addLists<Data extends object>(record: Data, ...names: (keyof Data)[]) {
  for (const name of names) record[name] ??= [] as Data[keyof Data]
  return record
}

export const withLists = <Data extends object>(answer: Promise<Data>, ...names: (keyof Data)[]) =>
  answer.then((data) => addLists(data, ...names))
