import type { Locator, Page } from '@playwright/test'
import { expect, test } from './fixtures'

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
