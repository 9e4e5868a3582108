import { shallowReactive } from 'vue'
import { followChanges } from '@/core/changes'
import { Broadcast } from '@/core/dispatcher'
import { quietly } from '@/core/http'
import { toMoment } from '@/core/moments'
import { ofPerson, onPersonChange, watchPerson } from '@/core/user/person'
import { Dispatcher, postTopics } from '@/services/notifications/topics'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'

interface Month {
  posts: Post[]
  askedAt: number
}

/** Deletions that this page has missed show within that time, in milliseconds. */
const maximumAge = 3_600_000
/** The server's clock may go differently. */
const tolerance = 600_000

/** The posts of each calendar, month by month. A large company has hundreds of calendars: they are asked for once. */
const known = ofPerson(shallowReactive(new Map<string, Month>()))
const toKey = (id: number, month: string) => `${Number(id)} ${month}`

/** When a post last came, changed or went, by workspace; 0 stands for all of them. */
const changedAt = ofPerson(new Map<number, number>())
const markChanged = (workspaceId?: number | string) => changedAt.set(Number(workspaceId) || 0, Date.now())

Dispatcher.addListener(postTopics, ({ workspace_id: id }) => markChanged(id))
// The person's own changes: missed events, and a phone that wakes up, name only one of the two.
followChanges(['feeds'], (changed) => changed.includes('feeds') && changed.includes('tiles') && markChanged())

/** Since when live events have been missed. */
let missedSince = Infinity
onPersonChange(() => (missedSince = Infinity))
const noteMissed = (since: number) => (missedSince = Math.min(missedSince, since))
Broadcast.addListener('socket:reconnected', noteMissed)
Broadcast.addListener('device:app:onstatechange', ({ isActive }) => isActive || noteMissed(Date.now()))

/** The newest posts tell in which workspaces something has happened meanwhile. */
async function findMissed() {
  if (missedSince === Infinity || !known.size) return
  const since = missedSince - tolerance
  missedSince = Infinity
  const newest = await quietly(Posts.getPosts({ page: 1 })).catch(() => [])
  const changed = newest.filter(({ updated_at }) => toMoment(updated_at).valueOf() >= since)
  if (changed.length === newest.length) markChanged() // and perhaps in others
  for (const { workspace } of changed) markChanged(workspace.id)
}

function isCurrent(id: number, month: string) {
  const { askedAt = 0 } = known.get(toKey(id, month)) ?? {}
  return askedAt > Math.max(Date.now() - maximumAge, changedAt.get(0) ?? 0, changedAt.get(Number(id)) ?? 0)
}

export const findMonth = (id: number, month: string) => known.get(toKey(id, month))?.posts

/**
 * Asks for what isn't there yet or has changed, so many at a time, while `isWanted`. Shows the answers a few times, not
 * one by one: each time the whole month is counted. Returns whether all of them came.
 */
export async function loadMonth(ids: number[], month: string, count: number, isWanted: () => boolean) {
  await findMissed()
  const start = toMoment(`${month}-01 00:00:00`).unix()
  const missing = ids.filter((id) => !isCurrent(id, month))
  const isSame = watchPerson()
  let answers = new Map<string, Month>()
  let shownAt = Date.now()
  let hasAll = true
  function show() {
    if (isSame()) for (const [key, answer] of answers) known.set(key, answer)
    answers = new Map()
    shownAt = Date.now()
  }
  async function askNext() {
    while (missing.length && isWanted()) {
      const id = missing.shift()!
      const askedAt = Date.now()
      try {
        const posts = await quietly(Posts.getPostsByWorkspaceAndDate(id, start))
        answers.set(toKey(id, month), { posts, askedAt }) // perhaps in another map than before
      } catch (failure) {
        hasAll = false
        if (!(failure as { status?: number }).status) missing.length = 0 // the line is cut
      }
      if (Date.now() - shownAt > 500) show()
    }
  }
  await Promise.all(Array.from({ length: count }, askNext))
  show()
  return hasAll
}
