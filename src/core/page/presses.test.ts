import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { Broadcast } from '@/core/dispatcher'
import { focusOn } from '@/core/shell/focus'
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
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout'] })
  dispatchEvent(new Event('wheel')) // nothing is left of the test before
  counted = []
  document.body.innerHTML =
    '<div id="page"><button id="open"></button><button id="menu" aria-expanded></button></div>' +
    '<div id="question" inert><input id="name" /><button id="yes"></button></div>'
  document.body.onclick = ({ target }) => void counted.push((target as Element).id)
  document.body.onkeydown = ({ target, key }) => void (key === 'Enter' && counted.push((target as Element).id))
})

const find = (id: string) => document.getElementById(id)!
function click(id: string, detail: number) {
  find(id).dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }))
  find(id).dispatchEvent(new MouseEvent('click', { bubbles: true, detail }))
}
/** Presses a key where the focus is, some time after the one before. */
function press(key: string, after = 0, init: KeyboardEventInit = {}) {
  vi.advanceTimersByTime(after)
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...init })
  Object.defineProperty(event, 'timeStamp', { value: performance.now() })
  document.activeElement!.dispatchEvent(event)
}

const lead = (id: string) => find(id).focus()
/** A question opens, with its field. */
function open() {
  find('page').toggleAttribute('inert', true)
  find('question').removeAttribute('inert')
  lead('name')
}
/** It is answered, and leads back. */
function answer(after = 0) {
  open()
  press('a', 700)
  press('Enter')
  vi.advanceTimersByTime(after)
  find('page').removeAttribute('inert')
  focusOn(find('open'))
}

test.each<[string, () => void, string[]]>([
  ['counts each time on what keeps the focus, as a chat’s field', () => press('Enter', 100), ['open', 'open']],
  ['counts on nothing that has just come', () => (open(), press('Enter', 400)), ['open']],
  ['counts there once one has seen it', () => (open(), press('Enter', 600)), ['open', 'name']],
  ['counts there at once after a letter', () => (open(), press('a'), press('Enter')), ['open', 'name']],
  [
    'counts on nothing that is inert by now',
    () => (find('open').setAttribute('inert', ''), press('Enter', 600)),
    ['open'],
  ],
  ['counts once while it is held', () => (find('name').focus(), press('Enter', 900, { repeat: true })), ['open']],
  [
    'counts at once on what was there before: programs lead people without a key',
    () => (lead('menu'), press('Enter')),
    ['open', 'menu'],
  ],
  [
    'counts at once on the answer to a question that was read out',
    () => (open(), vi.advanceTimersByTime(900), lead('yes'), press('Enter')),
    ['open', 'yes'],
  ],
  [
    'doesn’t count there if the page itself has led the focus',
    () => (focusOn(find('menu')), press('Enter', 400)),
    ['open'],
  ],
  [
    'doesn’t open a question again that has just been answered',
    () => (answer(), press('Enter', 900)),
    ['open', 'name'],
  ],
  ['opens it again after a slow answer', () => (answer(1500), press('Enter', 300)), ['open', 'name', 'open']],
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
  click('menu', 1)
  expect(counted).toEqual(isTaken ? ['open', 'menu'] : ['open'])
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
  vi.advanceTimersByTime(600)
  click('menu', 1)
  expect(counted).toEqual(isResting ? ['open'] : ['open', 'menu'])
  vi.advanceTimersByTime(200)
  click('menu', 1)
  expect(counted.at(-1)).toBe('menu')
})
