/*
 * Rewording an interface text and searching the list of texts are played through in the browser.
 * The first test follows one text from an unsaved draft over a reload to the save, with a second
 * window of the same session as witness. The second test checks how search and paging are kept in
 * the address and the browser history.
 */
import { expect, test } from './fixtures'

test('a button is reworded in English, and says so at once, in an open window too', async ({ open, server }) => {
  // The language is set before the first page opens, since the steps below look for the English
  // names 'Edit' and 'Save'.
  server.people.all.update(server.people.byName('admin@demo.test')!.id, { lang: 'en' })
  const page = await open('admin', '/admin/translations')
  const other = await page.context().newPage()
  await other.goto('/posts')
  await expect(other.getByRole('link', { name: /^posts$/i }).first()).toBeVisible()

  await page.getByRole('tab', { name: 'en', exact: true }).click()
  await page.getByRole('searchbox').fill('SEARCH_TAB_ACTUALITY')
  await page.getByRole('button', { name: 'Edit' }).click()
  // On the button, a blank would close the field again.
  await page.keyboard.type(' and more')
  await expect(page.getByRole('textbox', { name: 'SEARCH_TAB_ACTUALITY' })).toHaveValue(/ and more$/)
  await page.getByRole('textbox', { name: 'SEARCH_TAB_ACTUALITY' }).fill('Stories')
  await page.reload()
  await page.getByRole('tab', { name: 'en', exact: true }).click()
  await page.getByRole('searchbox').fill('stories')
  const text = page.getByRole('textbox', { name: 'SEARCH_TAB_ACTUALITY' })
  await expect(text).toHaveValue('Stories')
  // The list is filtered by 'stories', which 'Our news' no longer matches. The line has to stay
  // while it is edited, and the last word typed is the one saved.
  for (const words of ['Our news', 'Stories']) await text.fill(words) // its line stays, whatever it says
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Texts saved')).toBeVisible()
  // This window was never reloaded, so the new text must have reached it by itself.
  await expect(other.getByRole('link', { name: 'Stories' }).first()).toBeVisible()
})

test('the way back leads to what one has searched for before', async ({ open }) => {
  const page = await open('admin', '/admin/translations?page=2&query=admin')
  const search = page.getByRole('searchbox')
  await expect(search).toHaveValue('admin')
  await page.getByRole('button', { name: 'Page 3' }).click()
  await expect(page).toHaveURL(/page=3/)
  await search.press('End')
  await search.pressSequentially('_u', { delay: 20 })
  await expect(search).toHaveValue('admin_u')
  await expect(page).toHaveURL(/query=admin_u$/)
  // One step back leads to the opening state, with 'admin' on page 2, and not to page 3 visited in
  // between.
  await page.goBack()
  await expect(search).toHaveValue('admin')
  await expect(page.getByRole('button', { name: 'Page 2' })).toHaveAttribute('aria-current', 'page')
})
