/*
 * Plays the server's events to the page and checks what becomes of a post that it holds. Importing
 * `./live` starts the listening; `tell` and `Dispatcher.dispatch` then stand in for the two
 * sources of events. A card is in view before each test, because a comment is fetched only when
 * its post is seen. The recorded requests show what was asked for, and how often.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { Broadcast, LiveEvents } from '@/core/dispatcher'
import { wait } from '@/core/later'
import { answerRequests, refuse } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Dispatcher } from '@/services/notifications/topics'
import { Comments } from '@/services/posts/comments/comments'
import { Posts } from '@/services/posts/posts'
import type { CommentForm } from '@/services/posts/comments/records'
import { getReactionCount } from '@/services/reactions/counts'
import { cardsInView } from './cardsInView'
import './live'
import { createCard, receivePost } from './testing'

const [me, lea] = [{ id: 1 }, { id: 2 }]
const kind = { id: 7, name: 'Bravo' }
const statuses = [{ id: 1 }, { id: 2, final: true }]

const tell = (name: string, event: unknown) => LiveEvents.relay(name, event)
/** How long comments are gathered. */
const rest = 1050
/**
 * Lets the promise callbacks that are already due run first, for checks that nothing more has
 * happened.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

/**
 * Tests that need a post out of sight clear the set again and call this later.
 */
const show = () => cardsInView.add(createCard())

beforeEach(() => {
  setUpPlatform()
  User.user = { ...me, unread_comments: [] } as unknown as UserRecord
  show()
})

test('a post follows what others do, and what the reader does in another window', async () => {
  const requests = answerRequests({ 'GET /comments/30': { id: 30, user: lea } })
  const post = await receivePost({ post_reactions: [] })
  const gather = () => [post.likes.length, getReactionCount(post, kind.id), post.comments.length]
  // The ids of the reader's own like and reaction, which must not be mixed up with Léa's.
  const own = () => [post.alreadyLiked, post.post_reaction_current_user?.id]
  const react = (id: number, user: object) =>
    tell('add_post_reaction_5', { user, reaction: kind, post_reaction: { id, reaction: kind, user } })

  tell('add_like_5', { like: { id: 20, user: lea } })
  tell('add_like_5', { like: { id: 21, user: me } })
  react(50, lea)
  react(51, me)
  tell('add_comment_5', { id: 30, comment_user_id: lea.id })
  await vi.waitFor(() => expect(gather()).toEqual([2, 2, 1]))
  // Like 21 and reaction 51 are the reader's. Only the comment had to be asked for, and it is
  // unread because Léa wrote it.
  expect([own(), requests.length, User.user!.unread_comments]).toEqual([[21, 51], 1, [30]])

  // Withdrawals name the person, not the like or the reaction.
  for (const { id } of [lea, me]) {
    tell('delete_like_5', { dislike_user_id: id })
    tell('delete_post_reaction_5', { reaction: kind, disable_post_reaction_user_id: id })
  }
  tell('delete_post_reaction_5', { reaction: kind, disable_post_reaction_user_id: me.id }) // told twice
  tell('delete_comment_5', { id: 30, comment_user_id: lea.id })
  await settle()
  expect([gather(), own()]).toEqual([
    [0, 0, 0],
    [null, undefined],
  ])
  // No post 6 is held, so the event is dropped before any request.
  tell('add_comment_6', { id: 30 }) // of a post that nobody has seen
  await settle()
  expect(requests).toHaveLength(1)
})

test('what comes while nobody sees the post is asked for afterwards, several comments at once', async () => {
  // The last of the five is the reader's own and so must not become unread.
  const comments = [30, 31, 32, 33, 34].map((id) => ({ id, user: id === 34 ? me : lea }))
  const requests = answerRequests({
    'GET /posts/5': [{ post: { id: 5, comments, workspace: { id: 1 } } }],
    'GET /comments/30': comments[0],
  })
  const post = await receivePost({})
  const hidden = vi.spyOn(document, 'hidden', 'get')
  // Tells of comments while the window is hidden, checks that nothing is asked meanwhile, then
  // shows the window again.
  const miss = async (ids: number[]) => {
    hidden.mockReturnValue(true)
    for (const id of ids) tell('add_comment_5', { id })
    await wait(20)
    expect(requests).toHaveLength(0)
    hidden.mockReturnValue(false)
    dispatchEvent(new Event('visibilitychange'))
  }
  // A single waiting comment is fetched by itself.
  await miss([30])
  await vi.waitFor(() => expect(post.comments).toHaveLength(1))
  requests.length = 0
  // Four waiting comments of one post are worth one request for the whole post.
  await miss([31, 32, 33, 34])
  // 30 was marked in the first round, 31 to 33 come with the post, and 34 is the reader's own.
  await vi.waitFor(() => expect(User.user!.unread_comments).toEqual([30, 31, 32, 33]))
  expect([post.comments.length, requests.length]).toEqual([5, 1])
  hidden.mockRestore()

  // Without a card in view the comment goes on waiting, even when the pause between two questions
  // is over. `posts:seen` then sets it off.
  cardsInView.clear()
  tell('add_comment_5', { id: 30 })
  await wait(rest)
  expect(requests).toHaveLength(1)
  show()
  Broadcast.dispatch('posts:seen')
  await vi.waitFor(() => expect(requests).toHaveLength(2))
})

test('a comment shows as it is now, in the place it has for everybody, whatever answer comes late', async () => {
  // The open questions in the order they were asked, so that the test can answer them in another.
  const answers: ((comment: object) => void)[] = []
  answerRequests({ 'GET /comments/30': () => new Promise((resolve) => answers.push(resolve)) })
  const post = await receivePost({ comments: [{ id: 31, user: lea }] })
  // `requests` counts the questions so far. A repeated one is held back by the pause between two,
  // hence the long timeout.
  const hear = async (name: string, requests: number) => {
    tell(`${name}_comment_5`, { id: 30 })
    await vi.waitFor(() => expect(answers).toHaveLength(requests), { timeout: 2 * rest })
  }
  const getContents = () => post.comments.map(({ content }) => content)

  await hear('add', 1)
  await hear('add', 2)
  // The second question is answered before the first. The older answer must then change nothing,
  // or "before" would replace "published".
  answers[1]({ id: 30, user: lea, content: 'published', likes: [] })
  answers[0]({ id: 30, user: lea, content: 'before' })
  // Comment 30 stands ahead of 31, which was there first and has no content.
  await vi.waitFor(() => expect(getContents()).toEqual(['published', undefined]))
  // A like that the next answer, with its empty list, must not take away.
  post.comments[0].likes?.push({ id: 20, user: lea })
  // Emptied to show that a change to a known comment doesn't make it unread again.
  User.user!.unread_comments = []
  await hear('add', 3)
  answers[2]({ id: 30, user: lea, content: 'changed', likes: [] })
  await vi.waitFor(() => expect(getContents()).toEqual(['changed', undefined]))
  expect([post.comments[0].likes?.length, User.user!.unread_comments]).toEqual([1, []])

  await hear('add', 4)
  // Deleted while the fourth question is open: `dropComment` forgets that question, so its answer
  // can't bring the comment back.
  await hear('delete', 4)
  answers[3]({ id: 30, user: lea, content: 'changed' })
  await new Promise((resolve) => setTimeout(resolve))
  expect(getContents()).toEqual([undefined])
})

test('what one writes here comes with the answer and is not read back, but its next change is', async () => {
  const own = { id: 30, user: me, content: 'Oui' }
  let answer = (_comment: object) => {}
  const requests = answerRequests({
    'POST /posts/comments': () => new Promise((resolve) => (answer = resolve)),
    'GET /comments/30': own,
  })
  const post = await receivePost({})
  const isSent = Comments.add({ post_id: 5, content: 'Oui' } as CommentForm)
  await vi.waitFor(() => expect(requests).toHaveLength(1))
  // The event overtakes the answer to the reader's own request, so `awaitComment` has to wait
  // before it knows whose comment this is.
  tell('add_comment_5', { id: 30 })
  await settle()
  answer(own)
  await isSent
  await settle()
  // Still only the sending itself.
  expect(requests).toHaveLength(1)
  tell('add_comment_5', { id: 30 }) // a moderator has pinned it
  await vi.waitFor(() => expect(post.comments).toHaveLength(1))
  expect(requests).toHaveLength(2)
})

test.each([
  ['that has waited is new, and', { id: 30, user: lea }, [30]],
  ['whose answer fails still', refuse(404), []],
])('a comment %s brings what its author has corrected in the post', async (_name, answer, unread) => {
  // Léa's comment is also in the whole post, so it shows even where its own request fails.
  const comment = { id: 30, user: lea }
  const requests = answerRequests({
    'GET /comments/30': answer,
    'GET /posts/5': [{ post: { id: 5, content: '10 h 30', comments: [comment], workspace: { id: 4 } } }],
  })
  const post = await receivePost({ content: '9 h' })
  // Out of view, the comment waits and the outdated post isn't renewed yet.
  cardsInView.clear()
  Posts.noteOutdated()
  tell('add_comment_5', { id: 30 })
  await settle()
  const now = performance.now.bind(performance)
  // Puts the clock six seconds ahead, so that the event, which noted the post as just changed,
  // lies well back.
  performance.now = () => now() + 6000
  show()
  Broadcast.dispatch('posts:seen')
  await vi.waitFor(() => expect(post.content).toBe('10 h 30'))
  // The comment goes first. Had the whole post come before it, the comment would be there already
  // and no longer count as new.
  expect(requests.map(({ name }) => name)).toEqual(['GET /comments/30', 'GET /posts/5'])
  // Only the comment's own answer marks it unread here; after the 404 it arrives with the post,
  // unmarked.
  expect(User.user!.unread_comments).toEqual(unread)
})

test('a comment that is folded away gets its likes', async () => {
  const post = await receivePost({ comments: [{ id: 31, user: lea, likes: [] }] })
  const getLikes = () => post.comments[0].likes?.length
  // The name ends in the comment's id, and the post is found through the comment it holds.
  tell('add_comment_like_31', { like: { id: 20, user: lea } })
  await vi.waitFor(() => expect(getLikes()).toBe(1))
  tell('delete_comment_like_31', { dislike_user_id: lea.id })
  await vi.waitFor(() => expect(getLikes()).toBe(0))
})

test('a new status shows at once, with who set it, and its comment when it has come', async () => {
  answerRequests({ 'GET /comments/31': { id: 31, user: lea } })
  const post = await receivePost({ nextStatusId: 2, workspace: { post_status: statuses } })
  // The event brings only ids: the status is looked up in the workspace's list, the comment is
  // fetched.
  Dispatcher.dispatch('post_status_changed_5', { user_id: lea.id, post_status_id: 2, comment_id: 31 })
  await vi.waitFor(() => expect(post.post_status).toEqual({ id: 2, final: true, user: lea }))
  expect(post.nextStatusId).toBeNull()
  await vi.waitFor(() => expect(post.comments).toHaveLength(1))
})

test('only the own like of an article marks the post as liked, and only its withdrawal unmarks it', async () => {
  const post = await receivePost({ blog_article: { id: 8 } })
  // Each step checks the number of likes and the reader's own like together.
  const article = async (topic: 'add' | 'delete', event: object, likes: number, alreadyLiked: number | null = null) => {
    Dispatcher.dispatch(`${topic}_blog_article_like_8`, event)
    await vi.waitFor(() => expect(post.likes).toHaveLength(likes))
    expect(post.alreadyLiked).toBe(alreadyLiked)
  }
  await article('add', { params: { like: { id: 20, user: lea } } }, 1)
  await article('add', { params: { like: { id: 21, user: me } } }, 2, 21)
  // Léa's withdrawal leaves the reader's like 21 in place.
  await article('delete', { dislike_user_id: lea.id }, 1, 21)
  // Here the person's id is inside `notification`, the other form such an event may take.
  await article('delete', { notification: { dislike_user_id: me.id } }, 0, null)
})
