import { refuseAs } from '@/core/refusals'
import { stagger } from '@/core/stagger'
import { askThere } from '@/services/askThere'
import type { Seen } from '@/services/decisions'
import { Dispatcher, postTopics } from '@/services/notifications/topics'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import { renewRecord } from '@/services/registry'
import { findNewReaders as findOthers, noteReaders } from '@/services/workspaces/readers'
import { Workspaces } from '@/services/workspaces/workspaces'
import type { Draft } from './drafts'
import { holdsDraft } from './target'
import { findNewReaders, toReaders } from './readersOf'

// People write differently to a moderator, to some colleagues and to everybody. A post may come out, move or be sent to
// others meanwhile: whoever is writing under it must know.

const renewal = stagger(
  () => Posts.filter((post) => Boolean(post.waiting_for_review) || holdsDraft({ postItem: post })).forEach(renewRecord),
  { within: 0 },
)
for (const topic of postTopics) Dispatcher.addListener(topic, () => renewal.ask())

/** Whoever has begun to write under a post writes to those who can read its data feed at that moment. */
export function noteFeed({ readers }: Draft, { waiting_for_review, workspace }: Post) {
  if (!readers || readers.feed || waiting_for_review || workspace.subscription_less) return
  void noteReaders(readers, Workspaces.getWorkspaceInfos(workspace.id))
}

/** Rejects if others have come. The writer then reads of them, so the next try is for all. */
export async function checkFeed({ readers }: Draft, { workspace }: Post) {
  if (!readers?.feed || Number(workspace.id) !== readers.workspaceId) return
  const others = await findOthers(workspace.id, readers.feed, readers.isForFew)
  if (!others) return
  Object.assign(readers, { feed: others, hasOthers: true })
  throw refuseAs('UI_COMMENT_OTHER_READERS')
}

/** Not every server tells of it, so what is written to a few leaves only once it has asked. */
export function seeReaders(post?: Post): Seen | undefined {
  const known = post && toReaders(post)
  if (!known || !(known.isReview || known.targetIds || known.isForFew)) return undefined
  return {
    seen: '',
    async check() {
      const words = findNewReaders(known, await askThere(() => Posts.readPost(post.id)))
      if (words) throw refuseAs(words)
      return false
    },
  }
}
