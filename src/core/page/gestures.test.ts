/*
 * Checks how an address is shortened for tracking and, apart from that, where the focus is after a
 * mousedown on a button while Config says Safari.
 */
import { expect, test } from 'vitest'
import { Config } from '@/core/config/config'
import { getTrackedAddress } from './externalScripts'
import { focusPressedButtons } from './gestures'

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
  // Has to come first: focusPressedButtons reads it once, and without it returns before it listens
  // to anything.
  Config.isSafari = true
  focusPressedButtons()
  document.body.innerHTML = '<input /><button><i></i></button><button id="tool"></button>'
  // Gives false once a listener has called preventDefault.
  const press = (selector: string) =>
    document.querySelector(selector)!.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }))
  // The event bubbles from the button up to the window, so this runs first, and the listener there
  // finds defaultPrevented set and leaves the focus alone.
  document.querySelector('#tool')!.addEventListener('mousedown', (event) => event.preventDefault())

  expect(press('button i')).toBe(false)
  expect(document.activeElement).toBe(document.querySelector('button'))
  document.querySelector('input')!.focus()
  press('#tool')
  expect(document.activeElement).toBe(document.querySelector('input'))
})
