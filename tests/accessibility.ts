import { createRequire } from 'node:module'
import type { Page } from '@playwright/test'
import type { AxeResults } from 'axe-core'

declare global {
  interface Window {
    axe: { run(context: unknown, options?: object): Promise<AxeResults> }
  }
}

export async function loadAxe(page: Page) {
  if (!(await page.evaluate(() => 'axe' in window)))
    await page.addScriptTag({ path: createRequire(import.meta.url).resolve('axe-core/axe.min.js') })
}

/** Authors choose the colours of stored texts. */
const withoutStoredTexts = { exclude: ['.stored-html'] }

/** What hinders people who hear the page, or move by keyboard; `context` says in which parts of it. */
export async function findSeriousFaults(page: Page, context: object | string = withoutStoredTexts) {
  await loadAxe(page)
  return page.evaluate(async (context) => {
    const { violations } = await window.axe.run(context, { resultTypes: ['violations'] })
    const serious = violations.filter(({ impact }) => impact === 'serious' || impact === 'critical')
    return serious.map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html.slice(0, 160)).join('\n')}`)
  }, context)
}
