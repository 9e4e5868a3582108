import type { Post } from './records'

type Batches = readonly (readonly Post[])[]

/**
 * The whole list once one of its pages is known anew. What the page no longer names has gone, unless posts above it were
 * added or taken away: then it may have slipped to the next page or the one before, and stays.
 */
export function placePage(batches: Batches, index: number, fresh: Post[]): Post[] {
  const isFresh = new Set(fresh)
  const old = batches[index]
  const stayed = old.filter((post) => isFresh.has(post))
  const getOthers = (posts: readonly Post[]) => posts.filter((post) => !isFresh.has(post))
  const before = batches.slice(0, index).flat()
  const after = batches.slice(index + 1).flat()
  if (!stayed.length) return [...getOthers(before), ...fresh, ...(fresh.length ? old : []), ...getOthers(after)]

  const [first, last] = [stayed[0], stayed.at(-1)!]
  const hasAdded = fresh.indexOf(last) >= stayed.length
  const slippedUp = index && !hasAdded ? old.slice(0, old.indexOf(first)) : []
  const slippedDown = hasAdded ? old.slice(old.indexOf(last) + 1) : []
  return [...getOthers(before), ...slippedUp, ...fresh, ...slippedDown, ...getOthers(after)]
}

/**
 * The posts in their new order. Those that were shown already stay in the batch in which they came, so that their cards
 * are as the reader has left them.
 */
export function keepBatches(batches: Batches, posts: Post[]): Post[][] {
  const places = new Map(batches.flatMap((batch, index) => batch.map((post) => [post, index])))
  const kept: Post[][] = batches.map(() => [])
  // From the end: posts are new above the others, and those that change move up.
  let current = batches.length - 1
  for (const post of [...posts].reverse()) {
    current = Math.min(current, places.get(post) ?? current)
    kept[current].unshift(post)
  }
  return kept
}
