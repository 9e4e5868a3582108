import { Broadcast } from '@/core/dispatcher'
import { quietly } from '@/core/http'
import { expectMove } from '@/core/page/presses'
import { stagger } from '@/core/stagger'
import { ofPerson } from '@/core/user/person'
import { User } from '@/core/user/user'
import { Comments } from '@/services/posts/comments/comments'
import { addComment } from '@/services/posts/comments/lists'
import type { Comment } from '@/services/posts/comments/records'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import { noteJustChanged, renewRecord } from '@/services/registry'
import { isInView } from './cardsInView'

/** The posts that an event is about. */
export interface About {
  find: () => Post[]
  /** Does something to each of them. */
  change: (alter: (post: Post) => void) => void
}

/** Comments that have come, and that nobody has seen the post of since. Thousands of windows know it. */
const waiting = ofPerson(new Map<number, About>())
/** The comments being fetched. An answer that newer events have overtaken no longer counts. */
const awaited = ofPerson(new Map<number, symbol>())

function markUnread({ id, user }: Comment) {
  const unread = User.getUserObject()?.unread_comments
  if (unread && !unread.includes(id) && !User.isMe(user.id)) unread.push(id)
}

async function fetchOne(id: number, { find, change }: About) {
  const posts = find()
  // Asked ahead: the comment is a change of its own.
  const outdated = posts.filter((post) => !post.blog_article && Posts.isOutdated(post))
  posts.forEach(noteJustChanged) // else the whole post comes first, and this comment isn't new
  const question = Symbol()
  awaited.set(id, question)
  const comment = await quietly(Comments.get(id)).catch(() => null) // deleted again, or out of reach
  const isLatest = awaited.get(id) === question
  if (isLatest) awaited.delete(id)
  if (isLatest && comment) {
    let isNew = false
    change((post) => (isNew = addComment(post, comment) || isNew))
    if (isNew) markUnread(comment)
  }
  for (const post of outdated) void renewRecord(post)
}

async function fetchPost(postId: number, ids: number[]) {
  const [post] = await quietly(Posts.getPostById(postId)).catch(() => [])
  if (!post) return
  expectMove()
  post.comments.filter(({ id }) => ids.includes(id)).forEach(markUnread)
  Broadcast.dispatch('posts:changed', post)
}

const findSeen = ({ find }: About) => find().find(({ id }) => isInView(id))

function fetchSeen() {
  const groups = new Map<number, number[]>()
  for (const [id, about] of waiting) {
    const post = findSeen(about)
    if (post) groups.set(post.id, [...(groups.get(post.id) ?? []), id])
  }
  for (const [postId, ids] of groups) {
    if (ids.length > 1) void fetchPost(postId, ids)
    else void fetchOne(ids[0], waiting.get(ids[0])!)
    for (const id of ids) waiting.delete(id)
  }
}
/** The first one shows at once; what comes right behind it is one question. */
const turn = stagger(fetchSeen, { within: 0, rest: 1000, isInSight: () => [...waiting.values()].some(findSeen) })
Broadcast.addListener('posts:seen', () => waiting.size && turn.ask())

/** Asks for a comment that is new, or was changed, as soon as somebody sees its post. */
export async function awaitComment(id: number, about: About) {
  about.find().forEach(noteJustChanged)
  if (await Comments.isAnswered(id)) return
  waiting.set(id, about)
  turn.ask()
}

export function forgetComment(id: number) {
  waiting.delete(id)
  awaited.delete(id)
}
