/*
 * Times how the phone's springboard opens beside a bare page, then counts the widgets that one
 * chat message changes. The count needs the panel still open in the same page, as the observer is
 * attached to it. The message is written on the server itself, and the page has to hear of it
 * within the pause.
 */
import type { Page } from '@playwright/test'
import type { RunningServer } from '../../server/app'
import { phone } from '../../tests/fixtures'
import { pause, type Tell } from './measures'
import { compareOpenings } from './openings'
import { openWindow } from './pages'
import type { Bench } from './server'

const springboard = {
  button: 'nav button',
  label: 'Raccourcis',
  panel: '.springboard',
  entry: '.widget',
  waiting: '.widget:empty, .placeholder', // an empty widget still waits for its code
}

/** Counts which widgets of the open panel are redrawn when a colleague writes. */
async function countChanges({ chat, people }: RunningServer, page: Page) {
  await page.evaluate(() => {
    // A set, so a widget that changes several times counts once.
    const changed = new Set<Element>()
    new MutationObserver((changes) => {
      for (const { target } of changes) {
        // A changed text is no element and has no closest, so its parent is asked.
        const widget = (target instanceof Element ? target : target.parentElement)?.closest('.widget')
        if (widget) changed.add(widget)
      }
    }).observe(document.querySelector('.springboard')!, {
      subtree: true,
      childList: true,
      characterData: true,
      attributes: true,
    })
    // Kept on window, as the later evaluate is a separate call that sees no local variables of
    // this one.
    Object.assign(window, { changedWidgets: changed })
  })
  const employee = people.byName('employee@demo.test')!
  const channel = chat.channels.find(({ members }) => members.some(({ id }) => id === employee.id))!
  // Somebody else in the channel writes, as the open page belongs to the employee.
  const writer = people.all.get(channel.members.find(({ id }) => id !== employee.id)!.id)!
  chat.write(channel, writer, { content: 'La livraison est là.' })
  await pause(1500)
  return page.evaluate(() => (window as unknown as { changedWidgets: Set<Element> }).changedWidgets.size)
}

/** How the phone's home of widgets opens for the first time in a page. */
export async function benchSpringboard({ browser, server, setBarePage }: Bench, tell: Tell) {
  const page = await openWindow(browser, server, 'employee', phone)
  const { client, bare, entries } = await compareOpenings(page, `${server.url}/posts`, springboard, setBarePage)
  tell(`The springboard opens with ${entries} widgets`, client, bare, ' ms')
  tell('  widgets that a message changes', await countChanges(server, page), 1)
  await page.context().close()
}
