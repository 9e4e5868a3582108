import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { setUpPlatform } from '@/core/config/setup'
import { Dispatcher, LiveEvents } from '@/core/dispatcher'
import { answerRequests } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { getReactionCount } from '@/services/posts/reactions'
import { listenToPost } from './live'
import { createCard, createPost } from './testing'

const [me, lea] = [{ id: 1 }, { id: 2 }]
const kind = { id: 7, name: 'Bravo' }
const statuses = [{ id: 1 }, { id: 2, final: true }]

const tell = (name: string, event: unknown) => LiveEvents.dispatch(name, event)
const settle = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(() => {
  setUpPlatform()
  User.user = { ...me, unread_comments: [] } as unknown as UserRecord
})

const show = (post = createPost()) => {
  const scope = effectScope()
  scope.run(() => listenToPost(createCard(post)))
  return { post, close: () => scope.stop() }
}

test('every card of a post follows what others do, also after one of them has gone', async () => {
  const requests = answerRequests({ 'GET /comments/30': { id: 30, user: lea } })
  const feed = show()
  const viewer = show(feed.post) // the same record
  const dialog = show() // a record of its own
  const reaction = { id: 50, reaction: kind, user: lea }
  const gather = ({ post }: typeof feed) => [post.likes.length, getReactionCount(post, kind.id), post.comments.length]

  tell('add_like_5', { like: { id: 20, user: lea } })
  tell('add_post_reaction_5', { user: lea, reaction: kind, post_reaction: reaction })
  tell('add_comment_5', { id: 30, comment_user_id: lea.id })
  await vi.waitFor(() =>
    expect([gather(feed), gather(dialog)]).toEqual([
      [1, 1, 1],
      [1, 1, 1],
    ]),
  )
  expect([requests.length, User.user!.unread_comments]).toEqual([1, [30]])

  dialog.close()
  viewer.close()
  tell('delete_like_5', { dislike_user_id: lea.id })
  tell('delete_post_reaction_5', { reaction: kind, disable_post_reaction_user_id: lea.id })
  tell('delete_comment_5', { id: 30, comment_user_id: lea.id })
  await settle()
  expect([gather(feed), gather(dialog)]).toEqual([
    [0, 0, 0],
    [1, 1, 1],
  ])
  feed.close()
  tell('add_comment_5', { id: 30 }) // nobody looks any more
  await settle()
  expect(requests).toHaveLength(1)
})

test('a comment shows as it is now, in the place it has for everybody, whatever answer comes late', async () => {
  const answers: ((comment: object) => void)[] = []
  answerRequests({ 'GET /comments/30': () => new Promise((resolve) => answers.push(resolve)) })
  const { post, close } = show(createPost({ comments: [{ id: 31, user: lea }] }))
  const hear = async (name: string, requests: number) => {
    tell(`${name}_comment_5`, { id: 30 })
    await vi.waitFor(() => expect(answers).toHaveLength(requests))
  }
  const getContents = () => post.comments.map(({ content }) => content)

  await hear('add', 1)
  await hear('add', 2)
  answers[1]({ id: 30, user: lea, content: 'published', likes: [] })
  answers[0]({ id: 30, user: lea, content: 'before' })
  await vi.waitFor(() => expect(getContents()).toEqual(['published', undefined]))
  post.comments[0].likes.push({ id: 20, user: lea })
  User.user!.unread_comments = []
  await hear('add', 3)
  answers[2]({ id: 30, user: lea, content: 'changed', likes: [] })
  await vi.waitFor(() => expect(getContents()).toEqual(['changed', undefined]))
  expect([post.comments[0].likes.length, User.user!.unread_comments]).toEqual([1, []])

  await hear('add', 4)
  await hear('delete', 4)
  answers[3]({ id: 30, user: lea, content: 'changed' })
  await new Promise((resolve) => setTimeout(resolve))
  expect(getContents()).toEqual([undefined])
  close()
})

test('a comment that is folded away gets its likes', async () => {
  const { post, close } = show(createPost({ comments: [{ id: 31, user: lea, likes: [] }] }))
  const getLikes = () => post.comments[0].likes.length
  tell('add_comment_like_31', { like: { id: 20, user: lea } })
  await vi.waitFor(() => expect(getLikes()).toBe(1))
  tell('delete_comment_like_31', { dislike_user_id: lea.id })
  await vi.waitFor(() => expect(getLikes()).toBe(0))
  close()
})

test('what the reader did elsewhere changes nothing twice', async () => {
  const { post, close } = show(createPost({ alreadyLiked: 21, likes: [{ id: 21, user: me }] }))
  tell('add_like_5', { like: { id: 21, user: me } })
  tell('delete_like_5', { dislike_user_id: me.id })
  tell('add_post_reaction_5', { user: me, reaction: kind, post_reaction: { id: 1, reaction: kind, user: me } })
  await settle()
  expect([post.likes.length, post.alreadyLiked, getReactionCount(post, kind.id)]).toEqual([1, 21, 0])
  close()
})

test('a new status shows at once, with who set it, and its comment when it has come', async () => {
  answerRequests({ 'GET /comments/31': { id: 31, user: lea } })
  const { post, close } = show(createPost({ nextStatusId: 2, workspace: { post_status: statuses } }))
  Dispatcher.dispatch('post_status_changed_5', { user_id: lea.id, post_status_id: 2, comment_id: 31 })
  await vi.waitFor(() => expect(post.post_status).toEqual({ id: 2, final: true, user: lea }))
  expect(post.nextStatusId).toBeNull()
  await vi.waitFor(() => expect(post.comments).toHaveLength(1))
  close()
})

test('only the own like of an article marks the post as liked, and only its withdrawal unmarks it', async () => {
  const { post, close } = show(createPost({ blog_article: { id: 8 } }))
  const article = async (topic: string, event: object, likes: number, alreadyLiked?: number | null) => {
    Dispatcher.dispatch(`${topic}_blog_article_like_8`, event)
    await vi.waitFor(() => expect(post.likes).toHaveLength(likes))
    expect(post.alreadyLiked).toBe(alreadyLiked)
  }
  await article('add', { params: { like: { id: 20, user: lea } } }, 1)
  await article('add', { params: { like: { id: 21, user: me } } }, 2, 21)
  await article('delete', { dislike_user_id: lea.id }, 1, 21)
  await article('delete', { notification: { dislike_user_id: me.id } }, 0, null)
  close()
})
