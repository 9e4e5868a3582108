import type { Server } from '../server'
import { blankComment } from '../records/discussions'
import type { Post } from '../records/posts'
import { workingDay } from './calendar'
import type { Chance } from './chance'
import type { Demo } from './fill'
import { countRegulars } from './people'
import { type Text, commentsOf, longestTalk, readRemarks, toHtml } from './writing'

interface Given {
  text: Text
  say: (words: string) => string
  /** How often the text was used before. */
  uses: number
  /** Minutes of work since the post was written. */
  age: number
  chance: Chance
  demo: Demo
}

const remarks = readRemarks()
const readersOf = new WeakMap<Server, Map<string, number[]>>()

/** Adds comments, likes, reactions and readers to a demo post. */
export function addResponses(server: Server, post: Post, { text, say, uses, age, chance, demo }: Given) {
  const { posts, workspaces, discussions } = server

  // People who can read one post of a workspace can read all of them, except those with chosen recipients.
  const known = readersOf.get(server) ?? new Map<string, number[]>()
  readersOf.set(server, known)
  const key = `${post.workspaceId}/${post.targetIds}`
  const readers = known.get(key) ?? posts.readers(post).filter((id) => id <= countRegulars())
  known.set(key, readers)
  const others = readers.filter((id) => id !== post.userId)
  if (!others.length) return

  const isNew = age < workingDay
  const interest = chance.next() ** 2
  const confirmed = chance.some(others, Math.round(others.length * (isNew ? 0.15 : 0.2 + 0.35 * chance.next())))
  // Two dates for each post are enough: computing one for each reader would take too long.
  const moments = [0.4, 2].map((days) => demo.worked(Math.max(age / 2, age - days * workingDay)))
  for (const personId of confirmed) {
    const confirmed_at = chance.pick(moments)
    const reading = { postId: post.id, personId, confirmed_at, feedback_confirmed: false, feedback_rating: null }
    posts.readings.insert({ id: `${post.id}/${personId}`, ...reading })
  }
  const fans = chance.some(confirmed, Math.round(confirmed.length * interest * 0.95))
  const kinds = workspaces.reactions.filter(({ workspaceId }) => workspaceId === post.workspaceId)
  for (const personId of fans) {
    if (kinds.length) posts.reactions.insert({ postId: post.id, personId, reactionId: chance.pick(kinds).id })
    else discussions.likes.insert({ kind: 'post', subjectId: post.id, personId, created_at: chance.pick(moments) })
  }

  // Independent of the text, so that other texts don't change the order of the feeds.
  const isTalkedOf = chance.next() < (age < 30 * workingDay ? 0.8 : 0.45)
  const count = isTalkedOf ? 1 + chance.below(longestTalk) : 0
  const own = commentsOf(text)
  // When a text is used again, its comments start with another one.
  const offered = own.some(({ isAnswer }) => isAnswer) ? own : own.slice(uses % own.length)
  const general = chance.some(remarks, count).map((words) => ({ words, isAnswer: false }))
  const chosen = [...offered, ...general].slice(0, count)
  const writers = chance.some(others, count)
  const span = Math.min(age / 2, (0.1 + chance.next()) * workingDay)
  chosen.forEach(({ words, isAnswer }, index) => {
    const date = demo.worked(age - (span * (index + 1)) / count)
    const comment = discussions.comments.insert({
      ...blankComment,
      kind: 'post',
      subjectId: post.id,
      personId: isAnswer ? post.userId : writers[index % writers.length],
      content: toHtml(say(words)),
      created_at: date,
      updated_at: date,
      attachmentIds: [],
      reports: [],
    })
    for (const personId of chance.some(confirmed, chance.below(4))) {
      discussions.likes.insert({ kind: 'comment', subjectId: comment.id, personId, created_at: date })
    }
    post.updated_at = date
  })
}
