import type { Browser } from '@playwright/test'
import type { RunningServer } from '../../server/app'
import { desktop, signIn } from '../../tests/fixtures'
import { measureKeys } from './measures'
import { compareOpenings } from './openings'

type Tell = (label: string, client: number, bare?: number, unit?: string) => void

/** A press in the menu draws the whole page anew. */
const settings = {
  button: 'nav a',
  label: "Réglages de l'application",
  panel: '.shell',
  entry: '.setting',
  waiting: '.placeholder',
}

/** The settings of the platform, and the texts that it words for itself. */
export async function benchSettings(
  browser: Browser,
  server: RunningServer,
  setBarePage: (html: string) => void,
  tell: Tell,
) {
  const context = await browser.newContext({ viewport: desktop, locale: 'fr-FR', timezoneId: 'Europe/Paris' })
  await signIn(context, server, 'admin')
  const page = await context.newPage()
  const { client, bare, entries } = await compareOpenings(page, `${server.url}/admin/profile`, settings, setBarePage)
  tell(`The page of ${entries} settings opens`, client, bare, ' ms')

  const protocol = await context.newCDPSession(page)
  await protocol.send('Performance.enable', { timeDomain: 'threadTicks' }) // counts the page's own computing time
  const search = page.locator('main').getByRole('searchbox')
  for (const [path, label] of [
    ['settings', '  a key in their search'],
    ['translations', 'A key in the search of all translations'],
  ]) {
    await page.goto(`${server.url}/admin/${path}`)
    await page.waitForLoadState('networkidle')
    await search.focus()
    tell(label, await measureKeys({ page, protocol }, 'activer les campagnes'), undefined, ' ms')
  }
  await context.close()
}
