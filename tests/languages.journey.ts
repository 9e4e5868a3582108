import { readFileSync } from 'node:fs'
import { expect, test } from './fixtures'

const tags = {
  fr: 'fr',
  en: 'en',
  es: 'es',
  it: 'it',
  pt: 'pt',
  'nl-be': 'nl-be',
  dech: 'de',
  de: 'de',
  bu: 'bg',
  cs: 'zh-Hans',
}
const read = (code: string): Record<string, string> =>
  JSON.parse(readFileSync(new URL(`../src/translations/${code}.json`, import.meta.url), 'utf8'))
const french = read('fr')
const textOf = (code: string, key: string) => ({ ...french, ...read(code) })[key]

for (const [code, tag] of Object.entries(tags)) {
  test(`the client speaks ${code} from the first page on`, async ({ open, server }) => {
    server.people.all.update(server.people.byName('employee@demo.test')!.id, { lang: code })
    const page = await open('employee', '/posts')
    await expect(page.locator('html')).toHaveAttribute('lang', tag)
    await expect(page.getByText(textOf(code, 'SEARCH_TAB_ACTUALITY')).filter({ visible: true }).first()).toBeVisible()
    await expect(page.locator('main')).not.toContainText(/\{\{|\b[A-Z]+_[A-Z_]+\b/)
  })
}
