import type { Server } from '../server'
import { dateText, day, minute } from '../dates'
import type { Post } from '../records/posts'
import type { Chance } from './chance'
import { type Text, readRemarks, toHtml } from './writing'

interface Given {
  text: Text
  say: (words: string) => string
  uses: number
  chance: Chance
}

const remarks = readRemarks()
let nextRemark = 0

const readersOf = new WeakMap<Server, Map<string, number[]>>()

/** Comments, likes, reactions and readings of a demo post, by people who may see it. */
export function addResponses(server: Server, post: Post, { text, say, uses, chance }: Given) {
  const { posts, workspaces, discussions, clock } = server
  const at = new Date(post.created_at.replace(' ', 'T')).getTime()

  // Whoever may read one post of a workspace may read them all, apart from those that are addressed.
  const known = readersOf.get(server) ?? new Map<string, number[]>()
  readersOf.set(server, known)
  const key = `${post.workspaceId}/${post.targetIds}`
  const readers = known.get(key) ?? posts.readers(post)
  known.set(key, readers)
  const others = readers.filter((id) => id !== post.userId)
  if (!others.length) return

  const isNew = clock() - at < day
  const interest = chance.next() ** 2
  const confirmed = chance.some(others, Math.round(others.length * (isNew ? 0.15 : 0.2 + 0.35 * chance.next())))
  // Two moments a post are enough variety, and quicker to make than one for each reader.
  const moments = [0.4, 2].map((days) => dateText(new Date(Math.min(at + days * day, clock()))))
  for (const personId of confirmed) {
    const confirmed_at = chance.pick(moments)
    const reading = { postId: post.id, personId, confirmed_at, feedback_confirmed: false, feedback_rating: null }
    posts.readings.insert({ id: `${post.id}/${personId}`, ...reading })
  }
  const fans = chance.some(confirmed, Math.round(confirmed.length * interest * 0.95))
  const kinds = workspaces.reactions.filter(({ workspaceId }) => workspaceId === post.workspaceId)
  for (const personId of fans) {
    if (kinds.length) posts.reactions.insert({ postId: post.id, personId, reactionId: chance.pick(kinds).id })
    else discussions.likes.insert({ kind: 'post', subjectId: post.id, personId })
  }

  const threads = uses ? text.threads.slice(uses % 2, (uses % 2) + 1) : text.threads
  const isTalkedOf = chance.next() < (uses ? 0.6 : 0.8)
  const general = chance.next() < 0.35 ? [[remarks[nextRemark++ % remarks.length]]] : []
  const writers = chance.some(others, threads.length + general.length)
  let time = at
  ;[...(isTalkedOf ? threads : []), ...general].forEach((thread, index) => {
    for (const [depth, words] of thread.entries()) {
      time += (6 + chance.below(isNew ? 25 : 240)) * minute
      if (time > clock()) return
      const date = dateText(new Date(time))
      const comment = discussions.comments.insert({
        ...blankComment,
        kind: 'post',
        subjectId: post.id,
        personId: depth ? post.userId : writers[index % writers.length],
        content: toHtml(say(words)),
        created_at: date,
        updated_at: date,
        attachmentIds: [],
        reports: [],
      })
      for (const personId of chance.some(confirmed, chance.below(4))) {
        discussions.likes.insert({ kind: 'comment', subjectId: comment.id, personId })
      }
      post.updated_at = date
    }
  })
}

export const blankComment = {
  sticky: false,
  waiting_for_review: false,
  isReviewInstruction: false,
  statusId: null,
  linkId: null,
}
