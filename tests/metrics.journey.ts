/*
 * Reads the metrics views and the points ranking as people with different rights, and compares
 * what the page shows with an exported file, with the address or with the answers of the API.
 * Names, languages and roles are changed on the `server` fixture before the page opens. Rows are
 * found by their accessible name through rowOf, and where a test takes row 1 it means the first
 * one below the header. Several checks repeat themselves after a reload or a step back, so that a
 * state held only by the open page would fail.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { expect, holdBack, test } from './fixtures'

const rowOf = (page: Page, name: string | RegExp) => page.getByRole('row', { name })
/**
 * The waiter and the click start together, since a download that begins before anybody waits for
 * it is missed. path() resolves once the file is complete, so the text is whole.
 */
async function download(page: Page, name: string) {
  const [file] = await Promise.all([page.waitForEvent('download'), page.getByRole('button', { name }).click()])
  return { name: file.suggestedFilename(), text: await readFile(await file.path(), 'utf8') }
}

test('the region that lags behind is found, taken along and looked at', async ({ open, server }) => {
  const south = server.organisation.levels.find(({ name }) => name === 'Sud')!
  // The new name holds what a CSV file must take care of: an equals sign at the start, quotes, and
  // the semicolon that parts the columns.
  server.organisation.levels.update(south.id, { name: '=Sud "chaud" ; Est' })
  const page = await open('admin', '/posts')
  await page.getByRole('button', { name: 'Plus...' }).click()
  await page.getByRole('link', { name: 'Metrics' }).click()
  await expect(page.getByRole('table', { name: 'Ouest' })).toBeAttached()
  await page.getByRole('link', { name: 'Statistiques par level' }).click()

  await page.getByRole('button', { name: 'Moyenne des tx connexion 7j' }).click()
  // After the press the lagging region has to stand first, and its new name still contains the
  // word.
  await expect(page.getByRole('row').nth(1)).toContainText('Sud')
  const { name, text } = await download(page, 'Exporter les stats des levels')
  expect(name).toBe('export-region.csv')
  const line = text.split('\n').find((each) => each.includes('Sud'))!
  // A text that looks like a formula isn't run, and numbers have a decimal comma.
  expect(line).toMatch(/^"'=Sud ""chaud"" ; Est ";"\d+(,\d+)?";/)

  await rowOf(page, /Sud/).getByRole('button').click()
  await expect(page.getByRole('heading', { name: /Graphs pour =Sud/ })).toBeVisible()
  await expect(page.getByText('STATS MOYENNES')).toBeVisible()

  // By keyboard, a day earlier than the last one. A line that is hidden stays so in another window.
  const chart = page.getByRole('slider', { name: /Sud/ })
  // The line has to be in the text first, or its absence after it is unticked would prove nothing.
  // \s also matches the no-break spaces that French puts before a colon or a percent sign.
  await expect(chart).toHaveAttribute('aria-valuetext', /Personnes connectées\s: \d+ sur \d.*BDR-7J\s: \d+,\d\d\s%/)
  await page.getByRole('checkbox', { name: /^BDR-7J Part/ }).uncheck()
  await chart.press('ArrowLeft')
  await expect(chart).not.toHaveAttribute('aria-valuetext', /BDR-7J\s:/)
  await page.getByRole('button', { name: 'Taux 30 jours' }).click()
  // The 7-day line was unticked and its 30-day counterpart has to follow, while the MS line stays
  // ticked, so the choice is carried over line by line.
  await expect(page.getByRole('checkbox', { name: /^BDR-30J Part/ })).not.toBeChecked()
  await expect(page.getByRole('checkbox', { name: /^BDR-30J-MS/ })).toBeChecked()

  await page.goBack()
  await expect(page.getByRole('row').nth(1)).toContainText('Sud')
  const other = page.getByRole('group', { name: 'Par level' }).getByRole('button').nth(1)
  await other.click()
  // The choice has to be in the address before the reload, since that is what can bring it back.
  await expect(page).toHaveURL(/dimension=/)
  await page.reload()
  await expect(other).toHaveAttribute('aria-pressed', 'true')
  // A period needs no first day.
  await page.goto('/metrics/levels?period=custom&endDate=2027-05-31')
  await expect(page.getByRole('combobox', { name: 'Date de fin' })).toHaveValue('31/05/2027')
})

test('charts stand where they are when their figures come', async ({ open }) => {
  // Starts at an icon, where no view asks for figures, so the hold is in place before the
  // dashboard sends its requests.
  const page = await open('admin', '/favicon.svg')
  const release = await holdBack(page, /\/level\/metrics\/deeply/)
  await page.goto('/metrics/dashboard')
  const charts = page.locator('figure')
  // All eight checkboxes are there while the figures are still held, so the place measured next is
  // that of the finished frame.
  await expect(charts.last().getByRole('checkbox')).toHaveCount(8)
  const place = await charts.last().boundingBox()
  release()
  // One canvas for each figure means that the charts are drawn. Measured earlier, the second box
  // could be equal just because nothing had happened yet.
  await expect(page.locator('canvas')).toHaveCount(await charts.count())
  expect(await charts.last().boundingBox()).toEqual(place)
})

test('the letters in the ranking are explained in a language that names campaigns otherwise', async ({
  open,
  server,
}) => {
  server.people.all.update(server.people.byName('admin@demo.test')!.id, { lang: 'en' })
  const page = await open('admin', '/stats')
  await expect(page.getByRole('button', { name: 'QM points earned' })).toBeVisible()
  await expect(
    page.getByText(/^QM: Product Opportunities, QS: Social Networks, QT: .+, QV: Internal Panel$/),
  ).toBeVisible()
})

test('adjusted points stay in the ranking, and a refusal changes nothing', async ({ open, request, server }) => {
  const page = await open('admin', '/stats')
  await page.getByRole('searchbox', { name: 'Filtrer par nom' }).fill('anaïs morv')
  const row = rowOf(page, /Anaïs Morvan/)
  // The header and one match. With more rows, the points below could belong to somebody else.
  await expect(page.getByRole('row')).toHaveCount(2)
  const points = row.getByRole('cell').nth(2)
  // parseInt stops at the first character that is no digit, so "120 point(s)" gives 120, and the
  // expected text after -10 is "110 point(s)".
  const before = parseInt(await points.innerText())
  // Sends the form without waiting for the outcome, because one caller expects a refusal by the
  // form and another one by the server.
  async function adjust(number: string) {
    await row.getByRole('button', { name: 'Ajuster les points' }).click()
    await page.getByRole('textbox', { name: 'Nombre de points' }).fill(number)
    await page.getByRole('button', { name: 'Modifier', exact: true }).click()
  }
  await adjust('12,5')
  await expect(page.getByRole('alert')).toHaveText(/nombre entier/)
  // The dialog is still open after the refused number, so the field is filled again directly.
  // adjust() would first press the button in the row behind it.
  await page.getByRole('textbox', { name: 'Nombre de points' }).fill('-10')
  await page.getByRole('button', { name: 'Modifier', exact: true }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(points).toHaveText(`${before - 10} point(s)`)

  const path = '/dashboard/users/rewards/adjust'
  // Arranged after the adjustment that succeeds, so that the 500 meets the second one.
  await request.post(`${server.url}/test/answer`, { data: { method: 'post', path, status: 500 } })
  await adjust('500')
  await expect(page.getByRole('alert')).toContainText("Une erreur s'est produite")
  await expect(page.getByRole('textbox', { name: 'Nombre de points' })).toHaveValue('500')
  await expect(points).toHaveText(`${before - 10} point(s)`)

  await page.reload()
  // After a reload the figure comes from the server, which shows that the -10 was saved and the
  // 500 was not.
  await expect(points).toHaveText(`${before - 10} point(s)`)
  await expect(page.getByRole('searchbox', { name: 'Filtrer par nom' })).toHaveValue('anaïs morv')
  await page.getByRole('button', { name: 'Points gagnés', exact: true }).click()
  await expect(page.getByRole('columnheader', { name: 'Points gagnés', exact: true })).toHaveAttribute(
    'aria-sort',
    'descending',
  )
})

test('a reader of the regions sees nothing else', async ({ open, server }) => {
  const manager = server.people.byName('manager@demo.test')!
  // The role is added to those the manager has, and the restriction leaves level index 1 while
  // index 2 is refused below.
  server.people.all.update(manager.id, { roles: [...manager.roles, 'ROLE_METRICS'], restrictedLevelConfigs: [1] })
  const page = await open('manager', '/posts')
  await page.getByRole('button', { name: 'Plus...' }).click()
  await page.getByRole('link', { name: 'Metrics' }).click()
  await expect(rowOf(page, /Ouest/)).toBeVisible()
  // The row above has to be visible first, since a count of 0 would also hold on a page that is
  // still empty.
  await expect(page.getByRole('button', { name: 'Magasin' })).toHaveCount(0)
  await expect(page.getByRole('navigation', { name: 'Metrics' }).getByRole('link')).toHaveText([
    /^Tableau de bord/,
    /^Statistiques par level\s+Région$/,
  ])
  // page.request shares the cookies of the page, so the API is asked as the manager. A 403 comes
  // back as a status and doesn't throw.
  const ask = async (path: string) => (await page.request.get(`${server.url}/api${path}`)).status()
  const shop = server.organisation.levels.find(({ index }) => index === 2)!.id
  const paths = ['/metrics', '/metrics/tags', '/level/metrics?levelIndex=2', `/level/metrics/deeply?levelId=${shop}`]
  expect(await Promise.all(paths.map(ask))).toEqual([403, 403, 403, 403])
  await page.goto('/metrics')
  await expect(page).toHaveURL(/\/posts/)
})

test('whoever turns pages by keyboard goes on at the last one', async ({ open }) => {
  const page = await open('admin', '/stats')
  const turn = (name: RegExp) => page.getByRole('navigation', { name: 'Pages' }).getByRole('button', { name })
  // Focus is set just this once. Each Enter in the loop depends on the focus having stayed on the
  // button after the page was turned.
  await turn(/suivant/i).focus()
  // count() answers at once without waiting, which is why the loop body ends only when a row is
  // visible.
  while (await turn(/suivant/i).count()) {
    const address = page.url()
    await page.keyboard.press('Enter')
    await expect(page).not.toHaveURL(address)
    await expect(page.getByRole('row').nth(1)).toBeVisible()
  }
  // On the last page the button that had the focus is gone, so the focus has to move to its
  // neighbour and not get lost.
  await expect(turn(/précédent/i)).toBeFocused()
})
