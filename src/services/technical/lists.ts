/** Divides a list into two columns. If the number is odd, the first one is longer. */
export function toColumns<Entry>(entries: Entry[]): [Entry[], Entry[]] {
  const half = Math.ceil(entries.length / 2)
  return [entries.slice(0, half), entries.slice(half)]
}

/** The record as JSON, with its members sorted by name. Deeper levels keep their order. */
export const toSortedText = (record: Record<string, unknown>) =>
  JSON.stringify(
    Object.fromEntries(
      Object.keys(record)
        .sort()
        .map((name) => [name, record[name]]),
    ),
    null,
    2,
  )

const longest = 10
/** Adds a query to the history: the latest first, without duplicates. */
export const remember = (history: string[], query: string) =>
  query ? [query, ...history.filter((each) => each !== query)].slice(0, longest) : history
