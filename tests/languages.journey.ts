/*
 * Registers one journey per interface language: an employee reads a date, a download count and a
 * delete question in it, then changes to the next language in the list. The expected words come
 * from the application's own catalogues, laid over the French one, so a key that a catalogue lacks
 * is expected in French. The server is shared, so the person's language is written to their record
 * before the page opens.
 */
import { readFileSync } from 'node:fs'
import { desktop, expect, goWithin, phone, testWithSharedServer as test } from './fixtures'
import { findBrokenWords } from './screens'

/**
 * Keys name the catalogue folder and the stored language; values are what the html element must
 * declare. They can differ: bu gives bg, and cs gives zh-cn.
 */
const tags = {
  fr: 'fr',
  en: 'en-gb',
  es: 'es',
  it: 'it',
  pt: 'pt-PT',
  'nl-be': 'nl-be',
  dech: 'de-CH',
  de: 'de',
  bu: 'bg',
  cs: 'zh-cn',
}
type Code = keyof typeof tags
const codes = Object.keys(tags) as Code[]

const read = (code: string): Record<string, string> =>
  JSON.parse(readFileSync(new URL(`../src/translations/${code}/catalogue.json`, import.meta.url), 'utf8'))
const french = read('fr')

for (const [index, code] of codes.entries()) {
  // The remainder closes the circle: with ten codes, index 9 gives 10 % 10 = 0, so cs changes to
  // fr.
  const other = codes[(index + 1) % codes.length]
  test(`somebody who reads ${code} finds a date, a count and a question in it, and changes to ${other}`, async ({
    open,
    server,
    clock,
  }) => {
    const texts = { ...french, ...read(code) }
    server.people.all.update(server.people.byName('employee@demo.test')!.id, { lang: code })
    const page = await open('employee', '/posts')
    await expect(page.locator('html')).toHaveAttribute('lang', tags[code])
    // Some languages put short words around a month, which the calendar leaves out.
    const month = new Date(clock.now())
      .toLocaleDateString(tags[code], { month: 'long', year: 'numeric' })
      .replace(/ (de|г\.)/g, '( $1)?')
    await expect(
      page
        .getByRole('complementary')
        .getByText(new RegExp(`^${month}$`, 'i'))
        .first(),
    ).toBeVisible()
    // The placeholder becomes a pattern for digits, so any count fits while the words around it
    // must match exactly.
    const views = texts.POST_DOWNLOADS_COUNT.replace(/\{\{[^{}]*\}\}/, '\\d+')
    await expect(page.getByText(new RegExp(`^${views}$`)).first()).toBeVisible()
    // Catches a placeholder that was never filled in and a key shown in place of its text, such as
    // POST_DOWNLOADS_COUNT.
    await expect(page.locator('main')).not.toContainText(/\{\{|\b[A-Z]+_[A-Z_]+\b/)

    // Four tiles stand beside each other on a phone.
    await page.setViewportSize(phone)
    await goWithin(page, '/campaigns/all/running')
    await expect(page.locator('.tile')).toHaveCount(4)
    expect(await findBrokenWords(page)).toEqual([])
    await page.setViewportSize(desktop)

    await goWithin(page, '/me?tab=preferences')
    await page.getByRole('button', { name: texts.MISC_DELETE, exact: true }).click()
    const question = page.getByRole('dialog', { name: texts.MISC_DELETE })
    await expect(question).toContainText(texts.MISC_DELETE_QUESTION)
    await page.keyboard.press('Escape')
    await expect(question).toBeHidden()

    // A reload would build a new body without this mark, so finding it at the end proves that the
    // language changed within the same page.
    await page.evaluate(() => document.body.setAttribute('data-same-page', ''))
    await page.getByRole('button', { name: texts.PROFILE_EDIT_TITLE }).click()
    await page.getByLabel(texts.LANGUAGE, { exact: true }).selectOption(other)
    await page.getByRole('button', { name: texts.ADMIN_MENU_HELPDESK_COMMON_SAVE_BUTTON_LABEL, exact: true }).click()
    await expect(page.locator('html')).toHaveAttribute('lang', tags[other])
    const { PROFILE_CHANGE_PASSWORD } = { ...french, ...read(other) }
    await expect(page.getByRole('button', { name: PROFILE_CHANGE_PASSWORD })).toBeVisible()
    await expect(page.locator('body')).toHaveAttribute('data-same-page')
  })
}
