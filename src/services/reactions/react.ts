import { User } from '@/core/user/user'
import { act, addOnce, withdraw } from '@/services/actions'
import { renewRecord } from '@/services/registry'
import { getKinds, toNumber, type Reacted } from './counts'
import { addPerson, removePerson } from './likes'
import { PostReaction } from './reactionRequests'
import { userReactionShape, type UserPostReaction, type WorkspaceReaction } from './records'
import type { Post, PostReactionCount } from '@/services/posts/records'

function change(kind: PostReactionCount, difference: number) {
  kind.count = Math.max(0, toNumber(kind.count) + difference)
}

/** Adds a reaction of the reader or, after a live event, of somebody else. It replaces their earlier one. */
export function addReaction(post: Reacted, sent: UserPostReaction) {
  const entry = userReactionShape.read(sent)
  if (!entry) return
  const { id } = entry.reaction
  post.post_reactions = { ...getKinds(post) }
  post.post_reactions[id] ??= { count: 0, data: [] }
  for (const [key, kind] of Object.entries(post.post_reactions))
    if (key !== `${id}` && removePerson(kind.data, entry.user.id)) change(kind, -1)
  const kind = post.post_reactions[id]
  if (addPerson(kind.data, entry)) change(kind, 1)
  if (User.isMe(entry.user.id)) post.post_reaction_current_user = entry
}

/** Removes a person's reaction, unless they have already replaced it by another kind. */
export function removeReaction(post: Reacted, reactionId: number, userId: number) {
  if (User.isMe(userId)) {
    if (post.post_reaction_current_user?.reaction.id !== reactionId) return
    post.post_reaction_current_user = null
  }
  const kinds = getKinds(post)
  const kind = kinds[reactionId]
  if (!kind) return
  const wasListed = removePerson(kind.data, userId)
  const hasMovedOn = Object.values(kinds).some(({ data }) => data.some(({ user }) => user.id === userId))
  // The list may be shorter than the count. A person who isn't in it is one of the others, so the count goes down.
  const isCounted = toNumber(kind.count) > kind.data.length
  if (wasListed || (isCounted && !hasMovedOn)) change(kind, -1)
}

/** Reacts to a post. The same reaction again removes it, and another one replaces it. */
export function react(post: Post, reaction: WorkspaceReaction) {
  const user = User.getUserObject()!
  const previous = post.post_reaction_current_user ?? null
  const isWithdrawal = previous?.reaction.id === reaction.id

  function set(own: UserPostReaction | null) {
    const current = post.post_reaction_current_user
    if (current) removeReaction(post, current.reaction.id, user.id)
    if (own) addReaction(post, { ...own, user: own.user ?? user })
  }

  return act<UserPostReaction | null>(post, 'reaction', {
    show() {
      set(isWithdrawal ? null : { id: 0, reaction, user })
      return () => set(previous)
    },
    send: async () =>
      isWithdrawal ? withdraw(PostReaction.delete(previous)) : addOnce(PostReaction.add(post, reaction)),
    settle(own) {
      if (isWithdrawal || own?.id) set(own)
      else void renewRecord(post) // taking it back needs its id, which some servers don't tell
    },
  })
}
