import type { Page } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import { expect, phone, test } from './fixtures'

const feed = (category: number, name: keyof typeof demoWorkspaces) =>
  `/posts/category/${category}/workspace/${demoWorkspaces[name]}`
const composer = (page: Page) => page.getByRole('dialog', { name: /actualité/ })
const startWriting = (page: Page) => page.locator('button', { has: page.locator('.invitation') }).click()
const send = (page: Page) => composer(page).getByRole('button', { name: 'Publier', exact: true })
const write = (page: Page, text: string) => composer(page).getByRole('textbox', { name: 'Exprimez-vous !' }).fill(text)

test('a plain post is written from anywhere, and nothing is lost when the server refuses it', async ({ open }) => {
  const page = await open('employee', '/posts', { width: 390, height: 420 }) // the keyboard takes the rest
  await startWriting(page)
  await composer(page).getByRole('button', { name: 'Savoir-faire' }).click()
  await composer(page).getByRole('button', { name: 'Jardin et plantes' }).click()
  await expect(send(page)).toBeDisabled()
  await write(page, 'Les hellébores sont en fleurs.')
  await expect(send(page)).toBeInViewport({ ratio: 1 })

  await page.request.post('/test/answer', { data: { method: 'POST', path: '/posts', status: 500 } })
  await send(page).click()
  await expect(page.getByText('Une erreur est survenue')).toBeVisible()
  await expect(composer(page)).toContainText('Les hellébores sont en fleurs.')
  await send(page).click()
  await expect(composer(page)).toBeHidden()
  await expect(page).toHaveURL(new RegExp(`workspace/${demoWorkspaces.garden}`))
  await expect(page.locator('article').first()).toContainText('Les hellébores sont en fleurs.')
})

test('a form of two pages asks for what its answers call for', async ({ open }) => {
  const page = await open('manager', feed(2, 'visits'))
  await startWriting(page)
  const form = composer(page)
  await form.getByLabel('Sujet de la visite').fill('Visite de Noël')
  await form.getByLabel('Magasin').selectOption({ index: 1 })
  await form.getByRole('button', { name: /Ce que j’ai vu/ }).click()

  await form.getByRole('combobox', { name: 'Rayons visités' }).fill('Jar')
  await page.keyboard.press('Enter')
  await page.keyboard.press('Escape')
  await form.getByLabel('Jardin', { exact: true }).selectOption('Conforme')
  await form.getByLabel('Note sur 20').fill('0')
  await form.getByRole('textbox', { name: 'Observations' }).fill('Tout est prêt.')
  await form.getByLabel('Bien', { exact: true }).check()
  await expect(send(page)).toBeEnabled()
  await form.getByLabel('À revoir').check()
  await expect(send(page)).toBeDisabled()
  await form.getByRole('button', { name: /champs obligatoires/ }).click()
  await expect(form.locator('.has-error', { hasText: 'Que faut-il revoir' })).toBeVisible()
  await form.getByLabel('Que faut-il revoir en premier ?').fill('Les caisses')
  await send(page).click()
  const post = page.locator('article').first()
  await expect(post).toContainText('Visite de Noël')
})

test('a draft outlives a closed browser, and only its writer finds it', async ({ open, browser, server }) => {
  const page = await open('employee', feed(3, 'garden'))
  await startWriting(page)
  await write(page, 'À propos du compost')
  await composer(page).getByRole('button', { name: 'Fermer' }).click()
  const storageState = await page.context().storageState()
  await page.context().close()

  const context = await browser.newContext({ baseURL: server.url, storageState, locale: 'fr-FR', viewport: phone })
  const later = await context.newPage()
  await later.goto(feed(3, 'garden'))
  await startWriting(later)
  await later.getByRole('button', { name: 'Reprendre le brouillon' }).click()
  await expect(composer(later)).toContainText('À propos du compost')
  await send(later).click()
  await expect(later.locator('article').first()).toContainText('À propos du compost')
  await startWriting(later)
  await expect(composer(later).getByRole('textbox')).toBeVisible()
  await expect(later.getByText('Reprendre votre brouillon ?')).toBeHidden()
  await context.close()
})
