/*
 * Checks where the focus and early typed words end up while a dialog opens, loads and closes, by
 * drawing the real modal in a simulated page. Most tests go through `openTyping`, then swap the
 * dialog's content through a ref, let the page settle and compare the focused tag, the field's
 * value and the helper. The `.typing-ahead` helper is the sign to watch: while it exists, words
 * are being held, and null means that nothing holds them any more. Each test has to await its
 * `close`, because the stack of open dialogs in `dialogFocus.ts` belongs to the module and
 * outlives the body that `beforeEach` replaces.
 */
import { createApp, h, nextTick, ref, type VNode } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import Loader from '@/components/ui/display/Loader.vue'
import { wait } from '@/core/later'
import { Modal as Modals } from '@/core/modal/modal'
import { holdTyping } from '@/core/modal/typingAhead'
import Modal from './Modal.vue'

const getHelper = () => document.querySelector<HTMLTextAreaElement>('.typing-ahead')
const opener = () => document.querySelector<HTMLElement>('#opener')!
/** Drawing takes a few turns, however busy the machine is. */
const settle = async () => {
  for (let turn = 0; turn < 5; turn++) await wait(0)
}
const getFocusedTag = () => document.activeElement!.tagName

function mount(mdName: string, getContent: () => VNode, mdOptions = {}) {
  const page = createApp({ render: () => h(Modal, { mdName, mdTitle: 'Dossier', mdOptions }, getContent) })
  page.mount(document.body.appendChild(document.createElement('div')))
  return async () => {
    page.unmount()
    await settle()
  }
}

/** Opens a dialog, and types before its code has come. Returns what closes it. */
async function openTyping(name: string, getContent: () => VNode, words = 'Bonjour') {
  // The order plays a slow dialog: focus on the page, the opening, the typing, and only then the
  // drawing. The helper must exist even when `words` is empty, since its value is set either way.
  opener().focus()
  Modals.offer([{ modalName: name, component: async () => ({ default: Modal }) }])
  Modals.open(name)
  // A dispatched key event writes nothing by itself, so it only announces the typing, and the next
  // line puts in the text.
  if (words) opener().dispatchEvent(new KeyboardEvent('keydown', { key: words[0], bubbles: true }))
  getHelper()!.value = words
  const close = mount(name, getContent)
  await settle()
  return close
}

// `findFirstField` passes over a field without height. With this rectangle the height is 9 and the
// top, 0, lies above the dialog's bottom, 9, so fields count as in view.
beforeEach(() => {
  // Nothing has a size here, is inert, or can be written in by keys.
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 9, 9))
  HTMLElement.prototype.inert = false
  // Writes into whatever has the focus, so the words reach the input only if it was focused before
  // they are passed on.
  document.execCommand = (_command, _hasMenu, text) => {
    ;(document.activeElement as HTMLInputElement).value += text
    return true
  }
  document.body.innerHTML = '<button id="opener"></button>'
  // Vitest runs a function returned from `beforeEach` after the test.
  return async () => {
    document.body.replaceChildren()
    await settle()
  }
})

it('keeps early words while the form of a dialog is on its way', async () => {
  // In the third way Vue keeps the same input and only takes `disabled` off, so no node is added:
  // the change is noticed through the observed attribute.
  const waysThere = [() => h(Loader), () => h('p', { role: 'status' }), () => h('form', h('input', { disabled: true }))]
  for (const [index, drawWay] of waysThere.entries()) {
    const hasCome = ref(false)
    const close = await openTyping(`form${index}`, () => (hasCome.value ? h('form', h('input')) : drawWay()))
    hasCome.value = true
    await settle()
    expect([getFocusedTag(), document.querySelector('input')!.value, getHelper()]).toEqual(['INPUT', 'Bonjour', null])
    await close()
  }
})

it('keeps nobody with words that no field of the dialog will take', async () => {
  // A disabled field with a value is for reading and is skipped. In the second round the select
  // comes first, and as it takes no text, nothing is waited for.
  const locked = h('input', { disabled: true, value: 'Orival' })
  for (const [index, fields] of [[locked], [h('select'), h('input', { disabled: true })]].entries()) {
    const close = await openTyping(`locked${index}`, () => h('form', fields))
    expect([getHelper(), document.activeElement!.matches('.content')]).toEqual([null, true])
    await close()
  }
})

it.each([
  ['before its dialog opens', 'Bonjour'],
  ['while that asks where', ''],
])('keeps what is typed for a post %s for its first text, below another field', async (_, words) => {
  // Marks the name as meant for text before the dialog opens, which makes `findFirst` pass over
  // the select and choose the input.
  holdTyping('post')
  const hasCome = ref(false)
  const draw = () => (hasCome.value ? h('form', [h('select'), h('input')]) : h('p', 'Où ?'))
  const close = await openTyping('post', draw, words)
  if (!words) {
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key: 'B', bubbles: true }))
    getHelper()!.value = 'Bonjour'
  }
  hasCome.value = true
  await settle()
  expect([getFocusedTag(), document.querySelector('input')!.value, getHelper()]).toEqual(['INPUT', 'Bonjour', null])
  await close()
})

it.each([true, false])('leads with Escape into a dialog that loads, and keeps a text: %s', async (isText) => {
  if (isText) holdTyping(`way${isText}`)
  const close = await openTyping(`way${isText}`, () => h(Loader))
  getHelper()!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }))
  expect([getHelper()?.value, document.activeElement!.matches('.content')]).toEqual([
    isText ? 'Bonjour' : undefined,
    true,
  ])
  await close()
})

it('leaves the focus where it is until the dialog is there or somebody types', async () => {
  // Exactly two entries are expected, so the focus may not stop at the helper or anywhere else on
  // its way from the button to the dialog.
  const heard: EventTarget[] = []
  addEventListener('focusin', ({ target }) => heard.push(target!))
  const close = await openTyping('heard', () => h('p', 'Bonjour'), '')
  expect(heard.map((target) => (target as Element).closest('[role=dialog]')?.getAttribute('aria-labelledby'))).toEqual([
    undefined, // the button that opens it
    document.querySelector('h2')!.id,
  ])
  await close()
})

it('keeps what is typed while a tall dialog shows only its frame', async () => {
  opener().focus()
  const close = mount('tall', () => h('form', h('input')), { isDesktopHeight80: true })
  Modals.open('tall')
  await nextTick()
  expect([document.querySelector('input'), document.activeElement!.matches('.content')]).toEqual([null, true])
  document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key: 'B', bubbles: true }))
  getHelper()!.value = 'Bonjour'
  // The content follows the frame at a time of its own, so this polls instead of counting turns.
  await vi.waitFor(() => expect(document.querySelector('input')?.value).toBe('Bonjour'))
  expect([getFocusedTag(), getHelper()]).toEqual(['INPUT', null])
  await close()
})

it('shuts off the page behind a dialog once, whatever comes and goes beside it', async () => {
  const close = await openTyping('lasting', () => h('p', 'Bonjour'), '')
  // The page is shut off only after a paint, hence the waiting.
  await vi.waitFor(() => expect(opener().getAttribute('inert')).toBe('dialog'))
  const changes = new MutationObserver(() => {})
  changes.observe(opener(), { attributeFilter: ['inert'] })
  // A new child of the body sets off the observer in `shutOffTheRest`, which has to mark it as
  // well.
  const late = document.body.appendChild(document.createElement('p'))
  await settle()
  expect([late.getAttribute('inert'), changes.takeRecords()]).toEqual(['dialog', []])
  await close()
  expect(opener().hasAttribute('inert')).toBe(false)
})

it('opens a dialog while early words wait for a place on the page', async () => {
  holdTyping(document.body.appendChild(document.createElement('div')))
  const close = await openTyping('meanwhile', () => h('form', h('input')))
  expect([getFocusedTag(), getHelper()]).toEqual(['INPUT', null])
  await close()
})

it('gives the focus back though the place of early words goes, in the dialog or on the page', async () => {
  for (const isInside of [true, false]) {
    const close = await openTyping(`left${isInside}`, () => h('form', h('input')))
    const place = (isInside ? document.querySelector('form')! : document.body).appendChild(document.createElement('p'))
    holdTyping(place)
    if (!isInside) place.remove()
    // Closes by name while the app is still mounted, so the focus must be back before `close`
    // unmounts it.
    Modals.close(`left${isInside}`)
    await settle()
    expect([document.activeElement, getHelper()]).toEqual([opener(), null])
    await close()
  }
})

it('keeps nobody out of a dialog that was open already', async () => {
  const close = await openTyping('open', () => h('p', 'Bonjour'))
  holdTyping('open')
  Modals.open('open')
  await settle()
  expect(getHelper()).toBe(null)
  await close()
})
