import type { Locator, Page } from '@playwright/test'
import { expect, listen, test } from './fixtures'

/** By keyboard, with its question. */
async function remove(page: Page, button: Locator) {
  await button.press('Enter')
  await page.getByRole('dialog').getByRole('button', { name: 'Supprimer', exact: true }).press('Enter')
}

test('whoever deletes an entry goes on beside it, or at the heading of its list', async ({ open }) => {
  const page = await open('admin', '/admin/brands')
  const rows = page.getByRole('row').filter({ has: page.getByRole('button', { name: /^Supprimer/ }) })
  await expect(rows).not.toHaveCount(0)
  for (let left = await rows.count(); left > 0; left--) {
    const next = rows.nth(left > 1 ? 1 : 0)
    const name = await next.getByRole('cell').first().textContent()
    await remove(page, rows.first().getByRole('button', { name: /^Supprimer/ }))
    await expect(rows).toHaveCount(left - 1)
    if (left > 1) await expect(rows.filter({ hasText: name! }).locator(':focus')).toHaveCount(1)
    else await expect(page.getByRole('heading', { level: 1 })).toBeFocused()
  }
})

test('where the page loads again, the last entry of a list leaves its place to the one before', async ({ open }) => {
  const page = await open('admin', '/folders/category/3/workspace/11')
  const menuOf = (folder: string) => page.getByRole('button', { name: `Choisir une action : ${folder}` })
  await menuOf('Potager').press('Enter')
  await remove(page, page.getByRole('dialog').getByRole('button', { name: 'Supprimer le dossier' }))
  await expect(menuOf('Potager')).toHaveCount(0)
  await expect(menuOf('Plantes d’intérieur')).toBeFocused()
})

test('what one has left behind is said aloud, and a button that has to wait leads there', async ({ open }) => {
  const page = await open('employee', '/campaigns/recruiting/running')
  await page.getByRole('button', { name: 'Proposer une candidature' }).first().press('Enter')
  const form = page.getByRole('dialog')
  const email = form.getByLabel('Adresse email')
  await form.getByLabel('Prénom').fill('Lise')
  await form.getByLabel('Nom', { exact: false }).nth(1).fill('Roy')
  const said = await listen(page)
  await email.fill('lise.roy')
  await email.press('Tab')
  await expect.poll(() => said.jsonValue()).toEqual([expect.stringMatching(/^Adresse email : /)])
  const next = form.getByRole('button', { name: 'Étape suivante' })
  await next.press('Enter')
  await expect(email).toBeFocused()
  await email.fill('lise.roy@exemple.test')
  await next.press('Enter')
  await expect(form.getByLabel('Téléphone')).toBeFocused()
})

test('a search without a result is said aloud', async ({ open }) => {
  const page = await open('employee', '/channels')
  const said = await listen(page)
  await page.getByRole('complementary').getByRole('textbox').fill('zzz')
  await expect.poll(() => said.jsonValue()).toContain('Aucun résultat')
})
