import type { Transition } from '@uirouter/core'
import { Broadcast } from '@/core/dispatcher'
import { getEntryId, getShownEntryId, isReload, isReturn, isSameList } from '@/core/router/history'
import { ofPerson } from '@/core/user/person'
import { Posts } from '@/services/posts/posts'
import type { FeedContent } from './feed'

const capacity = 10

/** The feeds behind the entries of the browser's history, the latest last. */
const kept = ofPerson(new Map<string, FeedContent>())
const changesAt = new WeakMap<FeedContent, number>()

/** Going back shows the feed as it was left; a reload, with what has changed since. */
export async function findLeftFeed(transition: Transition) {
  const feed = kept.get(getEntryId())
  if (feed && isReload(transition)) {
    changesAt.set(feed, Posts.listChanges)
    await feed.refresh()
  }
  return isReload(transition) || isReturn(transition) ? feed : undefined
}

/** The feed that shows, if somebody only chooses other filters there, or how much of each post shows. */
export const findFeedBefore = (transition: Transition) =>
  isSameList(transition) ? kept.get(getShownEntryId()) : undefined

/** Remembers a feed that shows. Returns whether somebody has come back to it. */
export function keepFeed(feed: FeedContent) {
  feed.isShown = true
  const id = getEntryId()
  kept.delete(id)
  kept.set(id, feed)
  if (kept.size > capacity) kept.delete(kept.keys().next().value!)
  // Posts have come or gone since, perhaps with the press that led away: the list catches up while it is being read.
  const changes = changesAt.get(feed)
  const isBack = changes !== undefined
  changesAt.set(feed, Posts.listChanges)
  if (isBack && (feed.hasNews || changes !== Posts.listChanges)) feed.refresh()
  return isBack
}

export const leaveFeed = (feed: FeedContent) => void (feed.isShown = false)

Broadcast.addListener('posts:update-tree', (notification) => {
  for (const feed of kept.values()) feed.announce(notification)
})
