/*
 * Mounts the field in a real page and writes into its DOM, then looks at what is stored, marked or
 * sent. Two switches in one shared object make the replaced modules fail: one when text is written
 * back, the other when a part is loaded. They outlive a test, so each test that sets one clears it
 * before it ends.
 */
import { expect, it, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import type * as CodeParts from '@/core/parts'
import type * as Parts from './writingBack/joinParts'
import { showUnread } from '@/components/ui/controls/field'
import RichText from './RichText.vue'

/**
 * Calls of vi.mock are moved above the imports, so the object that their factories refer to has to
 * be created up there too.
 */
const failure = vi.hoisted(() => ({ isOn: false, isCut: false }))
vi.mock('@/core/parts', async (load) => {
  const { loadPart, ...others } = await load<typeof CodeParts>()
  // The switch is read at each call, so a test can turn it although the module is replaced just
  // once.
  const loadOrFail: typeof loadPart = (part) => (failure.isCut ? Promise.reject(Error('cut')) : loadPart(part))
  return { ...others, loadPart: loadOrFail }
})
vi.mock('./writingBack/joinParts', async (load) => {
  const { joinParts, ...others } = await load<typeof Parts>()
  return {
    ...others,
    joinParts(...given: Parameters<typeof joinParts>) {
      if (failure.isOn) throw Error('unforeseen')
      return joinParts(...given)
    },
  }
})

it("stores what is typed alone, and lets nobody send the older text while that can't be written", async () => {
  const text = ref('<p class=x>Bonjour</p>')
  const sent = vi.fn((event: Event) => event.preventDefault())
  const told = vi.fn((event: Event) => event.preventDefault())
  addEventListener('error', told)
  Range.prototype.getBoundingClientRect = () => new DOMRect() // no line has a place here
  const holder = document.body.appendChild(document.createElement('div'))
  const field = () =>
    h(RichText, { label: 'Texte', modelValue: text.value, 'onUpdate:modelValue': (now) => (text.value = now!) })
  const app = createApp({ render: () => h('form', { onSubmit: sent }, field()) })
  app.mount(holder)
  // The editor appears only some time after mounting; the parent of its first paragraph is the
  // element in which people write.
  const editor = await vi.waitFor(() => holder.querySelector<HTMLElement>('.ql-editor p')!.parentElement!, 9000)
  const send = () => holder.querySelector('form')!.dispatchEvent(new Event('submit', { cancelable: true }))
  async function type(words: string) {
    editor.querySelector('p')!.firstChild!.textContent = words
    // The editor learns of a changed text node from a mutation observer, which runs after this
    // code; a timer lets it finish, then Vue renders.
    await new Promise((done) => setTimeout(done))
    await nextTick()
  }

  expect(text.value).toBe('<p class=x>Bonjour</p>')
  failure.isOn = true
  await type('Bonjour à tous')
  send()
  expect(sent).not.toHaveBeenCalled()
  expect([editor.ariaInvalid ?? editor.getAttribute('aria-invalid'), editor.textContent]).toEqual([
    'true',
    'Bonjour à tous',
  ])
  // The error of the failed writing reaches the window once, although an attempt to send followed
  // the edit.
  expect(told).toHaveBeenCalledOnce()

  failure.isOn = false
  await type('Bonjour à toutes')
  send()
  // The attribute keeps its missing quotes: only the words are replaced. The count of 1 shows that
  // the attempt held back before isn't made up for.
  expect([sent.mock.calls.length, text.value]).toEqual([1, '<p class=x>Bonjour à toutes</p>'])
  expect(editor.hasAttribute('aria-invalid')).toBe(false)
  removeEventListener('error', told)
  app.unmount()
})

it('lets the keyboard go on from a text whose editor can’t be loaded, and no form leave without what was typed', async () => {
  failure.isCut = true
  const holder = document.body.appendChild(document.createElement('div'))
  const app = createApp(() => h(RichText, { label: 'Texte', modelValue: '<p>Bonjour</p>' }))
  app.mount(holder)
  const press = () =>
    holder.querySelector('textarea')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Tab', cancelable: true }))
  holder.querySelector<HTMLElement>('.box')!.focus()
  // False means that a listener has prevented the default: Tab is held back until loading has
  // failed.
  expect(press()).toBe(false)
  await vi.waitFor(() => expect(holder.querySelector('.failed button')).not.toBe(null))
  expect([press(), showUnread(holder)]).toEqual([true, false])
  // Setting the value fires no input event, so the answer depends on what the field holds when
  // asked.
  holder.querySelector('textarea')!.value = 'à tous'
  expect(showUnread(holder)).toBe(true)
  failure.isCut = false
  app.unmount()
})

it('sends nothing from an empty line of the plain field either', async () => {
  failure.isCut = true
  const sent = vi.fn()
  const holder = document.body.appendChild(document.createElement('div'))
  const app = createApp(() => h(RichText, { label: 'Texte', onSubmit: sent }))
  app.mount(holder)
  const field = holder.querySelector('textarea')!
  const press = () => field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', ctrlKey: true }))
  // Counts add up over the rounds. In the second, the caret stands at 8, on the empty line behind
  // the break.
  for (const [text, count] of [
    ['', 0],
    ['Bonjour\n', 0],
    ['Bonjour', 1],
  ] as const) {
    field.value = text
    field.setSelectionRange(text.length, text.length)
    press()
    expect(sent, text).toHaveBeenCalledTimes(count)
  }
  failure.isCut = false
  app.unmount()
})
