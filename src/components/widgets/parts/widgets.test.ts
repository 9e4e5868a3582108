/*
 * Draws real widgets against prepared answers and reads the resulting page as a person would.
 * `draw` mounts one and hands back its box and its configuration, `press` clicks a button by its
 * name, and `vi.waitFor` bridges the time until requests are answered. Person, tree and clock are
 * set afresh before each test, because they live in objects that the tests share.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { createApp, h, nextTick, shallowRef, type Component } from 'vue'
import BlogArticlesWidget from '@/components/widgets/blogArticles/BlogArticlesWidget.vue'
import CalendarWidget from '@/components/widgets/CalendarWidget.vue'
import ChatsWidget from '@/components/widgets/ChatsWidget.vue'
import { setUpPlatform } from '@/core/config/setup'
import { Modal, toModalRecord } from '@/core/modal/modal'
import { answerRequests } from '@/core/testing'
import { Translate } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Channels } from '@/services/chat/channels'
import type { ChatChannel } from '@/services/chat/records'
import type { WidgetConfig } from '@/services/widgets/settings/records'
import { Tree } from '@/services/workspaces/tree/tree'
import { sample } from './sample'

/** Draws a widget; `widget` changes its configuration. */
function draw(component: Component, config: WidgetConfig) {
  // Shallow: a test has to replace the whole configuration, as a change inside it wouldn't redraw
  // the widget.
  const widget = shallowRef(config)
  const box = document.createElement('div')
  const app = createApp({ render: () => h(component, { widget: widget.value }) })
  app.mount(box)
  // Unmounting ends the widget's watchers, which would otherwise react to what later tests do to
  // the shared services.
  onTestFinished(() => app.unmount())
  return { box, widget }
}
const press = async (box: HTMLElement, name: string) => {
  // A label for screen readers comes before the visible text, and a part of the name is enough. If
  // no button matches, the click below throws and fails the test.
  const button = [...box.querySelectorAll('button')].find((each) =>
    (each.ariaLabel ?? each.textContent)?.includes(name),
  )
  button!.click()
  await nextTick()
}

beforeEach(() => {
  // It never reports anything, so whatever waits to come into view goes on waiting.
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      observe() {}
      disconnect() {}
    },
  )
  // Only the date stands still. Timeouts run as usual, which the waiting in these tests needs.
  vi.useFakeTimers({ now: new Date('2026-12-30T10:00'), toFake: ['Date'] })
  setUpPlatform()
  User.user = { id: 1, workspaces_rules: [{ workspace_id: 7, is_readable: true }] } as unknown as UserRecord
  Tree.tree = null
  // Vitest runs a function returned from here after the test.
  return () => vi.useRealTimers()
})

test('a calendar shows the events of the chosen day, and nothing of a month that was left', async () => {
  Translate.texts = { UI_FROM_TO: 'du {{ start }} au {{ end }}' }
  const workspace = { id: 7, has_calendar_view: true, category: { id: 1 } }
  // The workspace names `updatedAt` as the end of an event, so a post without a third argument
  // begins and ends at the same moment.
  const toPost = (id: number, edited_at: string, updated_at = edited_at) => ({
    post: {
      id,
      content: `Rendez-vous ${id}`,
      edited_at,
      updated_at,
      workspace: { ...workspace, calendar_end_field: 'updatedAt' },
    },
  })
  // Four events touch 30 December, the last of them until 2 January. Three show at first, the
  // fourth after "show more".
  const december = [1, 2, 3]
    .map((id) => toPost(id, '2026-12-30 09:00:00'))
    .concat(toPost(4, '2026-12-30 09:00:00', '2027-01-02 09:00:00'))
  // Keeps January's answer back until the test releases it. A promise runs its function at once,
  // so the real resolver is in place before anything is requested.
  let answerJanuary = (_posts: unknown[]) => {}
  const january = new Promise((resolve) => (answerJanuary = resolve))
  answerRequests({
    'GET /tree': { cat_1: { category: { id: 1 }, workspaces: { 1: { workspace_data: { workspace } } } } },
    'GET /workspaces/7/posts/calendar': ({ url }: { url: URL }) =>
      Number(url.searchParams.get('timestamp')) * 1000 < Date.now() ? december : january,
  })
  const { box, widget } = draw(CalendarWidget, sample('calendar', { dataFrom: 'feeds', feeds: [{ value: '7' }] }))
  const names = () => [...box.querySelectorAll('.name b')].map(({ textContent }) => textContent)
  await vi.waitFor(() => expect(names()).toHaveLength(3))
  await press(box, 'NOTIFICATION_SHOW_MORE')
  expect(names()).toHaveLength(4)
  expect(box.textContent).toContain('du Wed 30/12 au Sat 02/01')

  // January is left before its answer comes. When it does come, the four names of December must
  // stay and event 9 must not join them.
  await press(box, 'UI_NEXT')
  await press(box, 'UI_PREVIOUS')
  answerJanuary([toPost(9, '2027-01-05 09:00:00')])
  await vi.waitFor(() => expect(names()).toHaveLength(4))
  // Back in January no day is chosen, so there are neither names nor a day to show.
  await press(box, 'UI_NEXT')
  expect(names()).toEqual([])
  expect(box.querySelector('.day')).toBeNull()

  // In place of the month, its heading: the day in words.
  widget.value = sample('calendar', { dataFrom: 'feeds', feeds: [], hideCalendar: true })
  await vi.waitFor(() => expect(box.querySelector('.day')?.textContent).toMatch(/^\s*WIDGET_CALENDAR_NO_EVENT\s*$/))
})

test('what a widget shows follows its settings, also with ids as text', async () => {
  const articles = [3, 4, 5].map((id) => ({ id, contents: [{ locale: 'fr', title: `Article ${id}` }] }))
  const requests = answerRequests({ 'GET /blog/all/articles/publish': articles })
  const { box, widget } = draw(BlogArticlesWidget, sample('blogArticles', { displayMode: 'categoryBlogArticles' }))
  await vi.waitFor(() => expect(box.textContent).toContain('NO_BLOG_ARTICLES_YET'))
  expect(requests).toHaveLength(0) // no category, no articles

  // The ids are text here and numbers in the records. The titles come in the order of the server's
  // answer, 3 before 5, not in that of the choice.
  const blogArticles = ['5', '3'].map((value) => ({ value, name: '' }))
  widget.value = sample('blogArticles', { displayMode: 'selectedBlogArticles', blogArticles })
  await vi.waitFor(() =>
    expect([...box.querySelectorAll('h3')].map((title) => title.textContent)).toEqual(['Article 3', 'Article 5']),
  )
  // Only the title changes, which `onSettingsChange` leaves out of its comparison: the new title
  // shows, and the count of requests stays at one.
  widget.value = {
    ...widget.value,
    fields: widget.value.fields!.map((field) => (field.key === 'title' ? { ...field, value: 'Lire' } : field)),
  }
  await nextTick()
  expect(box.textContent).toContain('Lire')
  expect(requests).toHaveLength(1)
})

test('conversations keep their places until another one comes among them', async () => {
  const channel = (id: number, day: number) =>
    ({
      id,
      name: `c${id}`,
      unread: 0,
      last_message: { created_at: `2026-12-${day} 08:00:00` },
    }) as unknown as ChatChannel
  Object.assign(Channels, { isLoaded: true, all: [channel(1, 20), channel(2, 19), channel(3, 18)] })
  const { box } = draw(ChatsWidget, sample('chats', { limit: 2 }))
  const names = () => [...box.querySelectorAll('li button')].map((button) => button.textContent?.trim())
  // The name and the unread count run together in the button's text: "c21" is channel 2 with one
  // unread message.
  const receive = async (index: number, day: number) => {
    Object.assign(Channels.all[index], channel(index + 1, day), { unread: 1 })
    Channels.all = [...Channels.all] // as the service does after each event
    await nextTick()
    return names()
  }
  await vi.waitFor(() => expect(names()).toEqual(['c1', 'c2']))
  // Channel 2 now has the newest message, but the same two are shown, so they keep their places.
  expect(await receive(1, 21)).toEqual(['c1', 'c21'])
  // Channel 3 wasn't among the two shown. Its arrival sorts them anew by date: 22 before 21, and
  // channel 1 drops out.
  expect(await receive(2, 22)).toEqual(['c31', 'c21'])
})

test('a springboard that opens again shows what has come meanwhile', async () => {
  const articles = [{ id: 3, contents: [{ locale: 'fr', title: 'Hier' }] }]
  // A function, so that each request gets the list as it is by then.
  answerRequests({ 'GET /blog/all/articles/publish': () => articles })
  Modal.register(toModalRecord('springboard'))
  onTestFinished(() => Modal.destroy('springboard'))
  Modal.open('springboard', true)
  const { box } = draw(BlogArticlesWidget, sample('blogArticles'))
  await vi.waitFor(() => expect(box.textContent).toContain('Hier'))

  Modal.closeAll()
  articles.unshift({ id: 4, contents: [{ locale: 'fr', title: 'Ce matin' }] })
  // Without this pause, closing and opening would fall into one tick. A watcher of `Modal.isOpen`
  // would find the same value as before and not ask again.
  await nextTick()
  Modal.open('springboard', true)
  await vi.waitFor(() => expect(box.textContent).toContain('Ce matin'))
})
