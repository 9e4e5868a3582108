import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { Broadcast } from '@/core/dispatcher'
import { guardPresses } from './presses'

beforeAll(() => {
  document.elementFromPoint = () => below // places are tested in a real browser
  vi.stubGlobal('matchMedia', () => ({ matches: isFinger }))
  guardPresses()
})

let isFinger = false
let below: Element | null = null
let counted: string[] = []
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] })
  counted = []
  document.body.innerHTML = '<button id="open"></button><input id="name" /><button id="menu" aria-expanded></button>'
  document.body.onclick = ({ target }) => void counted.push((target as Element).id)
  document.body.onkeydown = ({ target, key }) => void (key === 'Enter' && counted.push((target as Element).id))
})

const find = (id: string) => document.getElementById(id)!
const click = (id: string, detail: number) => find(id).dispatchEvent(new MouseEvent('click', { bubbles: true, detail }))
/** Presses a key where the focus is, some time after the one before. */
function press(key: string, after = 0, init: KeyboardEventInit = {}) {
  vi.advanceTimersByTime(after)
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...init })
  Object.defineProperty(event, 'timeStamp', { value: performance.now() })
  document.activeElement!.dispatchEvent(event)
}

test.each<[string, () => void, string[]]>([
  ['counts each time on what keeps the focus, as a chat’s field', () => press('Enter', 100), ['open', 'open']],
  ['counts on nothing that has just got the focus', () => (find('name').focus(), press('Enter', 400)), ['open']],
  ['counts there once one has seen it', () => (find('name').focus(), press('Enter', 600)), ['open', 'name']],
  ['counts there at once after a letter', () => (find('name').focus(), press('a'), press('Enter')), ['open', 'name']],
  [
    'counts on nothing that is inert by now',
    () => (find('open').setAttribute('inert', ''), press('Enter', 600)),
    ['open'],
  ],
  ['counts once while it is held', () => (find('name').focus(), press('Enter', 900, { repeat: true })), ['open']],
  [
    'doesn’t open a question again that has just been answered',
    () => {
      find('name').focus()
      press('a', 700)
      press('Enter')
      find('open').focus()
      press('Enter', 900)
    },
    ['open', 'name'],
  ],
])('Enter %s', (_, go, expected) => {
  find('open').focus()
  press('Tab')
  press('Enter')
  go()
  expect(counted).toEqual(expected)
})

test('a double click opens a menu, and doesn’t close it again; some phones count every tap as a first one', () => {
  click('menu', 1)
  click('menu', 2)
  expect(counted).toEqual(['menu'])
  isFinger = true
  click('menu', 1)
  click('open', 1)
  click('open', 2)
  expect(counted).toEqual(['menu', 'open', 'open'])
})

test.each([
  ['as it comes', 100, false],
  ['once one has seen it', 900, true],
])('what comes under the finger long after a press takes the next one: %s', (_, after, isTaken) => {
  vi.useFakeTimers()
  below = find('open')
  click('open', 1)
  vi.advanceTimersByTime(5000) // a slow answer
  below = find('menu')
  vi.advanceTimersByTime(after)
  below.dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }))
  expect(document.querySelector('[data-beside-dialogs]') === null).toBe(isTaken)
})

test.each([
  ['what lies below', 'Ouvrir', true],
  ['the same button of the next entry', 'Publier', false],
])('once something has begun, a press takes %s only after a second: %s', (_, words, isResting) => {
  vi.useFakeTimers()
  find('open').textContent = 'Publier'
  find('menu').textContent = words
  below = find('open')
  click('open', 1)
  below = find('menu')
  vi.advanceTimersByTime(300)
  Broadcast.dispatch('press:begun', { ended: Promise.resolve() }) // a question was asked first
  const rests = () => document.querySelector('[data-beside-dialogs]') !== null
  vi.advanceTimersByTime(600)
  expect(rests()).toBe(isResting)
  vi.advanceTimersByTime(200)
  expect(rests()).toBe(false)
})
