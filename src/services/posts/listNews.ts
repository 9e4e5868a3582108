import type { Page } from '@/core/growingList'
import { expectMove } from '@/core/page/presses'
import { RoleStore } from '@/core/roles'
import { isReloading } from '@/core/router/moves'
import { stagger } from '@/core/stagger'
import { User } from '@/core/user/user'
import { getMoment } from '@/services/registry'
import { getNew, toVersion, type PostPages } from './pages'
import { Posts } from './posts'
import type { Post } from './records'

type Version = ReturnType<typeof toVersion>

/** How far a list looks for its own posts, in pages. */
const longestWay = 10

/** Whether it has been corrected or commented on since. */
function isChanged(post: Post, before: Version) {
  const { editedAt, comments } = toVersion(post)
  return editedAt !== before.editedAt || comments > before.comments
}

/** Whether a list has this post, which hasn't gone up since: what the server has behind it is older than the list. */
export const isInPlace = ({ versions, posts }: PostPages, post: Post) =>
  posts.includes(post) && !isChanged(post, versions.get(post)!)

/** The reader wants to hear of it, and hasn't done it here. */
const isTold = ({ id, workspace }: Post) => !RoleStore.has(`${workspace?.id}_SILENT`) && !Posts.isChangedHere(id)
/** The last word is the reader's own. */
const isOwn = ({ user, comments }: Post) => User.isMe((comments?.at(-1)?.user ?? user)?.id)

/**
 * Whether others have done something on the first page: a correction, a comment, or a new post above one that is as it was.
 * What is below that has only moved up, as others have gone.
 */
function findNews(first: Post[], known: Map<Post, Version>) {
  const isSame = (post: Post) => known.has(post) && !isChanged(post, known.get(post)!)
  const last = first.findLastIndex(isSame)
  function isNews(post: Post, place: number) {
    const before = known.get(post)
    if (before && post.edited_at !== before.editedAt) return true
    return !isOwn(post) && (before ? !isSame(post) : last < 0 || place < last)
  }
  return first.some((post, place) => isNews(post, place) && isTold(post))
}

/** What comes by itself takes no press that was for what lay there; after one's own, the next is for what has come there. */
const prepareMove = () => isReloading() || expectMove()

function replace(list: PostPages, batches: Post[][]) {
  const posts = batches.flat()
  if (list.posts.some((post, index) => post !== posts[index])) prepareMove()
  list.show(batches, posts)
}

/** Posts that are deleted, or closed to the reader, leave the list. */
export function leaveOut(list: PostPages) {
  if (!list.posts.some(({ isDeleted }) => isDeleted)) return
  prepareMove()
  list.show(list.batches.map((posts) => getNew(posts)))
}

function begin(list: PostPages, { items, hasMore }: Page<Post>) {
  replace(list, [getNew(items)])
  Object.assign(list, { hasMore, hasFailed: false, hasNews: false, firstPage: 1, page: 1 })
  note(list)
}

/** How the posts of a list were before a page was last asked for, which changes them in place, or as it began. */
const seen = new WeakMap<PostPages, Map<Post, Version>>()
/** Returns when that was. */
function note(list: PostPages) {
  seen.set(list, new Map(list.posts.map((post) => [post, toVersion(post)])))
  return getMoment()
}

/** The others may have changed as well, but for what has been read since. */
function tellNews(list: PostPages, first: Page<Post>, askedAt: number) {
  if (list.hasNews || !findNews(getNew(first.items), seen.get(list)!)) return
  list.hasNews = true
  Posts.noteOutdated(askedAt)
}

/** When the answer was asked for that a list has heard last. */
const heard = new WeakMap<PostPages, number>()
/** An answer that was asked for before another one that has been heard says nothing. */
function hears(list: PostPages, askedAt: number) {
  const isNewer = askedAt > (heard.get(list) ?? 0)
  if (isNewer) heard.set(list, askedAt)
  return isNewer
}

/**
 * Looks at the first page as it is by now. Whoever `mayBegin` with it, asked once it is there, gets it as their list, which
 * is what this returns. For everybody else the list stays, and says whether there is news.
 */
export async function look(list: PostPages, mayBegin = () => false) {
  leaveOut(list)
  const askedAt = note(list)
  const { listChanges } = Posts
  const first = await list.loadAnew(1)
  if (!hears(list, askedAt)) return false
  const begins = !list.posts.length || (!list.isLoading && mayBegin())
  if (!begins) tellNews(list, first, askedAt)
  else {
    begin(list, first)
    if (listChanges !== Posts.listChanges) lookSoon(list) // this answer may be older than that
  }
  return begins
}

const turns = new WeakMap<PostPages, ReturnType<typeof stagger>>()
/** After an event that doesn't tell whether it concerns a list, as one that takes only some of the posts. */
export function lookSoon(list: PostPages) {
  const turn = turns.get(list) ?? stagger(() => look(list).catch(() => {}), { within: 10_000, rest: 10_000 })
  turns.set(list, turn)
  if (!list.hasNews) turn.ask()
}

/**
 * Loads a list anew, as far as somebody had come: nobody else puts anything into it. `keepsOrder` is for what others add to:
 * that comes at the end.
 */
export async function loadAgain(list: PostPages, keepsOrder = false) {
  leaveOut(list)
  const askedAt = getMoment()
  const batches: Post[][] = []
  let { firstPage: page, hasMore } = list
  for (; ; page++) {
    const answer = await list.loadAnew(page)
    batches.push(getNew(answer.items, batches.flat()))
    hasMore = answer.hasMore
    if (!hasMore || page >= list.page) break
  }
  if (!hears(list, askedAt)) return
  const posts = batches.flat()
  const stayed = list.posts.filter((post) => posts.includes(post))
  replace(list, keepsOrder ? [[...stayed, ...getNew(posts, stayed)]] : batches)
  Object.assign(list, { hasMore, page })
}

/**
 * What follows a list of which posts may have gone or moved. A `next` page that repeats some of it tells where that begins.
 * Else the first ones of it may have moved up to the end of the page before, which is asked once more. If neither holds a
 * post that is where it was, more has come than the list is long: it looks for a page that does, and ends there if that is too
 * far. Or so many have gone that it has to look from the first page on.
 */
export async function findOlder(list: PostPages, next: Page<Post> & { page: number }, isRepeated: boolean) {
  const askedAt = note(list)
  let first: Promise<Page<Post>> | undefined
  const askFirst = () => (first ??= list.loadAnew(1))
  let { items, hasMore, page } = next
  if (!isRepeated) items = [...(await list.loadAnew(list.page)).items, ...items]

  const isListed = (post: Post) => list.posts.includes(post)
  let isKnown = (post: Post) => isInPlace(list, post)
  if (!items.some(isKnown)) {
    const top = await askFirst()
    if (getNew(top.items).every(isListed) || top.items.some(isKnown) || !list.posts.some(isKnown)) {
      isKnown = isListed
      if (!items.some(isListed)) {
        ;({ items, hasMore } = top)
        page = 1
      }
    }
  }
  const findOld = () => {
    const last = items.findLastIndex(isKnown)
    return last < 0 ? [] : getNew(items.slice(last + 1), list.posts)
  }
  for (let way = 1; hasMore && !findOld().length && way < longestWay; way++) {
    const further = await list.loadAnew(++page)
    items = [...items, ...further.items]
    hasMore = further.hasMore
  }
  // Others may have gone up.
  if (!list.hasNews && (isRepeated || page > next.page)) tellNews(list, await askFirst(), askedAt)
  const older = findOld()
  const isFar = hasMore && !older.length
  list.hasNews ||= isFar
  return { items: older, hasMore: hasMore && !isFar, page }
}
