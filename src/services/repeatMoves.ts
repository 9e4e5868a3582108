interface Chain<Entry> {
  entry: Entry
  place: number
  previous?: Chain<Entry>
}

/** The most entries that still follow each other as before: the others are those that somebody has moved. */
function findUnmoved<Entry>(before: Entry[], after: Entry[]) {
  const places = new Map(before.map((entry, index) => [entry, index]))
  /** By its length, the chain that ends at the earliest place. */
  const chains: Chain<Entry>[] = []
  let best: Chain<Entry> | undefined
  for (const entry of after) {
    const place = places.get(entry)
    if (place === undefined) continue
    let [length, longest] = [0, chains.length]
    while (length < longest) {
      const middle = (length + longest) >> 1
      if (chains[middle].place < place) length = middle + 1
      else longest = middle
    }
    const isLongest = length === chains.length
    chains[length] = { entry, place, previous: chains[length - 1] }
    if (isLongest) best = chains[length]
  }
  const unmoved = new Set<Entry>()
  for (let chain = best; chain; chain = chain.previous) unmoved.add(chain.entry)
  return unmoved
}

/**
 * Repeats in a list, as colleagues have arranged it by now, what somebody has moved or added in it: each such entry comes
 * behind the one that it follows for them. What has gone stays gone.
 */
export function repeatMoves<Entry>(before: Entry[], after: Entry[], now: Entry[]): Entry[] {
  const [known, there, unmoved] = [new Set(before), new Set(now), findUnmoved(before, after)]
  const moved = new Set<Entry>()
  const [first, followers] = [[] as Entry[], new Map<Entry, Entry[]>()]
  let current = first
  for (const entry of after) {
    if (!there.has(entry) && known.has(entry)) continue
    if (unmoved.has(entry)) followers.set(entry, (current = []))
    else {
      moved.add(entry)
      current.push(entry)
    }
  }
  const others = now.filter((entry) => !moved.has(entry))
  return [...first, ...others.flatMap((entry) => [entry, ...(followers.get(entry) ?? [])])]
}
