/*
 * Checks how tags are grouped for a post, and how the list of personal tags follows what the
 * server answers. Before each test the list is mounted in a box of its own, then driven through
 * its buttons and form as a user would. The two list tests swap `answer` between steps, so that
 * the same request fails first and succeeds later.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import { takeAlert } from '@/components/posts/post/testing'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests, refuse } from '@/core/testing'
import { User } from '@/core/user/user'
import type { UserRecord } from '@/core/user/records'
import type { Tag } from '@/services/posts/tags/records'
import { sortByKind } from './kinds'
import TagList from './TagList.vue'

const tag = (id: number, name: string, more: Partial<Tag> = {}): Tag => ({
  id,
  name,
  color: '#fff',
  admin: false,
  ...more,
})

test('a post is offered essential, shared and own tags, each kind by name', () => {
  const tags = [
    tag(1, 'Zoé'),
    tag(2, 'Sécurité', { admin: true, isEssential: true }),
    tag(3, 'Été'),
    tag(4, 'Magasins', { admin: true }),
    tag(5, 'Fête'),
  ]
  // Tag 2 is both `admin` and essential, yet stands under the essentials alone. Été comes before
  // Fête and Zoé: by character codes it would be last, as É lies beyond Z.
  expect(sortByKind(tags).map((section) => [section.title, section.tags.map(({ id }) => id)])).toEqual([
    ['TAG_TITLE_ESSENTIALS', [2]],
    ['TAG_TITLE_SHARED', [4]],
    ['TAG_TITLE_MINE', [3, 5, 1]],
  ])
})

class FakeObserver {
  observe() {}
  disconnect() {}
}
let box: HTMLElement
const names = () => [...box.querySelectorAll('.name')].map((element) => element.textContent)
/**
 * Looks for part of the label, where an ARIA label wins over the text. Without a match `click`
 * throws, so a missing button fails the test.
 */
const press = async (text: string, index = 0) => {
  const buttons = [...box.querySelectorAll('button')]
  buttons.filter((button) => (button.ariaLabel ?? button.textContent ?? '').includes(text))[index].click()
  await nextTick()
}
const settled = () => new Promise((resolve) => setTimeout(resolve, 10))
const submit = async () => {
  box.querySelector('form')!.dispatchEvent(new Event('submit'))
  // The pause comes first: nothing may be inert yet right after the event, and the wait below
  // would end at once.
  await settled()
  await vi.waitFor(() => expect(box.querySelector('[inert=true]')).toBeNull()) // it has an answer
}
const type = async (text: string) => {
  const field = box.querySelector('input')!
  field.value = text
  field.dispatchEvent(new Event('input'))
  await nextTick()
}

beforeEach(() => {
  vi.stubGlobal('CSS', { supports: () => false })
  vi.stubGlobal('IntersectionObserver', FakeObserver)
  setUpPlatform()
  User.user = { id: 1 } as UserRecord
  // The first two show as personal tags, whoever owns them; 'Tous' has `admin` set and stays out
  // of the expected names.
  const tags = [
    tag(1, 'Nantes', { user: { id: 1 } }),
    tag(2, 'Lyon', { user: { id: 2 } }),
    tag(3, 'Tous', { admin: true }),
  ]
  const app = createApp(TagList, { tags })
  box = document.createElement('div')
  app.mount(box)
  // Vitest runs the returned function as cleanup after each test.
  return () => app.unmount()
})

test('a personal tag changes once it is saved, not while it is typed', async () => {
  // Read anew at each request, so an assignment decides the next answer.
  let answer: unknown = refuse(500)
  answerRequests({ 'POST /tags': () => answer })
  await vi.waitFor(() => expect(names()).toEqual(['Nantes', 'Lyon']))

  await press('EDIT_TAGS')
  await type('Rennes')
  await press('DIALOG_CANCEL')
  expect(names()).toEqual(['Nantes', 'Lyon'])

  await press('EDIT_TAGS')
  await type('Rennes')
  await submit()
  // After the refusal the form is still open with the typed name, ready to be sent again.
  expect(box.querySelector('input')!.value).toBe('Rennes')
  answer = tag(1, 'Rennes')
  await submit()
  expect(names()).toEqual(['Rennes', 'Lyon'])

  await press('ADD_TAGS')
  // Nothing is typed yet: sending the empty form leaves the list as it was.
  await submit()
  expect(names()).toEqual(['Rennes', 'Lyon'])
  await type('Lille')
  answer = tag(4, 'Lille')
  await submit()
  await vi.waitFor(() => expect(names()).toEqual(['Rennes', 'Lyon', 'Lille']))
})

test('a personal tag goes after a question, unless the server keeps it', async () => {
  let answer: unknown = refuse(500)
  answerRequests({ 'GET /tags/1': tag(1, 'Nantes'), 'DELETE /tags/1': () => answer })
  await vi.waitFor(() => expect(names()).toHaveLength(2))
  const remove = async () => {
    await press('UI_REMOVE_X')
    takeAlert('confirm').confirm()
    // Polls until a toast starting with `TAG_DELETE` turns up, and returns its text.
    const told = await vi.waitUntil(() => /^TAG_DELETE.*/.exec(takeAlert('toast')?.text ?? '')?.[0])
    await settled()
    return told
  }
  // Elements are evaluated from left to right, so the names are read after the removal has
  // settled.
  expect([await remove(), names()]).toEqual(['TAG_DELETE_FAIL', ['Nantes', 'Lyon']])
  answer = null
  expect([await remove(), names()]).toEqual(['TAG_DELETE_DONE', ['Lyon']])
})
