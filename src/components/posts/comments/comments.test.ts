import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, nextTick, reactive } from 'vue'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import { Sockets } from '@/core/sockets'
import { answerRequests, refuse } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { Comment, Commented } from '@/services/posts/comments/records'
import type { Post } from '@/services/posts/records'
import * as uploads from '@/services/files/uploads/uploads'
import type { UploadedFile } from '@/services/files/uploads/records'
import { addFiles, followTypedLinks } from './additions'
import CommentList from './CommentList.vue'
import { dropDraft, getDraft, startDraft } from './drafts'
import { isSendable, sendComment } from './sending'

const [me, lea] = [{ id: 1 }, { id: 2, first_name: 'Léa' }]

/** The socket's listeners by event. */
const heard = new Map<string, Set<(event: unknown) => void>>()
const tell = (name: string, event: unknown) => heard.get(name)?.forEach((receive) => receive(event))

beforeEach(() => {
  setUpPlatform()
  RoleStore.replace(['ROLE_INTERNAL', 'HAS_COMMENT_LIKES', 'HAS_DISABLE_DATA_OBFUSCATION'])
  User.user = { ...me, unread_comments: [2] } as unknown as UserRecord
  Alert.alerts = []
  heard.clear()
  vi.spyOn(Sockets, 'on').mockImplementation((name, receive) => {
    heard.set(name, (heard.get(name) ?? new Set()).add(receive as never))
    return () => heard.get(name)!.delete(receive as never)
  })
})

const createComment = (id: number, changes: Partial<Comment> = {}) =>
  ({ id, content: `n°${id}`, user: lea, created_at: `2024-01-01 10:00:0${id}`, likes: [], ...changes }) as Comment

function show(object: Commented) {
  const box = document.createElement('div')
  const app = createApp(CommentList, { object })
  app.mount(box)
  const getTexts = () => [...box.querySelectorAll('.stored-html')].map(({ textContent }) => textContent)
  return { box, getTexts, close: () => app.unmount() }
}
const createPost = (comments: Comment[]) =>
  reactive({ id: 5, workspace: { id: 4 }, comments }) as unknown as Commented & { comments: Comment[] }

test('shows the pinned comments and the latest others, which others still join and leave', async () => {
  const requests = answerRequests({ 'PUT /workspaces/4/user': {} })
  const post = createPost([2, 1, 3, 5, 4].map((id) => createComment(id, id === 4 ? {} : { sticky: id === 1 })))
  const { box, getTexts } = show(post)
  expect(getTexts()).toEqual(['n°1', 'n°3', 'n°4', 'n°5'])
  box.querySelector<HTMLElement>('.link-button')!.click()
  await nextTick()
  expect(getTexts()).toEqual(['n°1', 'n°2', 'n°3', 'n°4', 'n°5'])
  expect(box.querySelector('.is-highlighted')!.textContent).toContain('n°2')

  post.comments[0].sticky = false
  post.comments.push(createComment(6, { created_at: '2023-01-01 00:00:00' }))
  post.comments = post.comments.filter(({ id }) => id !== 3)
  await nextTick()
  expect(getTexts()).toEqual(['n°1', 'n°2', 'n°4', 'n°5', 'n°6'])
  expect(requests.map(({ name }) => name)).toEqual(['PUT /workspaces/4/user'])
})

test('each place that shows a comment follows its likes for itself', () => {
  const post = createPost([createComment(3)])
  const [feed, viewer] = [show(post), show(post)]
  const like = (user: object) => tell('add_comment_like_3', { comment: { id: 3 }, like: { id: 20, user } })
  const getLikes = () => post.comments[0].likes.length
  like(me)
  expect(getLikes()).toBe(0)
  like(lea)
  expect(getLikes()).toBe(1)
  feed.close()
  tell('delete_comment_like_3', { comment: { id: 3 }, dislike_user_id: lea.id })
  expect(getLikes()).toBe(0)
  viewer.close()
  expect([...heard.values()].flatMap((listeners) => [...listeners])).toEqual([])
})

const mention = (id: number) => `<span class="mention" data-id="${id}" data-value="x">@x</span>`
const target = { postItem: { id: 5, waiting_for_review: true } as Post }

function send(comment?: Comment) {
  const done = vi.fn()
  const sent = sendComment(getDraft('a')!, target, { comment, drop: () => dropDraft('a'), done })
  return sent.then(() => done.mock.calls.length)
}

test('what could not be sent stays, and is sent once however often one presses', async () => {
  startDraft('a')
  const draft = getDraft('a')!
  draft.content = '<p></p><p><br></p>'
  expect(isSendable(draft)).toBe(false)
  draft.content = '<p>Merci</p>'
  draft.attachments = [{ name: 'a.pdf', type: 'application/pdf', hard_name: 'x', native: new Blob() }]

  answerRequests({ 'POST /posts/comments': refuse(500) })
  expect(await send()).toBe(0)
  expect(getDraft('a')).toMatchObject({ content: '<p>Merci</p>', attachments: [{ name: 'a.pdf' }] })
  answerRequests({}) // no connection
  await send()
  expect(isSendable(getDraft('a')!)).toBe(true)

  const requests = answerRequests({ 'POST /posts/comments': createComment(9) })
  expect(await Promise.all([send(), send()])).toEqual([1, 0])
  expect(requests.map(({ body }) => JSON.parse(String(body)))).toEqual([
    {
      content: '<p>Merci</p>',
      attachments: [{ name: 'a.pdf', type: 'application/pdf', hard_name: 'x' }],
      link: null,
      post_id: 5,
      isReviewInstruction: true,
      mentionUserIds: [],
      has_forbidden_word: false,
    },
  ])
  expect(getDraft('a')).toBeUndefined()
})

test('a changed comment tells only those who are newly mentioned; one with barred words waits', async () => {
  const comment = createComment(3, { content: mention(7) })
  startDraft('a', comment)
  getDraft('a')!.content += mention(8)
  const requests = answerRequests({ 'PUT /comments/3': comment, 'POST /posts/comments': createComment(9) })
  expect(await send(comment)).toBe(1)
  expect(JSON.parse(String(requests[0].body))).toMatchObject({ id: 3, mentionUserIds: [8] })

  RoleStore.replace(['HAS_WORD_FILTER_FOR_EXTERNALS'])
  vi.spyOn(Alert, 'showConfirm').mockResolvedValue()
  const { Config } = await import('@/core/config/config')
  Config.overrideCurrentPlatform({ forbidden_words_for_externals: 'zut' })
  startDraft('a')
  getDraft('a')!.content = '<p>Zut !</p>'
  expect(await send()).toBe(0)
  expect(getDraft('a')).toBeUndefined()
  expect(Alert.showConfirm).toHaveBeenCalledOnce()

  answerRequests({ 'PUT /comments/3': { ...comment, waiting_for_review: true } })
  startDraft('a', comment)
  getDraft('a')!.content = '<p>Zut !</p>'
  await send(comment)
  expect(Alert.showConfirm).toHaveBeenCalledTimes(2)
})

test('a typed address brings its preview once, as soon as something follows it', async () => {
  startDraft('a')
  const draft = getDraft('a')!
  const requests = answerRequests({ 'POST /links': { url: 'https://example.org/a' } })
  const type = (text: string) => {
    draft.content = `<p>${text}</p>`
    followTypedLinks(draft)
  }
  type('Voir example.org/a')
  expect(requests).toEqual([])
  type('Voir example.org/a ,')
  await vi.waitFor(() => expect(draft.link).toMatchObject({ url: 'https://example.org/a' }))
  draft.link = null
  type('Voir example.org/a , merci')
  expect(requests).toHaveLength(1)
  dropDraft('a')
})

test('keeps a file that arrives after another one was taken away', async () => {
  let arrive = (_files: UploadedFile[]) => {}
  vi.spyOn(uploads, 'uploadFiles').mockReturnValue(new Promise((resolve) => (arrive = resolve)))
  startDraft('files')
  const draft = getDraft('files')!
  const isAdded = addFiles(draft, [])
  draft.attachments = []
  arrive([{ name: 'plan.pdf', hard_name: 'a1.pdf' } as UploadedFile])
  await isAdded
  expect([draft.attachments.length, draft.uploads]).toEqual([1, 0])
  dropDraft('files')
})
