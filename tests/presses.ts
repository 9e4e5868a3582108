/** Presses as people do: a mouse that stays where it was, a finger or a key, with human pauses between two of them. */
import type { Locator, Page } from '@playwright/test'
import { readingTime } from '../src/core/page/glance'

/** The mouse was somewhere else meanwhile, and has turned the page to where it is by now. */
const comeFromElsewhere = (control: Locator, timeout?: number) =>
  control.evaluate(
    ({ ownerDocument: { body } }) => {
      body.dispatchEvent(new PointerEvent('pointermove', { bubbles: true, clientX: -999, clientY: -999 }))
      body.dispatchEvent(new WheelEvent('wheel', { bubbles: true }))
    },
    null,
    { timeout },
  )

/**
 * Playwright leaps to a control. People come there, by keys or by mouse, so that what they press next is meant for it: the
 * client can tell by that.
 */
export function comeToControls(page: Page) {
  const locators = Object.getPrototypeOf(page.locator('body')) as Locator & { isComing?: true }
  if (locators.isComing) return
  const { press } = locators
  locators.press = async function (this: Locator, key, options) {
    if (/^(Enter|Space| )$/.test(key)) await press.call(this, 'Shift', options)
    return press.call(this, key, options)
  }
  for (const name of ['click', 'tap', 'check', 'uncheck'] as const) {
    const act = locators[name]
    locators[name] = async function (this: Locator, options?: { timeout?: number }) {
      await comeFromElsewhere(this, options?.timeout)
      return act.call(this, options)
    }
  }
  locators.isComing = true
}

/** Whoever presses again has read why nothing has left. */
export const readWhy = (page: Page) => page.waitForTimeout(readingTime)

/** The hand leaves the page, and its lists close up behind it. */
export const leaveLists = (page: Page) => page.keyboard.press('Shift')

export type Hand = 'mouse' | 'finger' | 'Enter'

async function press(page: Page, place: { x: number; y: number }, hand: Hand, count: number) {
  if (hand === 'finger') {
    await page.touchscreen.tap(place.x, place.y)
    return Date.now()
  }
  if (hand === 'Enter') await page.keyboard.down('Enter')
  else await page.mouse.down({ clickCount: count })
  const at = Date.now()
  await page.waitForTimeout(60)
  if (hand === 'Enter') await page.keyboard.up('Enter')
  else await page.mouse.up({ clickCount: count })
  return at
}

/**
 * Presses a second time after `gap` ms, whatever lies there or has the focus by then. Returns how long it was: a busy
 * machine may need longer.
 */
export async function pressTwice(control: Locator, gap: number, hand: Hand = 'mouse') {
  const page = control.page()
  await control.click({ trial: true }) // it can be pressed, and stands still
  const { x, y, width, height } = (await control.boundingBox())!
  const place = { x: x + width / 2, y: y + height / 2 }
  if (hand === 'Enter') await control.focus()
  if (hand === 'mouse') await page.mouse.move(place.x, place.y)
  const first = await press(page, place, hand, 1)
  await page.waitForTimeout(gap - 60)
  return (await press(page, place, hand, gap < 500 ? 2 : 1)) - first // browsers call it a double click until then
}

/** Aims at a control, and presses it `after` ms later, wherever it is by then: people look first, and reach then. */
export async function aimAndPress(control: Locator, after: number, hand: 'mouse' | 'finger' = 'mouse') {
  const page = control.page()
  const { x, y, width, height } = (await control.boundingBox())!
  const place = { x: x + width / 2, y: y + height / 2 }
  await page.waitForTimeout(after)
  if (hand === 'mouse') await page.mouse.move(place.x, place.y)
  await press(page, place, hand, 1)
}
