import type { Page } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import { demoPassword, emailOf, expect, goWithin, holdBack, signIn, test } from './fixtures'

// What somebody has written goes out in their name, or not at all.

const garden = `/posts/category/3/workspace/${demoWorkspaces.garden}`
const composer = (page: Page) => page.getByRole('dialog', { name: /votre actualité|Publier une/ })
const text = (page: Page) => composer(page).getByRole('textbox', { name: 'Exprimez-vous !' })
async function write(page: Page, words: string) {
  await page.locator('button', { has: page.locator('.invitation') }).click()
  await text(page).fill(words)
}
const publish = (page: Page) => composer(page).getByRole('button', { name: 'Publier', exact: true }).click()

test('somebody else signs in in another window: this one starts again, and keeps the words for their writer', async ({
  open,
  server,
}) => {
  const page = await open('employee', garden)
  await write(page, 'Les pivoines')
  const other = await page.context().newPage()
  await signIn(page.context(), server, 'manager')
  await other.goto('/posts')
  // Nobody can refuse that: no question of the browser stands in the way.
  await expect(composer(page)).toBeHidden()
  await expect(page.locator('button', { has: page.locator('.invitation') })).toBeVisible()
  expect(server.posts.all.filter(({ content }) => content?.includes('pivoines') ?? false)).toEqual([])

  await signIn(page.context(), server, 'employee')
  await page.goto(garden)
  await page.locator('button', { has: page.locator('.invitation') }).click()
  await page.getByRole('button', { name: 'Reprendre le brouillon' }).click()
  await expect(text(page)).toHaveText('Les pivoines')
  await composer(page).getByRole('button', { name: 'Fermer' }).click()

  // After a sign-out, the next customer of a shop reads nothing in the other window.
  await other.goto('/posts')
  await other.getByRole('button', { name: 'Ouvrir mon menu' }).click()
  await other.getByRole('button', { name: 'Déconnexion' }).click()
  await other.getByRole('dialog').getByRole('button', { name: 'Déconnexion' }).click()
  await expect(page.getByLabel('Adresse email')).toBeVisible()
})

test('a post whose file is still under way stays with its writer when a colleague signs in on that page', async ({
  open,
  server,
}) => {
  const page = await open('employee', garden)
  const letArrive = await holdBack(page, /\/api\/attachments/)
  await write(page, 'Les dahlias nains')
  const isSent = page.waitForRequest(/\/api\/attachments/)
  await page.waitForLoadState('networkidle') // the editor itself takes what is pasted, once it has come
  await composer(page)
    .locator('.ql-editor')
    .evaluate((editor) => {
      const clipboardData = new DataTransfer()
      clipboardData.items.add(new File(['dahlias'], 'dahlias.png', { type: 'image/png' }))
      editor.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
    })
  await isSent
  await publish(page)
  await composer(page).getByRole('button', { name: 'Fermer' }).click()
  await page.getByRole('button', { name: 'Ouvrir mon menu' }).click()
  await page.getByRole('button', { name: 'Déconnexion' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Déconnexion' }).click()
  await page.getByLabel('Adresse email').fill(emailOf('manager'))
  await page.getByLabel('Mot de passe').fill(demoPassword)
  await page.getByLabel('Mot de passe').press('Enter')
  await expect(page.locator('[data-post]').first()).toBeVisible()
  const isThere = page.waitForResponse(/\/api\/attachments/)
  letArrive()
  await isThere
  await page.waitForLoadState('networkidle')
  expect(server.posts.all.filter(({ content }) => content?.includes('dahlias nains') ?? false)).toEqual([])
})

test('a question stays with the person who was asked: nobody else answers it after a lost session', async ({
  open,
  server,
}) => {
  const page = await open('admin', '/admin/tags')
  const tag = server.posts.tags.find(({ admin }) => admin)!
  const row = page.getByRole('row').filter({ hasText: tag.name })
  await row.getByRole('button', { name: 'Supprimer' }).click()
  const yes = page.getByRole('button', { name: 'Oui, supprimer' })
  await expect(yes).toBeVisible()
  await page.request.post('/api/user/logout')
  await goWithin(page, '/admin/brands')
  await expect(page.getByLabel('Adresse email')).toBeVisible()
  await expect(yes).toHaveCount(0)
})
