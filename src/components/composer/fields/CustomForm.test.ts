/*
 * Mounts the form of a data feed with a minimal editor and checks two things a reader of the page
 * notices: that a quick second press doesn't skip a page, and which hint tells who reads an
 * answer.
 */
import { expect, test, vi } from 'vitest'
import { createApp, h } from 'vue'
import { provideEditor } from '@/components/composer/editor/editor'
import { setUpPlatform } from '@/core/config/setup'
import { guardPresses } from '@/core/page/presses'
import { Viewport } from '@/core/viewport'
import type { Workspace, WorkspaceFormInput } from '@/services/workspaces/records'
import CustomForm from './CustomForm.vue'

/**
 * The editor has to be provided inside setup, where the form below can inject it; the comma then
 * returns the render function.
 */
const createForm = (workspace: Workspace) =>
  createApp({ setup: () => (provideEditor({ workspace }), () => h(CustomForm)) })

test('a second press on "next" doesn’t leave out a page that nobody has seen yet', async () => {
  setUpPlatform()
  vi.spyOn(Viewport, 'is').mockReturnValue(false)
  vi.spyOn(HTMLElement.prototype, 'focus').mockReturnValue()
  const toInput = (type: string, index: number) => ({ id: index + 1, order: index + 1, type, label: type })
  const inputs = ['page', 'text', 'page', 'text', 'page'].map(toInput) as WorkspaceFormInput[]
  const workspace = { id: 1, workspace_form: { id: 1, workspace_form_inputs: inputs } } as unknown as Workspace
  const app = createForm(workspace)
  // Mounted in the page itself, since the presses have to bubble up to the body and the steps are
  // looked up in the document.
  app.mount(document.body)
  const next = document.querySelector<HTMLElement>('.steps > :last-child')!
  Element.prototype.scrollIntoView = Element.prototype.scrollTo = () => {}
  // Whatever the coordinates, the button counts as what lies under the pointer, as for somebody
  // who presses twice without moving.
  document.elementFromPoint = () => next
  guardPresses()
  const heard = vi.fn()
  document.body.addEventListener('pointerdown', heard)
  next.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
  await vi.waitFor(() => expect(document.querySelector('.steps')).toHaveProperty('dataset.about', '2'))
  const press = new MouseEvent('pointerdown', { bubbles: true })
  Object.defineProperty(press, 'timeStamp', { value: performance.now() }) // browsers count from the page's beginning
  next.dispatchEvent(press)
  // The press comes right after the page has changed to the second, so the guard must stop it
  // before a listener on the body hears it.
  expect(heard).not.toHaveBeenCalled()
  app.unmount()
})

test.each([
  ['a field for people doesn’t narrow who reads the post', { type: 'recipients' }, {}, 'UI_ALL_READ_POST'],
  ['those whom a post is for are chosen there', { type: 'recipients' }, { subscription_less: true }, undefined],
  ['a hidden answer is for managers', { type: 'text', hidden: true }, {}, 'UI_MANAGERS_READ_ANSWER'],
])('says who reads along: %s', async (_, input, place, key) => {
  setUpPlatform()
  const inputs = [{ id: 1, order: 1, label: 'À', ...input }] as WorkspaceFormInput[]
  const workspace = {
    id: 1,
    ...place,
    workspace_form: { id: 1, workspace_form_inputs: inputs },
  } as unknown as Workspace
  const app = createForm(workspace)
  const { textContent } = app.mount(document.createElement('div')).$el as HTMLElement
  // No translations are loaded, so the keys themselves stand in the text. Without a hint the match
  // is null and the result undefined, as the second row expects.
  expect(textContent!.match(/UI_\w+_READ_\w+/)?.[0]).toBe(key)
  app.unmount()
})
