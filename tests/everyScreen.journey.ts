import { createRequire } from 'node:module'
import { resolve } from 'node:path'
import type { Page } from '@playwright/test'
import type { AxeResults } from 'axe-core'
import type { RunningServer } from '../server/app'
import { desktop, expect, phone, test as base } from './fixtures'
import { screens } from './screens'

// Nobody changes anything here, so that the screens share a server.
const test = base.extend<object, { shared: RunningServer }>({
  shared: [
    async ({}, use) => {
      const { createServer } = await import('../server/app')
      const server = await createServer({ distDir: resolve(process.env.QUORVEL_DIST ?? 'dist') })
      await use(server)
      await server.close()
    },
    { scope: 'worker' },
  ],
  server: ({ shared }, use) => use(shared),
})

declare global {
  interface Window {
    /** How far things have moved by themselves, and which. */
    shifts: { value: number; moved: string[] }[]
    axe: { run(context: object): Promise<AxeResults> }
  }
}

interface LayoutShift extends PerformanceEntry {
  value: number
  hadRecentInput: boolean
  sources: { node: Node | null }[]
}

function recordShifts() {
  window.shifts = []
  const name = (node: Node | null) =>
    node instanceof Element ? node.outerHTML.slice(0, 80) : String(node?.textContent)
  new PerformanceObserver((list) => {
    for (const { value, hadRecentInput, sources } of list.getEntries() as LayoutShift[])
      if (!hadRecentInput) window.shifts.push({ value, moved: sources.map(({ node }) => name(node)) })
  }).observe({ type: 'layout-shift', buffered: true })
}

async function findSeriousFaults(page: Page) {
  await page.addScriptTag({ path: createRequire(import.meta.url).resolve('axe-core/axe.min.js') })
  return page.evaluate(async () => {
    // The colours of stored texts are their authors' own.
    const { violations } = await window.axe.run({ exclude: ['.stored-html'] })
    const serious = violations.filter(({ impact }) => impact === 'serious' || impact === 'critical')
    return serious.map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html.slice(0, 160)).join('\n')}`)
  })
}

/** What can be pushed sideways although it shouldn't: the page, and whatever scrolls downwards. */
const findWideAreas = (page: Page) =>
  page.evaluate(() =>
    [document.documentElement, ...document.querySelectorAll('.scrollable')]
      .filter(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth)
      .map(({ className, scrollWidth, clientWidth }) => `${className || 'page'}: ${scrollWidth} > ${clientWidth}`),
  )

for (const { name, who, path, open: openDialog } of screens)
  test(`${name}: stands still, fits, has one title and no serious accessibility finding`, async ({ open, server }) => {
    for (const viewport of [phone, desktop]) {
      const page = await open(who ?? null, '/favicon.svg', viewport)
      await page.addInitScript(recordShifts)
      await page.goto(typeof path === 'string' ? path : path(server))
      await expect(page.locator('h1')).not.toHaveCount(0)
      await page.waitForLoadState('networkidle')
      await openDialog?.(page)
      if (openDialog) await page.waitForLoadState('networkidle')
      await page.waitForTimeout(400) // until a dialog has come to rest

      const width = `at ${viewport.width} px`
      const shifts = await page.evaluate(() => window.shifts)
      const total = shifts.reduce((sum, { value }) => sum + value, 0)
      expect.soft(total, `${width}: ${JSON.stringify(shifts, null, 1)}`).toBeLessThan(0.05)
      expect.soft(await findWideAreas(page), width).toEqual([])
      await expect.soft(page.locator('h1:not(.stored-html h1)'), width).toHaveCount(1)
      expect.soft(await findSeriousFaults(page), width).toEqual([])
    }
  })
