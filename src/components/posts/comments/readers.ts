import { refuseAs } from '@/core/refusals'
import { stagger } from '@/core/stagger'
import { ofPerson } from '@/core/user/person'
import { askIfMissed } from '@/services/askIfMissed'
import { Dispatcher, postTopics } from '@/services/notifications/topics'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import { mayBeOutdated, renewRecord } from '@/services/registry'
import { findNewReaders as findNewFeedReaders, noteReaders } from '@/services/workspaces/readers'
import { Workspaces } from '@/services/workspaces/workspaces'
import type { Draft } from './drafts'
import { holdsDraft } from './target'
import { findNewReaders, toReaders, type Readers } from './readersOf'

// People write differently to a moderator, to some colleagues and to everybody. A post may come out, move or be sent to
// others meanwhile: whoever is writing under it must know.

const isWritten = (post: Post) => holdsDraft({ postItem: post })
const changed = ofPerson(new Set<Post>())
const renewal = stagger(
  () => {
    changed.forEach(renewRecord)
    changed.clear()
  },
  { within: 0 },
)
Dispatcher.addListener(postTopics, ({ post_id: id }) => {
  const post = id && Posts.find(id)
  if (post && (post.waiting_for_review || isWritten(post))) changed.add(post)
  if (!id) for (const each of Posts.filter(isWritten)) changed.add(each)
  if (changed.size) renewal.ask() // every open window hears of each new post
})

/** Whoever has begun to write under a post writes to those who can read its data feed at that moment. */
export function noteFeed({ readers }: Draft, { waiting_for_review, workspace }: Post) {
  if (!readers || readers.feed || waiting_for_review || workspace.subscription_less) return
  void noteReaders(readers, Workspaces.getWorkspaceInfos(workspace.id))
}

/** Whether its writer must look at this again: others have come, or the post isn't what the page shows. */
async function hasOthers(readers: Readers, shown: Readers, { id }: Post) {
  const post = await Posts.readPost(id)
  if (findNewReaders(shown, post)) return true
  const isMoved = readers.workspaceId !== shown.workspaceId // which its writer reads
  const others = !isMoved && (await findNewFeedReaders(post.workspace.id, readers.feed))
  if (!others) return false
  Object.assign(readers, { feed: others, hasOthers: true })
  return true
}

/**
 * Call it when somebody sends a comment. What this returns rejects if others have come: the writer then reads of them, so
 * the next try is for all. Events tell what becomes of a post, but not who comes to a data feed that not every colleague reads.
 */
export function seeReaders({ readers }: Draft, post?: Post) {
  if (!readers || !post) return undefined
  const shown = toReaders(post)
  return async () => {
    const isClosed = readers.feed && !readers.feed.openTo.includes('internals')
    const since = isClosed || mayBeOutdated(post) ? 0 : readers.at
    const isHeld = await askIfMissed(since, () => hasOthers(readers, shown, post))
    if (isHeld) throw refuseAs('UI_COMMENT_HELD') // whoever has gone on meanwhile doesn't see the form
  }
}
