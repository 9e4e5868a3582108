import type { Page } from '@playwright/test'
import { desktop, expect, phone, test } from './fixtures'

const openProfile = (page: Page, tab: string) => page.getByRole('link', { name: tab, exact: true }).click()

test('one finds a colleague in a few keystrokes', async ({ open, server }) => {
  const { first_name, last_name } = server.people.all.find(
    ({ roles, enabled, email }) => enabled && roles.length === 1 && !email.includes('@demo'),
  )!
  const page = await open('employee', '/phonebook')
  await page.getByRole('combobox', { name: 'Rechercher' }).fill(last_name.slice(0, 3))
  await page.getByRole('option', { name: `${first_name} ${last_name}` }).click()
  const card = page.getByRole('article')
  await expect(card).toHaveCount(1)
  await expect(card.getByRole('heading', { name: `${first_name} ${last_name}` })).toBeVisible()
  await expect(card.getByRole('link', { name: /^0[1-9]/ }).first()).toHaveAttribute('href', /^tel:/)

  // The way back shows the list as it was, and doesn't jump again.
  await page.getByRole('main').getByRole('button', { name: 'Retour', exact: true }).last().click()
  await expect(page.getByRole('button', { name: 'Voir la fiche' })).toBeVisible()
  await page.getByRole('button', { name: /^(Retirer|Effacer)/ }).click()
  await expect(page.getByRole('article').nth(20)).toBeAttached()
})
