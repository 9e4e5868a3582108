/*
 * Plays the page's observer and its scrolling to see when visits and readings are told to the
 * server. show mounts a card, look reports it as in view or gone, and scroll sends the event on
 * which the new posts in view are counted. The observer and the set of cards in view live in
 * modules, so the tests share them.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, h } from 'vue'
import { setUpPlatform } from '@/core/config/setup'
import { Broadcast } from '@/core/dispatcher'
import { answerRequests, refuse } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { openPost } from '@/components/posts/post/openPost'
import { createCard, createPost } from '@/components/posts/post/testing'

/** What the page shows, as its observer would tell it. */
let tellView: (entries: { target: Element; isIntersecting: boolean }[]) => void
// The module under test creates its observer as it loads, so the stub has to be in place first;
// hence the awaited import below it.
vi.stubGlobal(
  'IntersectionObserver',
  class {
    constructor(callback: typeof tellView) {
      tellView = callback
    }
    observe() {}
    unobserve() {}
  },
)
const { watchReading } = await import('./reading')

beforeEach(() => {
  setUpPlatform()
  User.user = { id: 1, unread_posts: [5, 6, 7], own_unread_posts: [8] } as unknown as UserRecord
  // Vitest runs the returned function after the test, so a switched user doesn't reach the next
  // one.
  return () => User.exitSwitchUser()
})

function show(id: number, workspaceId = 4) {
  const card = createCard(createPost({ id, workspace: { id: workspaceId } }))
  const app = createApp({
    setup() {
      watchReading(card)
      return () => h('article')
    },
  })
  const target = app.mount(document.createElement('div')).$el as Element
  return { card, look: (isIntersecting: boolean) => tellView([{ target, isIntersecting }]), close: () => app.unmount() }
}

async function scroll() {
  Broadcast.dispatch('scroll:onscroll')
  await new Promise((resolve) => setTimeout(resolve, 20))
}

test('whoever scrolls past new posts has visited their workspaces, once and in their own name', async () => {
  const requests = answerRequests({ 'PUT /workspaces/4/user': null, 'PUT /workspaces/9/user': null })
  const [first, second, known, below, gone] = [show(5), show(6), show(50, 9), show(7, 9), show(8, 9)]
  for (const post of [first, second, known, gone]) post.look(true)
  gone.close()
  await scroll()
  await scroll()
  // Posts 5 and 6 share workspace 4, which gives one request. Workspace 9 gets none: 50 isn't
  // unread, 7 hasn't come into view and 8 left the page before the scroll.
  expect(requests.map(({ name }) => name)).toEqual(['PUT /workspaces/4/user'])

  User.switchUser({ username: 'lea' })
  first.look(false)
  below.look(true)
  await scroll()
  expect(requests).toHaveLength(1)
})

test('a visit that couldn’t be told is told with the next one, or once the line is back', async () => {
  let answer: unknown = refuse(500)
  const requests = answerRequests({ 'PUT /workspaces/4/user': () => answer, 'PUT /workspaces/9/user': () => answer })
  show(5).look(true)
  await scroll()
  await scroll()
  // Scrolling on doesn't repeat the failed visit. Post 6 then brings workspace 9 along with the 4
  // that is still owed, 1 + 2 = 3, and the returning line sends both again, which makes 5.
  expect(requests).toHaveLength(1)
  show(6, 9).look(true)
  await scroll()
  expect(requests).toHaveLength(3)
  answer = null
  const comeBack = () => Broadcast.dispatch('connection:back')
  comeBack()
  await vi.waitFor(() => expect(requests).toHaveLength(5))
  comeBack()
  await scroll()
  expect(requests).toHaveLength(5)
})

test('opening a condensed post tells that it was read, again after a failure or a change', async () => {
  const name = 'POST /posts/consultation/history/confirmed/5'
  let answer: unknown = refuse(500)
  const requests = answerRequests({ [name]: () => answer })
  const card = createCard(createPost({ outdated_at: '2020-01-01 10:00:00' }))
  Object.assign(card.state, { hideAll: true })
  const open = async () => {
    openPost(card)
    await new Promise((resolve) => setTimeout(resolve))
  }
  await open()
  expect(card.state).toMatchObject({ forceDefaultView: true, isReadMore: true, hideAll: false })
  expect(card.post.post_consultation_history).toBeUndefined()

  answer = { confirmed: true, confirmed_at: '2026-03-01 12:00:00', post: { id: 5 } }
  await open()
  await open()
  expect(requests).toHaveLength(2)
  expect(card.post.post_consultation_history).toMatchObject({ confirmed: true, post: null })

  // An edit after confirmed_at makes the next opening tell the reading again. The answer still
  // bears the earlier date, yet the opening after that sends nothing.
  card.post.edited_at = '2026-03-02 12:00:00'
  await open()
  await open()
  expect(requests).toHaveLength(3)
})
