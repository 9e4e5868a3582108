import type { Transition } from '@uirouter/core'
import { getCache } from '@/core/cache'
import { Broadcast } from '@/core/dispatcher'
import { getEntryId, isReload, isReturn } from '@/core/router/history'
import { User } from '@/core/user/user'
import type { FeedContent } from './feed'

const capacity = 10
const cache = getCache('posts')

/** The feeds behind the entries of the browser's history, the latest last. */
const kept = new Map<string, FeedContent>()
const changesAt = new WeakMap<FeedContent, number>()

/** Going back shows the feed as it was left; a reload, with what has changed since. */
export async function findKept(transition: Transition) {
  const feed = kept.get(getEntryId())
  if (isReload(transition)) await feed?.refresh()
  return isReload(transition) || isReturn(transition) ? feed : undefined
}

/** Answers whether somebody has come back to it. */
export function keep(feed: FeedContent) {
  feed.isShown = true
  const id = getEntryId()
  kept.delete(id)
  kept.set(id, feed)
  if (kept.size > capacity) kept.delete(kept.keys().next().value!)
  // Deleted or edited meanwhile: the list catches up while it is being read.
  const changes = changesAt.get(feed)
  const isBack = changes !== undefined
  if (isBack && changes !== cache.changes) feed.refresh()
  return isBack
}

/** What was done to posts on the screen that closes shows in the other lists too. */
export function leave(feed: FeedContent) {
  feed.isShown = false
  changesAt.set(feed, cache.changes)
  for (const other of kept.values()) if (other !== feed) other.pages.replace(feed.pages.posts)
  for (const post of feed.pages.posts) post.putAway()
}

Broadcast.addListener('posts:update-tree', (notification: { workspace_id?: number }) => {
  for (const feed of kept.values()) feed.announce(notification)
})
User.onPersonChange(() => kept.clear())
