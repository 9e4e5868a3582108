/*
 * Checks that one journey leaves nothing to the next, although windows are used again. The tests
 * work in pairs: the first changes a window and remembers its page in `kept`, and the second opens
 * one and compares. Their order therefore matters, and a single one of a pair can't run alone.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './fixtures'

// One after the other in one worker, whose windows stay.
test.describe.configure({ mode: 'serial' })

let kept: Page
const names = ['localStorage', 'sessionStorage'] as const

test('a journey leaves traces wherever it can', async ({ open, server }) => {
  const page = await open('employee', '/posts')
  const context = page.context()
  kept = page
  await page.evaluate(async (names) => {
    for (const name of names) window[name].setItem('left', 'behind')
    await new Promise((done) => (indexedDB.open('left').onsuccess = done))
    await (await caches.open('left')).put('/left', new Response('behind'))
  }, names)
  await context.grantPermissions(['notifications'])
  await context.route('**/favicon.svg', (route) => route.fulfill({ body: 'behind' }))
  await page.reload()
  await context.setOffline(true)
  // Empties the posts of this test's server. The next one has to start with fresh data.
  server.posts.all.removeWhere(() => true)
})

test('the next one finds none of them', async ({ open, server }) => {
  expect(server.posts.all.size).toBeGreaterThan(0)
  const page = await open(null, '/favicon.svg')
  // It must be the same page as before. In a new window, finding no traces would prove nothing.
  expect(page).toBe(kept)
  expect(await page.context().cookies()).toEqual([])
  const found = await page.evaluate(async (names) => {
    const { state } = await navigator.permissions.query({ name: 'notifications' })
    return {
      stored: names.flatMap((name) => Object.keys(window[name])),
      databases: await indexedDB.databases(),
      caches: await caches.keys(),
      permission: state,
      history: history.length,
      answer: await (await fetch('/favicon.svg')).text(),
    }
  }, names)
  expect(found).toEqual({
    stored: [],
    databases: [],
    caches: [],
    permission: expect.not.stringMatching('granted'),
    history: 2,
    answer: expect.stringContaining('<svg'),
  })
})

for (const [name, change] of Object.entries({
  clock: (page: Page) => page.clock.install(),
  script: (page: Page) => page.addInitScript(() => Object.assign(window, { left: 'behind' })),
})) {
  test(`a journey brings a ${name} of its own`, async ({ open }) => {
    kept = await open(null, '/favicon.svg')
    await change(kept)
  })
  // A window with its own clock or start script isn't handed on: here the page must differ from
  // `kept`.
  test(`the next one has another window than that with the ${name}`, async ({ open }) => {
    expect(await open(null, '/favicon.svg')).not.toBe(kept)
  })
}

const tellDays = (page: Page) =>
  page.evaluate(() => {
    // A frame has a `Date` of its own, apart from the page's, so the set time has to reach it as
    // well.
    const frame = document.body.appendChild(document.createElement('iframe')).contentWindow as Window &
      typeof globalThis
    return [new Date(), new Date(Date.now()), new Date(Date()), new frame.Date()].map((date) => date.toDateString())
  })

test.describe('at a moment of its own', () => {
  test.use({ moment: '2028-02-29T12:00' })
  test('a journey has one time in its server and its windows, and moves it on', async ({ open, server, clock }) => {
    kept = await open(null, '/login')
    expect(await tellDays(kept)).toEqual(Array(4).fill('Tue Feb 29 2028'))
    await clock.forward(24 * 60 * 60 * 1000)
    // 2028 is a leap year: 24 hours after noon on 29 February it is 1 March.
    expect(await tellDays(kept)).toEqual(Array(4).fill('Wed Mar 01 2028'))
    await kept.reload()
    expect(await tellDays(kept)).toEqual(Array(4).fill('Wed Mar 01 2028'))
    // The text stops after "12:0", which allows for the minutes from 12:00 to 12:09 while the test
    // runs.
    expect(server.now()).toMatch('2028-03-01 12:0')
  })
})

test('the next one has the time of all others in the same window', async ({ open, server }) => {
  const page = await open(null, '/login')
  expect(page).toBe(kept)
  expect(await tellDays(page)).toEqual(Array(4).fill(new Date(server.clock()).toDateString()))
})

test('an address that no state has is noticed', async ({ open, unknownAddresses }) => {
  await open('employee', '/post/1')
  // `splice(0)` takes the address out of the list as it reads it. Left there, it would fail this
  // test in the fixture's own check at the end.
  await expect.poll(() => unknownAddresses.splice(0)).toEqual(['/post/1'])
})
