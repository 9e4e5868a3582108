/*
 * Visits the application's screens in several roles, window sizes and languages, and reports
 * layout shifts, text that doesn't fit, covered controls, unnamed dialogs and accessibility
 * findings. `plan` turns the list of screens into walks, `walk` shares one out between two
 * windows, and `walkThrough` opens each screen, waits for its requests to end and hands it to the
 * given check. Recorders added before the client loads collect their findings on `window`, where
 * the checks pick them up. A last set of tests fills in forms and expects the server to accept
 * them; it changes data, so it runs with servers of its own.
 */
import type { Page, Request } from '@playwright/test'
import type { RunningServer } from '../server/app'
import { waits } from '../scripts/waits.mjs'
import {
  desktop,
  emailOf,
  expect,
  goWithin,
  phone,
  test as testWithOwnServer,
  testWithSharedServer as test,
  type Who,
} from './fixtures'
import { findSeriousFaults } from './accessibility'
import { fillIn } from './fillIn'
import { findBrokenWords, findCoveredControls, findLooseDialogs, findWideAreas, screens, type Screen } from './screens'

declare global {
  interface Window {
    /** Elements that have moved without any input, and how far. */
    shifts: { value: number; moved: string[] }[]
    /** Dialogs that had no name yet when they took the focus: a screen reader tells it then, or never. */
    unnamed: string[]
  }
}

/**
 * The observer's list is typed with the plain entry, so its entries are cast to this to reach
 * these fields.
 */
interface LayoutShift extends PerformanceEntry {
  value: number
  hadRecentInput: boolean
  sources: { node: Node | null }[]
}

function recordShifts() {
  window.shifts = []
  const name = (node: Node | null) =>
    node instanceof Element ? node.outerHTML.slice(0, 80) : String(node?.textContent)
  // Dialogs are ignored: they grow from the middle while they load.
  const isDialog = ({ node }: { node: Node | null }) => node instanceof Element && node.matches('[role=dialog]')
  new PerformanceObserver((list) => {
    // A shift counts as soon as one source isn't a dialog. One without sources is ignored, because
    // `every` is true for an empty list.
    for (const { value, hadRecentInput, sources } of list.getEntries() as LayoutShift[])
      if (!hadRecentInput && !sources.every(isDialog))
        window.shifts.push({ value, moved: sources.map(({ node }) => name(node)) })
  }).observe({ type: 'layout-shift', buffered: true })
}

function recordUnnamed() {
  window.unnamed = []
  // `focusin` bubbles, unlike `focus`, so one listener hears about the whole page.
  addEventListener('focusin', ({ target }) => {
    const dialog = (target as Element).closest('[role=dialog]')
    const title = document.getElementById(dialog?.getAttribute('aria-labelledby') ?? '')
    if (dialog && !dialog.ariaLabel && !title?.textContent) window.unnamed.push(dialog.outerHTML.slice(0, 80))
  })
}

/** Buttons and tabs whose text doesn't fit. */
const findFullButtons = (page: Page) =>
  page.evaluate(() => {
    const areOutside = (words: Node, button: Element) => {
      // A range measures the words themselves, which can reach beyond the element that holds them.
      // One pixel is allowed for rounding: in a button that ends at 200, words up to 201 pass and
      // 201.5 is reported.
      const range = document.createRange()
      range.selectNodeContents(words)
      const { width, right } = range.getBoundingClientRect()
      return width > 0 && right > button.getBoundingClientRect().right + 1
    }
    return [...document.querySelectorAll('button, [role=tab]')]
      .filter((button) => {
        const texts = document.createTreeWalker(button, NodeFilter.SHOW_TEXT)
        while (texts.nextNode()) {
          const { currentNode: words } = texts
          const { textOverflow } = getComputedStyle(words.parentElement!)
          // Text for screen readers and text that is cut with an ellipsis on purpose aren't
          // faults.
          if (
            !words.parentElement!.closest('.visually-hidden') &&
            textOverflow !== 'ellipsis' &&
            areOutside(words, button)
          )
            return true
        }
        return false
      })
      .map(({ className, textContent }) => `${className}: ${textContent?.slice(0, 80)}`)
  })

/** Keys that stand where their text should. */
const findKeys = (page: Page) => page.evaluate(() => document.body.innerText.match(/\bUI_[A-Z\d_]+/g) ?? [])

/** Waits until a screen has nothing more to ask for. */
function watchRequests(page: Page) {
  const underWay = new Set<unknown>()
  // Videos and the live channel are never finished.
  const isWaitedFor = (request: Request) => request.resourceType() !== 'media' && !request.url().includes('/socket.io/')
  let changedAt = performance.now()
  const change = () => (changedAt = performance.now())
  page.on('request', (request) => isWaitedFor(request) && underWay.add(request) && change())
  // `delete` is false for a request that was never added, so the end of a video doesn't restart
  // the quiet time.
  const end = (request: Request) => underWay.delete(request) && change()
  page.on('requestfinished', end)
  page.on('requestfailed', end)
  return async () => {
    const limit = performance.now() + waits.one
    // Starts the quiet time anew, so a request that the last click is only about to cause is still
    // noticed.
    change()
    // Ends after 250 ms with nothing under way and no change, or at the limit without an error:
    // the check then runs on the screen as it is.
    while ((underWay.size || performance.now() - changedAt < 250) && performance.now() < limit)
      await page.waitForTimeout(50)
  }
}

/** Closes what the last screen has opened; false when something stays open. */
async function closeDialogs(page: Page) {
  const dialogs = page.getByRole('dialog').filter({ visible: true })
  // One Escape may close only the topmost dialog, hence up to four.
  for (let presses = 0; presses < 4 && (await dialogs.count()); presses++) {
    await page.keyboard.press('Escape')
    await page.waitForTimeout(250)
  }
  return (await dialogs.count()) === 0
}

/** Opens another screen without reloading the page, as a link does. */
async function goOn(page: Page, address: string) {
  await page.evaluate(() => {
    window.shifts = []
    // Marks the titles of the old screen. Once none with the mark is left, the new screen has
    // taken over; the address alone could change earlier.
    for (const title of document.querySelectorAll('h1')) title.dataset.left = ''
  })
  await goWithin(page, address)
  await expect(page.locator('h1[data-left]')).toHaveCount(0)
}

type Check = (page: Page, screen: Screen, settle: () => Promise<void>) => Promise<void>

/** In two windows: while one of them waits until its screen has settled, the other one goes on. */
async function walk(openWindow: () => Promise<Page>, screens: Screen[], server: RunningServer, check: Check) {
  // With 15 screens, the first window takes 8 and the second 7.
  const middle = Math.ceil(screens.length / 2)
  const windows = [await openWindow(), await openWindow()]
  const parts = [screens.slice(0, middle), screens.slice(middle)]
  await Promise.all(windows.map((page, index) => walkThrough(page, parts[index], server, check)))
}

/** Opens the screens one after the other as one person, loading the client only once. */
async function walkThrough(page: Page, screens: Screen[], server: RunningServer, check: Check) {
  const settle = watchRequests(page)
  let isLoaded = false
  // Both run again on each full load, which also empties their lists.
  const recordings = [await page.addInitScript(recordShifts), await page.addInitScript(recordUnnamed)]
  for (const screen of screens)
    await test.step(screen.name, async () => {
      const address = typeof screen.path === 'string' ? screen.path : screen.path(server)
      try {
        // Goes on within the page only when the last screen worked, somebody is signed in, the
        // screen isn't a start and no dialog is left open. Otherwise the address is loaded afresh.
        if (isLoaded && screen.who && !screen.isStart && (await closeDialogs(page))) await goOn(page, address)
        else await page.goto(address)
        isLoaded = true
        await expect(page.locator('h1')).not.toHaveCount(0)
        await settle()
        if (screen.open) {
          await screen.open(page)
          await settle()
          await page.waitForTimeout(300) // until the dialog has finished opening
        }
        await check(page, screen, settle)
      } catch (failure) {
        // A failure is noted softly, so the remaining screens are still visited, and the next one
        // gets a full load instead of a page in an unknown state.
        expect.soft(failure, screen.name).toBeNull()
        isLoaded = false
      }
    })
  for (const recording of recordings) await recording.dispose() // or no other journey could use this window
}

interface Walk {
  who?: Who
  screens: Screen[]
}

/** Divides the screens into groups of similar length, which are tested in parallel. */
const plan = (screens: Screen[]) =>
  [undefined, 'employee', 'manager', 'admin', 'external'].flatMap((who) => {
    const own = screens.filter((screen) => screen.who === who)
    // 40 screens of one person give 3 walks of 14, 13 and 13, dealt out in turn. Somebody without
    // screens gets 0 walks.
    const count = Math.ceil(own.length / 16)
    return Array.from({ length: count }, (_, part): Walk => ({
      who: who as Who | undefined,
      screens: own.filter((_, index) => index % count === part),
    }))
  })

/**
 * Does nothing for a visitor who isn't signed in, as there is no account to hold the language.
 */
const speak = (language: string, { people }: RunningServer, who: Who | null) =>
  who && people.all.update(people.byName(emailOf(who))!.id, { lang: language })

for (const viewport of [phone, desktop]) {
  for (const [index, { who = null, screens: own }] of plan(screens).entries())
    test(`walk ${index + 1} at ${viewport.width} px: each screen stands still, fits, has one title, no covered control and no serious accessibility finding`, async ({
      open,
      server,
    }) => {
      test.setTimeout(own.length * waits.one)
      // The walks share a server, and those further down give the same accounts another language.
      speak('fr', server, who)
      // Opens an image rather than a screen, so that the recorders are in place before the client
      // loads for the first time.
      const openWindow = () => open(who, '/favicon.svg', viewport)
      await walk(openWindow, own, server, async (page, { name }) => {
        const shifts = await page.evaluate(() => window.shifts)
        const total = shifts.reduce((sum, { value }) => sum + value, 0)
        expect.soft(total, `${name}: ${JSON.stringify(shifts, null, 1)}`).toBeLessThan(0.05)
        expect.soft([...(await findWideAreas(page)), ...(await findKeys(page))], name).toEqual([])
        expect.soft(await findLooseDialogs(page), name).toEqual([])
        // `splice(0)` empties the list while reading it. `goOn` resets only the shifts, so names
        // left here would be blamed on the next screen.
        expect.soft(await page.evaluate(() => window.unnamed.splice(0)), `${name}: dialogs without a name`).toEqual([])
        await expect.soft(page.locator('h1:not(.stored-html h1)'), name).toHaveCount(1)
        // A toast that fades, or a column that still loads, is no fault: check again.
        await expect
          .configure({ soft: true })
          .poll(() => findSeriousFaults(page), name)
          .toEqual([])
        expect.soft(await findCoveredControls(page), name).toEqual([])
      })
    })
}

// Dialogs are left out: they are opened by the French names of buttons.
const plain = screens.filter((screen) => screen.who && !screen.open)
for (const [index, { who = null, screens: own }] of plan(plain).entries())
  test(`walk ${index + 1}: the longest words fit, also when the window gets wider or narrower`, async ({
    open,
    server,
  }) => {
    test.setTimeout(own.length * waits.one)
    speak('dech', server, who)
    const openWindow = () => open(who, '/favicon.svg', phone)
    await walk(openWindow, own, server, async (page, { name }, settle) => {
      async function checkWords() {
        const faults = [
          ...(await findWideAreas(page)),
          ...(await findFullButtons(page)),
          ...(await findBrokenWords(page)),
        ]
        expect.soft(faults, `${name} at ${page.viewportSize()!.width} px`).toEqual([])
      }
      await checkWords()
      // Switches to the other size and stays there. The next screen thus starts at the width where
      // this one ended, and widening and narrowing take turns.
      await page.setViewportSize(page.viewportSize()!.width === phone.width ? desktop : phone)
      await settle()
      await checkWords()
    })
  })

/** The forms among the screens, by who fills them in. */
const forms: Partial<Record<Who, string[][]>> = {
  employee: [['own profile in a form']],
  manager: [['settings of a workspace']],
  admin: [
    ['article in its editor', 'category in its form', 'help page in its form', 'home screen in its form'],
    ['category of the content tree', 'settings of a data feed', 'track in its form'],
    ['folder editor', 'binder editor', 'shared tag in its form', 'badge in its form', 'profile field'],
    ['data feed: Gérer les statuts', 'widget in its form', 'data protection'],
    ['account in its form', 'rule for levels', 'staff list', 'user group', 'directory', 'event of the home page'],
  ],
}
// Each inner list becomes one test; its names must equal those in `screens`, which is how the
// forms are found.
for (const [who, groups] of Object.entries(forms) as [Who, string[][]][])
  for (const names of groups)
    testWithOwnServer(`the server takes all that these forms offer: ${names.join(', ')}`, async ({ open, server }) => {
      testWithOwnServer.setTimeout(names.length * 2 * waits.one)
      const page = await open(who, '/favicon.svg')
      const settle = watchRequests(page)
      // Changes are recognised by their method; requests for a history or a count are left out, or
      // their answer could be taken for that of the form.
      const isSave = (request: Request) => request.method() !== 'GET' && !/history|\/count/.test(request.url())
      for (const { name, path, open: show } of screens.filter((screen) => names.includes(screen.name)))
        await test.step(name, async () => {
          await page.goto(typeof path === 'string' ? path : path(server))
          await settle()
          await show?.(page)
          await settle()
          // The last form with a primary button is meant, which is the one in a dialog when the
          // screen has opened one.
          const form = page.locator('form', { has: page.locator('.is-primary') }).last()
          await fillIn(form)
          const answer = page.waitForResponse((response) => isSave(response.request()))
          await form.locator('.is-primary').last().click()
          // What opens older things to others is asked first.
          const question = page.getByRole('dialog', { name: /Ouvrir à d.autres/ })
          // Goes on with whichever comes first, the answer or the confirmed question. After a
          // confirmation the save is still to come, so the answer is awaited again below.
          await Promise.race([answer, question.getByRole('button', { name: 'Confirmer' }).click()])
          const response = await answer
          expect(response.ok(), `${name}: ${await response.text()}`).toBe(true)
        })
    })
