import { expectMove } from '@/core/page/presses'
import { isReloading } from '@/core/router/moves'
import type { Post } from './records'

type Batches = readonly (readonly Post[])[]
type LoadPage = (page: number) => Promise<{ items: Post[] }>

/**
 * Puts a newly loaded page into the list of posts. Posts that are missing from it are removed, unless posts were added
 * or removed above: they may then be on the page before or after, and stay.
 */
export function insertPage(batches: Batches, index: number, fresh: Post[], hasMore = true): Post[] {
  const isFresh = new Set(fresh)
  const old = batches[index]
  const stayed = old.filter((post) => isFresh.has(post))
  const getOthers = (posts: readonly Post[]) => posts.filter((post) => !isFresh.has(post))
  const before = batches.slice(0, index).flat()
  const after = batches.slice(index + 1).flat()
  if (!stayed.length)
    return [...getOthers(before), ...fresh, ...(fresh.length && hasMore ? getOthers(old) : []), ...getOthers(after)]

  const [first, last] = [stayed[0], fresh.findLast((post) => old.includes(post))!]
  const hasAdded = fresh.indexOf(last) >= stayed.length
  const slippedUp = index && !hasAdded ? old.slice(0, old.indexOf(first)) : []
  const slippedDown = hasAdded && hasMore ? getOthers(old.slice(old.indexOf(last) + 1)) : []
  return [...getOthers(before), ...slippedUp, ...fresh, ...slippedDown, ...getOthers(after)]
}

/**
 * What has been changed or answered is at the top by now. Where somebody has read it, it stays: only new posts come above.
 * `next` follows the page. Where that ends as it did, with posts that came before `next`, others behind them are older ones,
 * which have slipped up since a post has gone. Whoever `isAtTop` keeps the first post in sight, if the server has it first too:
 * new ones come below it.
 */
function keepOrder(shown: Post[], fresh: Post[], next: Post | undefined, isAtTop: boolean): Post[] {
  const isShown = new Set(shown)
  const last = fresh.findLast((post) => isShown.has(post))
  const place = next ? shown.indexOf(next) : shown.length
  const endsAsBefore = !next || (last && shown.indexOf(last) < place)
  const end = endsAsBefore ? fresh.indexOf(last!) + 1 : fresh.length
  const [above, older] = [fresh.slice(0, end), fresh.slice(end)].map((posts) =>
    posts.filter((post) => !isShown.has(post)),
  )
  const start = isAtTop && fresh[0] === shown[0] ? 1 : 0
  return [...shown.slice(0, start), ...above, ...shown.slice(start, place), ...older, ...shown.slice(place)]
}

/**
 * Divides the posts into their pages again. A post that was already shown stays in its page if possible, so that its
 * card isn't created anew.
 */
export function keepBatches(batches: Batches, posts: Post[]): Post[][] {
  const batchOf = new Map(batches.flatMap((batch, index) => batch.map((post) => [post, index])))
  const kept: Post[][] = batches.map(() => [])
  // Starting at the end, since new and changed posts are at the top.
  let current = batches.length - 1
  for (const post of [...posts].reverse()) {
    current = Math.min(current, batchOf.get(post) ?? current)
    kept[current].unshift(post)
  }
  return kept
}

/**
 * Posts that are missing from a newly loaded page may have moved to the one before, or to the top. Loads these to find out
 * which are really gone.
 */
async function findGone(missing: Post[], before: number, load: LoadPage) {
  if (!missing.length || !before) return missing
  const ask = (page: number) => load(page).catch(() => ({ items: missing }))
  const pages = await Promise.all([...new Set([1, before])].map(ask))
  return missing.filter((post) => !pages.some(({ items }) => items.includes(post)))
}

/** The list after one of its pages has been loaded again. `number` is the server's for that page. */
export async function placePage(
  batches: Batches,
  index: number,
  fresh: Post[],
  number: number,
  load: LoadPage,
  { hasMore, isAtTop, isInOrder }: { hasMore: boolean; isAtTop: boolean; isInOrder: boolean },
) {
  const placed = insertPage(batches, index, fresh, hasMore)
  const last = fresh.at(-1)
  const end = placed.indexOf(last!)
  // In a list by the last change, what is older than the last post of a page has only gone on to the next one.
  const isFurtherDown = (post: Post) =>
    placed.indexOf(post) > end || (isInOrder && hasMore && last && post.updated_at <= last.updated_at)
  const isMissing = (post: Post) => !post.isDeleted && !fresh.includes(post) && !isFurtherDown(post)
  const gone = await findGone(batches[index].filter(isMissing), number - 1, load)
  const isThere = (post: Post) => !post.isDeleted && !gone.includes(post)
  const next = placed.slice(end + 1).find(isThere)
  // After one's own deletion or correction, the next press is for what has come there.
  if (!index && !isReloading()) expectMove()
  return keepBatches(batches, keepOrder(batches.flat().filter(isThere), fresh.filter(isThere), next, isAtTop))
}
