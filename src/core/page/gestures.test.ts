import { describe, expect, test, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { getTrackedAddress } from './externalScripts'
import { dropSecondClicks, focusPressedButtons, readSwipe } from './gestures'

const page = { width: 390, height: 900 }

test.each([
  ['from the left edge to the right', [99, 300], [140, 300], 'back'],
  ['beginning too far from the edge', [100, 300], [300, 300], null],
  ['ending within the first third', [10, 300], [130, 300], null],
  ['too slanting', [10, 300], [300, 401], null],
  ['to the left', [90, 300], [5, 300], null],
  ['down by more than a third', [200, 100], [200, 401], 'close'],
  ['up by exactly a third', [200, 400], [200, 100], null],
])('a swipe %s', (_, [x, y], [toX, toY], meaning) => {
  expect(readSwipe({ from: { x, y }, to: { x: toX, y: toY } }, page)).toBe(meaning)
})

test.each([
  ['/posts?page=2#comments', '/posts?page=2'],
  ['/reset/abc123', '/reset'],
  ['/magic?user_token=abc&ask=true', '/magic?ask=true'],
  ['/redirect?state=a&code=b#access_token=c', '/redirect'],
  ['/login?view=connection&validation_token=abc', '/login?view=connection'],
])('%s is tracked as %s', (address, expected) => {
  expect(getTrackedAddress(`https://quorvel.test${address}`)).toBe(`https://quorvel.test${expected}`)
})

test('in Safari, a pressed button has the focus, unless it leaves that where it is', () => {
  Config.isSafari = true
  focusPressedButtons()
  document.body.innerHTML = '<input /><button><i></i></button><button id="tool"></button>'
  const press = (selector: string) =>
    document.querySelector(selector)!.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }))
  document.querySelector('#tool')!.addEventListener('mousedown', (event) => event.preventDefault())

  expect(press('button i')).toBe(false)
  expect(document.activeElement).toBe(document.querySelector('button'))
  document.querySelector('input')!.focus()
  press('#tool')
  expect(document.activeElement).toBe(document.querySelector('input'))
})

describe('a double click', () => {
  let isFinger = false
  vi.stubGlobal('matchMedia', () => ({ matches: isFinger }))
  dropSecondClicks()
  /** Presses the first control, then lets the page change, then presses what is there by then. Returns what has counted. */
  function press(page: string, change: (page: HTMLElement) => void, second: MouseEventInit = { detail: 2 }) {
    const counted: string[] = []
    document.body.innerHTML = page
    document.body.onclick = ({ target }) => void counted.push((target as Element).id)
    const click = (selector: string, init: MouseEventInit) =>
      document
        .querySelector(selector)!
        .dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, ...init }))
    click('#one', { detail: 1 })
    change(document.body)
    click('#two, #one', second)
    return counted
  }
  const stay = () => {}
  const replace = (page: HTMLElement) => (page.innerHTML = '<button id="two"></button>')
  const two = '<button id="one"></button><button id="two"></button>'

  test.each<[string, string, (page: HTMLElement) => void, MouseEventInit | undefined, string[]]>([
    [
      'counts twice on a control that stays, as an arrow',
      '<button id="one"></button>',
      stay,
      undefined,
      ['one', 'one'],
    ],
    ['counts once where another control has come', '<button id="one"></button>', replace, undefined, ['one']],
    [
      'counts once where the control is about something else by then',
      '<li data-about="a"><button id="one"></button></li>',
      (page) => page.querySelector('li')!.setAttribute('data-about', 'b'),
      undefined,
      ['one'],
    ],
    [
      'counts twice on an arrow that each page draws anew',
      '<button id="one" data-way="next"></button>',
      (page) => (page.innerHTML = '<button id="two" data-way="next"></button>'),
      undefined,
      ['one', 'two'],
    ],
    ['counts once on what it would close again', '<button id="one" aria-expanded="false">', stay, undefined, ['one']],
    ['is none by keyboard', two, replace, { detail: 0 }, ['one', 'two']],
    ['is none on entries far apart', two, replace, { detail: 2, clientY: 60 }, ['one', 'two']],
    ['is none when the second comes later', two, replace, { detail: 1 }, ['one', 'two']],
  ])('%s', (_, page, change, second, expected) => expect(press(page, change, second)).toEqual(expected))

  test('is known on phones too, some of which count every tap as a first one', async () => {
    isFinger = true
    await new Promise((resolve) => setTimeout(resolve, 400)) // after the clicks above
    expect(press(two, replace, { detail: 1 })).toEqual(['one'])
  })
})
