/** What comes by itself moves nothing under a finger. */
import { setTimeout as wait } from 'node:timers/promises'
import type { Page } from '@playwright/test'
import { desktop, emailOf, expect, goWithin, holdBack, phone, settle } from './fixtures'
import { test } from './fingers'

test('neither a new release nor a message moves the conversations under a finger', async ({
  openByTouch,
  server,
  clock,
}) => {
  const { page, finger } = await openByTouch('employee', '/channels')
  const rows = page.locator('.channel-list [data-record]')
  const names = rows.locator('.name')
  await rows.first().waitFor()
  await settle(page)
  // The order at rest, read before anything arrives; it is compared while the finger is down and
  // again after coming back.
  const before = await names.allTextContents()
  const aim = rows.nth(2)
  const place = await aim.boundingBox()
  // The finger stays down until the returned function is called, so all that follows up to there
  // happens during the press.
  const lift = await finger.hold(aim, 0)

  await page.route('**/version.json*', (route) => route.fulfill({ json: { build_id: 'next' } }))
  // Eleven minutes on the test's clock and the focus event below give the client occasion to look
  // for a release, without real waiting.
  await clock.forward(11 * 60_000)
  await page.evaluate(() => void dispatchEvent(new Event('focus')))
  const last = server.chat.channels.get(Number(await rows.last().getAttribute('data-record')))!
  // The writer must be another member, since the message is meant to come from outside. The last
  // row is used because a new message there would move it and shift the others.
  const { id } = last.members.find(({ id }) => id !== server.people.byName(emailOf('employee'))!.id)!
  server.chat.write(last, server.people.all.get(id)!, { content: 'Qui a vu mes gants ?' })
  const notice = page.getByText('Une nouvelle version de Quorvel est disponible')
  await expect(notice).toBeVisible()
  await expect(rows.last()).toContainText('Qui a vu mes gants ?')
  // Compared once, after both the notice and the message have shown, so that neither can still be
  // on its way.
  expect(await aim.boundingBox()).toEqual(place)
  expect(await names.allTextContents()).toEqual(before)

  await lift()
  // Row number two, counted from 0, is the one that was held, so lifting the finger opens that
  // conversation and no other.
  await expect(page.getByRole('heading', { level: 1 })).toHaveText(before[2])
  // It hides neither the latest message nor what somebody writes.
  expect((await notice.boundingBox())!.y).toBeLessThan(100)
  await page.goBack()
  // The order was merely put off: once the reader returns, another conversation stands last.
  await expect(names.last()).not.toHaveText(before.at(-1)!)
})

test('a press right after the conversations have moved opens the one that lay under a resting mouse', async ({
  open,
  server,
}) => {
  const page = await open('employee', '/channels')
  const rows = page.locator('.channel-list [data-record]')
  await rows.first().waitFor()
  await settle(page)
  await rows.nth(2).hover()
  // From here on, nothing moves for two seconds.
  const aim = await rows.nth(2).locator('.name').innerText()
  const last = Number(await rows.last().getAttribute('data-record'))
  // However slow this machine is, the press comes at once.
  await page.evaluate(() => {
    // Time read from performance.now stands still from here on, so a pause measured with it cannot
    // run out. Timers and Date go on as usual.
    const now = performance.now()
    performance.now = () => now
  })

  const channel = server.chat.channels.get(last)!
  const { id } = channel.members.find(({ id }) => id !== server.people.byName(emailOf('employee'))!.id)!
  server.chat.write(channel, server.people.all.get(id)!, { content: 'Qui a vu mes gants ?' })
  // Proves that the list has really changed before the press; otherwise the test would pass
  // without testing anything.
  await expect(rows.last()).not.toHaveAttribute('data-record', `${last}`)
  // The raw mouse presses where it already rests. A click on a locator would look up the row's new
  // place and move there first.
  await page.mouse.down()
  await page.waitForTimeout(80)
  await page.mouse.up()
  await expect(page.getByRole('heading', { level: 1 })).toHaveText(aim)
})

/**
 * From now on, each file and each answer comes alone, so that nothing hides behind the move of something else. The returned
 * function waits until all are there.
 */
async function sendOneByOne(page: Page) {
  let last: Promise<unknown> = Promise.resolve()
  await page.route(/\/(api|assets)\//, async (route) => {
    // Each request hangs itself onto the end of the chain before it waits, so three that come
    // together leave after about 60, 120 and 180 ms. It is the sending that is spaced; answers may
    // still overlap.
    last = last.then(() => wait(60))
    await last
    await route.continue()
  })
  return async () => {
    // Waits for the end of the chain, pauses half a second and looks whether a newer request has
    // taken its place. It stops when a pause has brought none; known starts undefined, so the loop
    // runs at least once.
    for (let known: unknown; known !== last; await wait(500)) await (known = last)
  }
}

/** Records which of the things to press have gone elsewhere from one frame to the next. */
const watchPlaces = (page: Page) =>
  page.evaluateHandle(() => {
    const moved: string[] = []
    // Places are kept per element, so a control that is drawn anew as another element starts
    // without a past and is not reported.
    const places = new WeakMap<Element, DOMRect>()
    const channel = new MessageChannel()
    // A frame callback runs before drawing; the message it posts is handled afterwards, when the
    // layout of that frame is settled.
    const next = () => requestAnimationFrame(() => channel.port2.postMessage(null))
    // What has just been drawn: before that, some heights are only guessed.
    channel.port1.onmessage = () => {
      for (const control of document.querySelectorAll(
        ':is(main, [role=dialog]) :is(a, button, input), header.top button',
      )) {
        const now = control.getBoundingClientRect()
        // Controls without width, below the window or invisible are passed over. Their last place
        // is kept, so one that shows again is compared with where it was last seen.
        const isSeen = now.width && now.top < innerHeight && control.checkVisibility({ visibilityProperty: true })
        const before = isSeen && places.get(control)
        if (isSeen) places.set(control, now)
        if (!before) continue
        // Takes the smaller shift of the two sides, so growing is not moving: from 100–200 to
        // 100–260 gives 0, from 100–200 to 130–230 gives 30.
        const across = Math.min(Math.abs(now.left - before.left), Math.abs(now.right - before.right))
        const by = Math.round(Math.max(across, Math.abs(now.top - before.top)))
        // Shifts are rounded first: 5.4 px becomes 5 and is let through, 5.5 px becomes 6 and is
        // reported.
        if (by > 5) moved.push(`${control.ariaLabel ?? control.textContent!.trim()}: ${by} px`)
      }
      next()
    }
    next()
    return moved
  })

for (const [who, address, viewport] of [
  ['employee', '/tables/category/2/workspace/7', desktop],
  ['employee', '/meili/search?query=serre', desktop],
  ['manager', '/slots?track=2&week=2&year=2028', phone],
] as const)
  test(`what loads late moves nothing that one can press: ${address}`, async ({ open }) => {
    // Starts on another page and changes within the client, because a full load would throw away
    // the watching script along with its list.
    const page = await open(who, '/notifications', viewport)
    await settle(page)
    const comesToRest = await sendOneByOne(page)
    const moved = await watchPlaces(page)
    await goWithin(page, address)
    await comesToRest()
    // Shows that the new page did come. Without it, an empty list could simply mean that nothing
    // happened.
    await expect(page.locator('h1')).not.toHaveText('Notifications')
    expect(await moved.jsonValue()).toEqual([])
  })

for (const viewport of [phone, desktop])
  test(`the place of a comment is as high as its field will be at ${viewport.width} px`, async ({ open }) => {
    const page = await open('employee', '/favicon.svg', viewport)
    // With the file held back, the click can only bring the placeholder, whose height is then
    // taken.
    const release = await holdBack(page, /posts-comments/)
    await page.goto('/posts/category/2/workspace/6')
    await page.getByRole('button', { name: 'Écrire un commentaire' }).first().click()
    const place = page.locator('.comment-editor').first()
    const getHeight = async () => (await place.boundingBox())!.height
    await expect.poll(getHeight).toBeGreaterThan(100)
    const height = await getHeight()
    release()
    await expect(place.getByRole('textbox')).toBeVisible()
    // An exact comparison: even one pixel of difference would push what lies below.
    expect(await getHeight()).toBe(height)
  })

test('what stands beside a logo has its place before one knows how wide that is', async ({ open }) => {
  const page = await open('employee', '/favicon.svg')
  for (const address of ['/posts', '/blog']) {
    const places = []
    for (const width of [36, 360]) {
      const body = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="36" />`
      // Playwright asks the route added last first, so in the second round the wide logo replaces
      // the narrow one without the old route being removed.
      await page.route(/\/images\/logo/, (route) => route.fulfill({ body, contentType: 'image/svg+xml' }))
      await page.goto(address)
      await settle(page)
      const controls = page.locator(':is(nav.bar, .blog-bar) :is(a, button)')
      places.push(await controls.evaluateAll((all) => all.map((each) => each.getBoundingClientRect().x)))
    }
    // Place for place in document order, the controls must start at the same x with a logo of 36
    // px and one of 360 px.
    expect(places[1], address).toEqual(places[0])
  }
})

test('the search in the shared documents stays where it is, however deep somebody goes', async ({ open }) => {
  const page = await open('manager', '/posts/category/4/workspace/14', phone)
  await page.locator('button', { has: page.locator('.invitation') }).click()
  const press = (name: string | RegExp) => page.getByRole('dialog').getByRole('button', { name }).first().click()
  await press('Choisir dans la collection de visuels')
  const folder = page.getByRole('button', { name: /^Jardin et extérieur/ })
  // A trial click waits until the button stands still but does not press it. Watching earlier
  // would record the sliding dialog as movement.
  await folder.click({ trial: true }) // the dialog has slid in
  const moved = await watchPlaces(page)
  for (const name of [/^Jardin et extérieur/, /^Fleurs et plantes/]) await press(name)
  await expect(page.getByRole('button', { name: 'Massif de printemps', exact: true }).last()).toBeVisible()
  expect(await moved.jsonValue()).toEqual([])
})

for (const [who, address, area, name] of [
  ['manager', '/slots', '.filters', 'Écrans des magasins'],
  ['manager', '/missions/dashboard/photo-library', '.filters', 'Orival Marseille'],
  ['employee', '/phonebook/v2', 'main ul:has([aria-pressed])', 'Jardin'],
] as const)
  test(`a filter that is chosen moves no other: ${address}`, async ({ open }) => {
    const page = await open(who, address)
    const chosen = page.locator(area).getByRole('button', { name, pressed: true })
    // Reads text and rounded position together, so that a control can be recognised among others
    // and fractions of a pixel do not matter.
    const readPlaces = () =>
      page.locator(area).evaluate((element) =>
        [...element.querySelectorAll('button, input, select')].map((control) => {
          const { x, y } = control.getBoundingClientRect()
          return [control.textContent, Math.round(x), Math.round(y)]
        }),
      )
    await page.locator(area).getByRole('button', { name }).waitFor()
    await settle(page)
    const before = await readPlaces()
    await page.locator(area).getByRole('button', { name }).click()
    await expect(chosen).toBeVisible()
    await settle(page)
    // Each control from before must still be there with the same text and place. Additional ones
    // may appear, which a plain comparison would forbid.
    expect(await readPlaces()).toEqual(expect.arrayContaining(before))
  })
