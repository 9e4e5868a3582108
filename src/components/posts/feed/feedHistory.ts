import type { Transition } from '@uirouter/core'
import { followChanges } from '@/core/changes'
import { Broadcast } from '@/core/dispatcher'
import { later } from '@/core/later'
import { whenQuiet } from '@/core/page/quiet'
import { loadPart } from '@/core/parts'
import { getEntryId, getShownEntryId, isReload, isReturn, isSameList } from '@/core/router/history'
import { ofPerson } from '@/core/user/person'
import { cardsInView } from '@/components/posts/post/cardsInView'
import { loadNews } from '@/services/posts/pages'
import { Posts } from '@/services/posts/posts'
import { renewRecord } from '@/services/registry'
import type { FeedContent } from './feed'
import { noteReturn } from './returning'

const capacity = 10

/** The feeds behind the entries of the browser's history, the latest last. */
const kept = ofPerson(new Map<string, FeedContent>())

/** Going back shows the feed as it was left; a reload, with what has changed since. */
export async function findLeftFeed(transition: Transition) {
  const feed = kept.get(getEntryId())
  if (!feed || !(isReload(transition) || isReturn(transition))) return undefined
  if (isReload(transition)) await feed.refresh({ isPressed: true })
  else {
    noteReturn()
    void feed.refresh()
  }
  return feed
}

/** The feed that shows, if somebody only chooses other filters there, or how much of each post shows. */
export const findFeedBefore = (transition: Transition) =>
  isSameList(transition) ? kept.get(getShownEntryId()) : undefined

/** Remembers a feed that shows. Returns whether somebody has come back to it. */
export function keepFeed(feed: FeedContent) {
  const isKept = [...kept.values()].includes(feed)
  feed.isShown = true
  const id = getEntryId()
  kept.delete(id)
  kept.set(id, feed)
  if (kept.size > capacity) kept.delete(kept.keys().next().value!)
  return isKept
}

export const leaveFeed = (feed: FeedContent) => void (feed.isShown = false)

Broadcast.addListener('posts:update-tree', (notification) => {
  for (const feed of kept.values()) feed.announce(notification)
})

Broadcast.addListener('posts:status', (id) => {
  for (const feed of kept.values()) feed.announceStatus(id)
})

const findShown = () => [...kept.values()].filter((feed) => feed.isShown)

async function refresh() {
  await Promise.all(findShown().map((feed) => feed.refresh()))
  readSoon()
}
followChanges(['rights'], async (changed) => {
  Posts.noteOutdated()
  // What somebody writes under a campaign moves with it, and would lose the focus.
  if (!changed.includes('everything')) await whenQuiet()
  await refresh()
})

function comeBack() {
  noteReturn()
  void refresh()
}
document.addEventListener('visibilitychange', () => document.hidden || comeBack())
addEventListener('focus', noteReturn) // what has been missed is asked for where live events don't come
Broadcast.addListener('device:app:onstatechange', ({ isActive }) => isActive && comeBack())

/** What others may have changed is asked for again once it has rested in view: as one passes, it would cost too much. */
async function readRested() {
  const inView = [...cardsInView].map(({ post }) => post)
  for (const { pages } of findShown()) {
    const posts = inView.filter((post) => pages.posts.includes(post) && Posts.isOutdated(post))
    if (!posts.length) continue
    await Promise.all(posts.map(renewRecord))
    ;(await loadPart(loadNews)).leaveOut(pages)
  }
}
/** Of the page: what has waited is looked up when it runs. */
let stop = () => {}
function readSoon() {
  stop()
  stop = later(() => readRested().catch(() => {}), 300)
}
Broadcast.addListener('posts:seen', readSoon)
