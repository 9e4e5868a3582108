/*
 * Keeps a post's reaction counts, its lists of people and the reader's own reaction in step with
 * each other. Live events enter through `addReaction` and `removeReaction`, which stand back while
 * `isChosen` holds for that person; the reader's own press enters through `react`, which hands
 * `choose` the steps to show, send and settle it. Both ways end in `putReaction` and
 * `dropReaction`, which change the post itself.
 */
import { User } from '@/core/user/user'
import { addOnce, orStored } from '@/services/actions'
import { choose } from '@/services/choices'
import { renewRecord } from '@/services/registry'
import { getKinds, toNumber, type Reacted } from './counts'
import { addPerson, findId, isChosen, removePerson, takeBack, untold } from './likes'
import { PostReaction } from './reactionRequests'
import { userReactionShape, type UserPostReaction, type WorkspaceReaction } from './records'
import type { Post, PostReactionCount } from '@/services/posts/records'

function change(kind: PostReactionCount, difference: number) {
  // Stops at zero: a count of 0 with a difference of -1 stays 0.
  kind.count = Math.max(0, toNumber(kind.count) + difference)
}

/** Adds a reaction after a live event. It replaces that person's earlier one. */
export function addReaction(post: Reacted, sent: UserPostReaction) {
  const entry = userReactionShape.read(sent)
  if (entry && !isChosen(post, 'reaction', entry.user.id)) putReaction(post, entry)
}

export function removeReaction(post: Reacted, reactionId: number, userId: number) {
  if (!isChosen(post, 'reaction', userId)) dropReaction(post, reactionId, userId)
}

function putReaction(post: Reacted, entry: UserPostReaction) {
  const { id } = entry.reaction
  // A new outer object, so that adding a kind leaves the former one alone. The kinds within are
  // still the same objects, and are changed in place below.
  post.post_reactions = { ...getKinds(post) }
  post.post_reactions[id] ??= { count: 0, data: [] }
  // Object keys are texts, hence the comparison with `${id}`. Somebody listed under kind 3 who now
  // picks 5 takes one from the count of 3 before 5 gains one.
  for (const [key, kind] of Object.entries(post.post_reactions))
    if (key !== `${id}` && removePerson(kind.data, entry.user.id)) change(kind, -1)
  const kind = post.post_reactions[id]
  if (addPerson(kind.data, entry)) change(kind, 1)
  if (User.isMe(entry.user.id)) post.post_reaction_current_user = entry
}

/** Removes a person's reaction, unless they have already replaced it by another kind. */
function dropReaction(post: Reacted, reactionId: number, userId: number) {
  if (User.isMe(userId)) {
    // A removal that names another kind than the reader's current one changes nothing. The same
    // holds once the reaction is null, so a repeated removal can't lower the count twice.
    if (post.post_reaction_current_user?.reaction.id !== reactionId) return
    post.post_reaction_current_user = null
  }
  const kinds = getKinds(post)
  const kind = kinds[reactionId]
  if (!kind) return
  const wasListed = removePerson(kind.data, userId)
  // Looked up after the removal above. With a count of 12 and 10 people listed, an unlisted person
  // brings it to 11, but it stays 12 if another kind lists them by now.
  const hasMovedOn = Object.values(kinds).some(({ data }) => data.some(({ user }) => user.id === userId))
  // The list may be shorter than the count. A person who isn't in it is one of the others, so the count goes down.
  const isCounted = toNumber(kind.count) > kind.data.length
  if (wasListed || (isCounted && !hasMovedOn)) change(kind, -1)
}

/** Reacts to a post. The same reaction again removes it, and another one replaces it. */
export function react(post: Post, reaction: WorkspaceReaction) {
  const user = User.getUserObject()!
  const own = post.post_reaction_current_user ?? null
  // This and `isGiven` read the post when they are called, so they see what a renewal has written
  // since, whereas `own` stays as it was at the press.
  const readId = () => post.post_reaction_current_user?.id
  const isGiven = ({ reaction }: UserPostReaction) => post.post_reaction_current_user?.reaction.id === reaction.id
  return choose<UserPostReaction | null, UserPostReaction | null>(post, 'reaction', {
    from: own,
    to: own?.reaction.id === reaction.id ? null : { id: untold, reaction, user },
    // Compares kinds, not entries: a new entry has `untold` as its id until the answer brings one.
    by: (given) => given?.reaction.id,
    pressed: reaction.id,
    show(given) {
      const current = post.post_reaction_current_user
      // Must come before `putReaction`, which lowers other kinds just for people in their lists.
      // This also covers a reader who is counted but not listed.
      if (current) dropReaction(post, current.reaction.id, user.id)
      if (given) putReaction(post, { ...given, user: given.user ?? user })
    },
    send: (given, stored) =>
      given
        ? orStored(
            addOnce(PostReaction.add(post, given.reaction)),
            async () => (await findId(null, post, readId)) && isGiven(given),
          )
        : takeBack(stored, post, readId, (id) => PostReaction.delete({ id })),
    // The answer's members win over the shown ones. Without an id in it, the entry stays as shown
    // and the post is loaded again, because deleting the reaction later needs that id.
    settle(answer, given) {
      if (given && !answer?.id) void renewRecord(post)
      return given && (answer?.id ? { ...given, ...answer } : given)
    },
  })
}
