/** In two columns; the first one is never the shorter. */
export function toColumns<Entry>(entries: Entry[]): [Entry[], Entry[]] {
  const half = Math.ceil(entries.length / 2)
  return [entries.slice(0, half), entries.slice(half)]
}

/** The names in their order, each with its value; what lies deeper keeps its own order. */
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
/** The latest first, each once. */
export const remember = (history: string[], query: string) =>
  query ? [query, ...history.filter((each) => each !== query)].slice(0, longest) : history
