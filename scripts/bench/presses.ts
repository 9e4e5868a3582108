/*
 * Measures how long single presses take that redraw much of the screen, and how many elements the
 * browser styles for them. The server is filled once for all presses; then each press runs in
 * rounds, each in a new window, first in the client and then on a bare page. The first round reads
 * the body before and after the press and builds the bare page from the two. Numbers written on
 * the elements link both readings, so the first reading has to come before the press.
 */
import type { Browser, Page } from '@playwright/test'
import type { RunningServer } from '../../server/app'
import type { Who } from '../../tests/fixtures'
import { addConversation } from './chat'
import { addTree } from './dataFeeds'
import { amount, median, pause, turns, type Tell } from './measures'
import { openWindow } from './pages'
import type { Bench } from './server'
import { addMonth, monthPath } from './views'
import { addLongForm, writeButton, writingPath } from './writing'

interface Press {
  label: string
  who: Who
  path: string
  button: string
  /** Typed after the press: then the keys are measured. */
  text?: string
}

function addWaitingComments({ discussions: { comments } }: RunningServer) {
  // One ordinary comment on a post has to be there as the pattern; without it the destructuring
  // throws. The copies leave out its id.
  const { id: _id, ...comment } = comments.find(
    ({ kind, isReviewInstruction }) => kind === 'post' && !isReviewInstruction,
  )!
  for (let index = 0; index < amount(200); index++)
    comments.insert({ ...comment, waiting_for_review: true, content: `<p>Remarque ${index}</p>` })
}

function preparePresses(server: RunningServer): Press[] {
  addMonth(server, amount(300))
  addTree(server)
  addLongForm(server)
  addWaitingComments(server)
  const talk = `/channels/${addConversation(server, amount(500)).channel.id}`
  // A locator that waits accepts a single match only, so nth=0 picks the first of several buttons.
  const [publish, next] = ['Publier', 'Suivant'].map((name) => `role=button[name="${name}"] >> nth=0`)
  const comment = '.comment-editor .start >> nth=0'
  const category = '.category .name >> nth=0'
  return [
    { label: 'The next month of a full calendar', who: 'manager', path: monthPath, button: next },
    { label: 'A post’s editor', who: 'employee', path: '/posts', button: writeButton },
    { label: 'A form of 60 fields', who: 'employee', path: writingPath, button: writeButton },
    { label: 'A comment’s box', who: 'employee', path: '/posts', button: comment },
    { label: 'A moderator’s verdict', who: 'admin', path: '/admin/review?tab=comments', button: publish },
    { label: 'The tree of the back office unfolds', who: 'admin', path: '/admin/tree', button: category },
    {
      label: 'A letter in a conversation',
      who: 'employee',
      path: talk,
      button: 'textarea',
      text: 'La livraison de demain !',
    },
  ]
}

/** The styles and the body of the page. Each element that is there the first time gets a number. */
const readPage = (page: Page, isFirst: boolean) =>
  page.evaluate((isFirst) => {
    // Only the first reading numbers the elements, from 0 for the body. An element that the client
    // keeps carries its number into the second reading; one without a number there counts as new.
    const elements = isFirst ? document.querySelectorAll<HTMLElement>('body, body *') : []
    elements.forEach((element, index) => element.setAttribute('data-number', String(index)))
    const styles = [...document.querySelectorAll('link[rel=stylesheet]')].map((link) => link.outerHTML).join('')
    // Without its scripts in the markup, the client cannot start in the bare page and redraw it.
    return { styles, body: document.body.outerHTML.replace(/<script[^]*?<\/script>/g, '') }
  }, isFirst)

/** The least that a browser can do: on the page as it was, the press changes by hand what the client has changed. */
const toBarePage = (before: string, { styles, body }: { styles: string; body: string }) => `<!doctype html>
<html lang="fr" style="--accent: #2f5bd7"><head><meta charset="utf-8"><base href="/">${styles}</head>${before}
<script type="module">
const after = new DOMParser().parseFromString(${JSON.stringify(body).replaceAll('<', '\\u003c')}, 'text/html')
const find = ({ dataset }) => dataset?.number && document.querySelector('[data-number="' + dataset.number + '"]')
const changes = []
for (const then of after.querySelectorAll('[data-number]')) {
  const now = find(then)
  const wanted = [...then.childNodes].map((child) => find(child) || child)
  const isSame = (child, index) => child === now.childNodes[index] || child.data === (now.childNodes[index]?.data ?? '')
  if (wanted.length !== now.childNodes.length || !wanted.every(isSame)) changes.push([now, wanted])
}
addEventListener('click', () => {
  for (const [now, wanted] of changes.splice(0)) {
    for (const child of [...now.childNodes]) if (!wanted.includes(child)) child.remove()
    let next = now.firstChild
    for (const child of wanted)
      if (child === next) next = next.nextSibling
      else now.insertBefore(child, next)
  }
})
</script>`

interface Answer {
  /** Elements whose style the browser has worked out. */
  styled: number
  /** Until the next frame, as browsers measure it: the longest of all that belongs to the press. */
  time: number
}

/** On a processor at a quarter of its speed, as in an ordinary phone. */
async function measurePress(browser: Browser, page: Page, { button, text }: Press): Promise<Answer> {
  // Clicking into the field or hovering over the button comes before the tracing, so that the
  // styles for focus or hover are not counted with the press.
  if (text) await page.click(button)
  else await page.hover(button)
  await pause(1000)
  // The array stays in the page and goes on filling while the press runs; jsonValue reads it at
  // the end.
  const times = await page.evaluateHandle(() => {
    // The 0 stands for a press that no entry reports, as events under 16 ms are left out. Without
    // it Math.max would answer -Infinity.
    const times = [0]
    new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) times.push(duration)
    }).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit)
    return times
  })
  const protocol = await page.context().newCDPSession(page)
  await protocol.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await browser.startTracing(page, { categories: ['devtools.timeline'] })
  if (text) await page.keyboard.type(text, { delay: 100 })
  else await page.click(button)
  await pause(2000)
  const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as {
    traceEvents: { name: string; args: { elementCount?: number } }[]
  }
  const counts = traceEvents.map(({ name, args }) => (name === 'UpdateLayoutTree' && args.elementCount) || 0)
  // The count is shared among the keys: for a text of 24 characters, 4,800 styled elements make
  // 200 a key. A plain press divides by 1. The time is not shared, as it is already that of the
  // slowest single event.
  return {
    styled: counts.reduce((sum, count) => sum + count, 0) / (text?.length ?? 1),
    time: Math.max(...(await times.jsonValue())),
  }
}

async function comparePress({ browser, server, setBarePage }: Bench, press: Press) {
  const answers: Record<'client' | 'bare', Answer[]> = { client: [], bare: [] }
  for (let round = 0; round < turns(3); round++) {
    const page = await openWindow(browser, server, press.who)
    await page.goto(server.url + press.path)
    await page.locator(press.button).waitFor()
    await page.waitForLoadState('networkidle')
    await pause(1000)
    const before = round ? null : await readPage(page, true)
    answers.client.push(await measurePress(browser, page, press))
    // The script of the bare page finds kept elements by their numbers and lists the parents whose
    // children differ. With children 5 and 6 before, and 5, a new one and 6 after, its click
    // inserts the new one before 6 and moves nothing else. Later rounds use the page set here.
    if (before) setBarePage(toBarePage(before.body, await readPage(page, false)))
    await page.goto(`${server.url}/bare`)
    answers.bare.push(await measurePress(browser, page, press))
    await page.context().close()
  }
  return answers
}

/** How soon presses are answered that change a lot on the screen. */
export async function benchPresses(bench: Bench, tell: Tell) {
  for (const press of preparePresses(bench.server)) {
    const { client, bare } = await comparePress(bench, press)
    // Each figure has its own median, so the two may come from different rounds.
    const find = (answers: Answer[], name: keyof Answer) => median(answers.map((answer) => answer[name]))
    tell(press.label, find(client, 'time'), find(bare, 'time'), ' ms')
    tell('  elements styled', find(client, 'styled'), find(bare, 'styled'))
  }
}
