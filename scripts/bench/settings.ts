/*
 * Times the opening of the settings page beside a bare one, then the keys typed in two searches.
 * One window serves for all of it: the openings are compared first, then it is followed once and
 * the same measured page is used for both searches.
 */
import { measureKeys, type Tell } from './measures'
import { compareOpenings } from './openings'
import { follow, openWindow } from './pages'
import type { Bench } from './server'

/** A press in the menu draws the whole page anew. */
const settings = {
  button: 'nav a',
  label: "Réglages de l'application",
  panel: '.shell',
  entry: '.setting',
  waiting: '.placeholder',
}

/** The settings of the platform, and the texts that it words for itself. */
export async function benchSettings({ browser, server, setBarePage }: Bench, tell: Tell) {
  const page = await openWindow(browser, server, 'admin')
  const { client, bare, entries } = await compareOpenings(page, `${server.url}/admin/profile`, settings, setBarePage)
  tell(`The page of ${entries} settings opens`, client, bare, ' ms')

  const measured = await follow(page, 'threadTicks')
  const search = page.locator('main').getByRole('searchbox')
  for (const [path, label] of [
    ['settings', '  a key in their search'],
    ['translations', 'A key in the search of all translations'],
  ]) {
    await page.goto(`${server.url}/admin/${path}`)
    await page.waitForLoadState('networkidle')
    // measureKeys is given no field, so the right one needs the focus before it starts.
    await search.focus()
    tell(label, await measureKeys(measured, 'activer les campagnes'), undefined, ' ms')
  }
  await page.context().close()
}
