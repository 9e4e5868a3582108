/*
 * Checks how the page reacts when the on-screen keyboard comes and goes, without a phone.
 * Phone.listen is replaced, so that each test fires the keyboard's events by hand through `heard`,
 * while fake timers stand for the planned moves. The window is 800 px high and the usual keyboard
 * 300 px, so a field is covered when its bottom lies below 500. What the tests compare is the
 * resize mode, the scrolling and device.isKeyboardOpen.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Route } from '@/core/router/router'
import { Top } from '@/core/shell/top'
import { QVDevice } from './device'
import { configureKeyboard, unconfigureKeyboard } from './keyboard'
import { Phone } from './phone'
import { closesKeyboard } from './touches'

const device = QVDevice.getDevice()
const scrollIntoView = vi.fn()
/**
 * The listeners that are installed at the moment, by event name.
 */
const heard: Record<string, (data?: object) => void> = {}
let resize = vi.spyOn(Phone, 'setKeyboardResize')

const get = (selector: string) => document.querySelector<HTMLElement>(selector)!
const show = (event: object = { keyboardHeight: 300 }) => heard.keyboardWillShow(event)

/**
 * Gives an element a fixed box, 40 px high, and a scrollIntoView that only records its calls.
 */
function place(selector: string, top: number, sizes: { scrollHeight?: number } = {}) {
  const box = { top, bottom: top + 40 } as DOMRect
  Object.defineProperties(get(selector), {
    getBoundingClientRect: { value: () => box, configurable: true },
    scrollIntoView: { value: scrollIntoView, configurable: true },
    ...(sizes.scrollHeight && { scrollHeight: { value: sizes.scrollHeight, configurable: true } }),
  })
}

beforeEach(() => {
  vi.useFakeTimers()
  scrollIntoView.mockClear()
  resize = vi.spyOn(Phone, 'setKeyboardResize')
  // Fails when an event gets a second listener before the first is gone. Stopping one deletes its
  // entry, which is how afterEach sees that nothing is left behind.
  vi.spyOn(Phone, 'listen').mockImplementation((event, listener) => {
    expect(heard).not.toHaveProperty(event)
    heard[event] = listener as () => void
    return () => delete heard[event]
  })
  document.body.innerHTML = `
    <div class="scrollable"><ul></ul><input /></div>
    <textarea></textarea>`
  Object.assign(window, { innerHeight: 800 })
  // The device record is shared by all tests, and configureKeyboard reads the platform, so this
  // must come before it.
  Object.assign(device, { platform: 'ios', isKeyboardOpen: false })
  Top.scrollableElScrollTop = 0
  Route.name = 'auth.notifications'
  configureKeyboard()
})

afterEach(() => {
  // Hiding comes first, since unconfiguring removes the listener that it calls; it also cancels
  // moves that a test has left planned.
  heard.keyboardWillHide()
  vi.runAllTimers()
  unconfigureKeyboard()
  expect(heard).toEqual({})
  vi.useRealTimers()
})

test('the messages of a conversation leave room for the keyboard, and take it back', () => {
  Route.name = 'auth.chat.channel'
  place('textarea', 600)
  show()
  // Without a focused field, the code looks again after 100 ms; only then does it ask for the
  // 'body' mode.
  get('textarea').focus() // the field gets the focus a moment after the keyboard opens
  vi.advanceTimersByTime(100)
  expect([device.isKeyboardOpen, resize.mock.lastCall]).toEqual([true, ['body']])

  heard.keyboardWillHide()
  vi.runAllTimers()
  expect([device.isKeyboardOpen, document.activeElement, resize.mock.lastCall]).toEqual([
    false,
    document.body,
    ['none'],
  ])
  expect(document.body.hasAttribute('style')).toBe(false)
})

// With a scroll height of 2000, the second field has 2000 - 1300 - 600 = 100 px left, less than
// the keyboard's 300, so the page shrinks. The third has 900 left and is scrolled at once, without
// a resize. The fourth ends at 440, above 500, so nothing happens.
test.each([
  ['at the top of a screen', 0, 600, 1000, 'native'],
  ['near the end of what is scrolled', 1300, 600, 600, 'native'],
  ['in the midst of what is scrolled', 500, 600, 0, undefined],
  ['that the keyboard leaves free', 0, 400, undefined, undefined],
])('a field %s comes out from under the keyboard in its time', (_, position, top, delay, mode) => {
  Top.scrollableElScrollTop = position
  place('input', top)
  place('.scrollable', 0, { scrollHeight: 2000 })
  get('input').focus()
  const shownAt = Date.now()
  let movedAfter: number | undefined
  scrollIntoView.mockImplementation(() => (movedAfter = Date.now() - shownAt))
  show()
  vi.runAllTimers()
  expect([movedAfter, resize.mock.lastCall?.[0]]).toEqual([delay, mode])
})

// The text ends at 440 and is not covered, so only its being a textarea brings the resize.
test('the page gets smaller for a text that would grow below the keyboard, and doesn’t move', () => {
  Top.scrollableElScrollTop = 500
  place('textarea', 400)
  get('textarea').focus()
  show()
  vi.runAllTimers()
  expect([resize.mock.lastCall, scrollIntoView.mock.calls.length]).toEqual([['native'], 0])
})

// An event without a height returns before isKeyboardOpen is set. In the second half, hiding
// cancels the scroll that was planned for 1000 ms later.
test('a keyboard that goes at once moves nothing, and one without a height is none', () => {
  show({})
  expect(device.isKeyboardOpen).toBe(false)
  place('input', 600)
  get('input').focus()
  show()
  heard.keyboardWillHide()
  vi.runAllTimers()
  expect(scrollIntoView).not.toHaveBeenCalled()
})

test('a keyboard that has closed unheard, while the application was away, counts no more once its field is left', () => {
  get('input').focus()
  show()
  unconfigureKeyboard()
  configureKeyboard()
  expect(device.isKeyboardOpen).toBe(true)
  // An element with tabindex -1 can take the focus but doesn't count as a field, so leaving the
  // input for it means that no keyboard is open.
  get('ul').tabIndex = -1
  get('ul').focus()
  vi.runAllTimers()
  expect(device.isKeyboardOpen).toBe(false)
})

test('Android only brings the covered field into view', () => {
  device.platform = 'android'
  place('input', 600)
  get('input').focus()
  show()
  // No timers have to run here: on Android the scroll happens within the event itself.
  expect([scrollIntoView.mock.calls.length, device.isKeyboardOpen, resize.mock.calls.length]).toEqual([1, true, 0])
})

// The same 8 px close the keyboard from a list but not from a textarea, which takes a longer move.
test.each([
  [8, 'textarea', false],
  [8, 'ul', true],
  [12, 'textarea', true],
])('a touch that moves %i px on a %s puts the keyboard away: %s', (distance, selector, expected) => {
  expect(closesKeyboard(distance, get(selector))).toBe(expected)
})
