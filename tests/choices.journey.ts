/*
 * Browser tests that press switches and reaction buttons again while earlier writes are still
 * unanswered, then check that the last choice holds. Each test settles its page, installs the slow
 * route, presses through real mouse events and waits until writes have gone quiet. Only then does
 * it compare with the server's posts or reload the page, since a reload sooner could read a state
 * still being written.
 */
import type { Locator, Page } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import { emailOf, expect, settle, test } from './fixtures'

// What shows at once may be chosen anew at any time: each press counts, and the last one holds.

/** Answers to writes take as long as on ordinary lines, and overtake each other. Returns what waits for the last one. */
async function slowDown(page: Page) {
  // The first write waits 900 ms and the second 50 ms, so a second one sent 400 ms after the first
  // is answered about 450 ms before it. The count runs on across rounds, which shifts the pauses
  // each press meets.
  const pauses = [900, 50, 400, 700, 150]
  let count = 0
  let open = 0
  await page.route(
    (url) => url.pathname.startsWith('/api/'),
    async (route) => {
      if (route.request().method() === 'GET') return route.fallback()
      const pause = pauses[count++ % pauses.length]
      open++
      // The server handles the write before the pause starts, so only the answer is late, not the
      // change itself.
      const response = await route.fetch()
      await page.waitForTimeout(pause)
      await route.fulfill({ response })
      open--
    },
  )
  return async function allStored() {
    let before: number
    do {
      before = count
      await page.waitForTimeout(500)
    } while (open || count > before)
  }
}

/** Goes there, and presses as a hand does. */
async function aim(control: Locator, pause: number) {
  const page = control.page()
  await control.scrollIntoViewIfNeeded()
  // Raw mouse events do not wait for the control to be ready as a locator click would; it must
  // already have a box.
  const { x, y, width, height } = (await control.boundingBox())!
  await page.mouse.move(x + width / 2, y + height / 2)
  await page.mouse.down()
  await page.waitForTimeout(80)
  await page.mouse.up()
  await page.waitForTimeout(pause)
}

const isOn = (control: Locator) => control.evaluate((box: HTMLInputElement) => box.checked)

test('each of several switches in a row counts, and each press of one that is corrected', async ({ open }) => {
  const page = await open('employee', '/me?tab=subscriptions')
  const switches = page.getByRole('switch', { name: /^(Suivre|Participer|Mode silencieux)/, disabled: false })
  await settle(page)
  const allStored = await slowDown(page)
  let after: boolean[] = []
  for (const pause of [150, 400, 900]) {
    const before = await Promise.all((await switches.all()).map(isOn))
    for (const index of [0, 1, 2, 3]) await aim(switches.nth(index), pause)
    // With the press in the loop, the fourth switch gets three, so it ends flipped like the other
    // three.
    await aim(switches.nth(3), 500)
    await aim(switches.nth(3), 0)
    after = before.map((wasOn, index) => (index < 4 ? !wasOn : wasOn))
    expect(await Promise.all((await switches.all()).map(isOn))).toEqual(after)
    await allStored()
  }
  await page.reload()
  // Listing the switches does not wait for them, so an early read after the reload could find
  // none.
  await expect(switches.first()).toBeVisible()
  expect(await Promise.all((await switches.all()).map(isOn))).toEqual(after)
})

test('a reaction that is corrected twice is the last one, and there once', async ({ open, server }) => {
  const { id, categoryId } = server.workspaces.all.get(demoWorkspaces.news)!
  const employee = server.people.byName(emailOf('employee'))!
  const page = await open('employee', `/posts/category/${categoryId}/workspace/${id}`)
  const card = page
    .getByRole('article')
    .filter({ has: page.getByRole('button', { name: 'Bravo', exact: true }) })
    .first()
  const reaction = (name: string) => card.getByRole('button', { name, exact: true })
  // Counts this person's reactions over all posts, so a leftover from Bravo or Inspirant would
  // show as an extra one.
  const own = () =>
    server.posts.all
      .all()
      .flatMap((post) => server.posts.reactionsOf(post))
      .filter(({ personId }) => personId === employee.id).length
  await settle(page)
  const allStored = await slowDown(page)
  const before = own()
  for (const pause of [150, 400, 900]) {
    for (const name of ['Bravo', 'Merci', 'Inspirant', 'Merci']) await aim(reaction(name), pause)
    await expect(reaction('Merci')).toHaveAttribute('aria-pressed', 'true')
    await allStored()
    expect(own()).toBe(before + 1)
    await aim(reaction('Merci'), 0)
    await expect(reaction('Merci')).toHaveAttribute('aria-pressed', 'false')
    await allStored()
    expect(own()).toBe(before)
  }
})

test('a rule is as its switch shows, whether pressed once more or twice by mistake', async ({ open }) => {
  const page = await open('admin', '/admin/levels')
  const rule = page
    .getByRole('listitem')
    .filter({ has: page.getByRole('switch') })
    .first()
    .getByRole('switch')
  await settle(page)
  const allStored = await slowDown(page)
  const wasOn = await isOn(rule)
  for (const pause of [400, 900]) {
    await aim(rule, pause)
    await aim(rule, 0)
    await allStored()
    expect(await isOn(rule)).toBe(wasOn)
    await page.reload()
    await expect(rule).toBeChecked({ checked: wasOn })
  }
  // Two presses in quick succession must count as one here, unlike the pairs above, which are at
  // least 400 ms apart and cancel out.
  await rule.dblclick()
  await allStored()
  await page.reload()
  await expect(rule).toBeChecked({ checked: !wasOn })
})
