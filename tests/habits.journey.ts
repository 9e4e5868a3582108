import type { Locator, Page } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import { expect, test } from './fixtures'
import { refusal } from './habits'

for (const habit of ['deleted', 'gaps', 'texts', 'empty'] as const)
  test.describe(`from a server with the habit "${habit}"`, () => {
    test.use({ habit })

    test('posts, campaigns and conversations show', async ({ open }) => {
      const page = await open('employee')
      const faults: Error[] = []
      page.on('pageerror', (fault) => faults.push(fault))
      await expect(page.getByRole('article').nth(2)).toBeVisible()
      for (const [path, entry] of [
        ['/campaigns', page.getByRole('article')],
        ['/chat', page.getByRole('main').getByRole('link')],
      ] as const) {
        await page.goto(path)
        await expect(entry.first()).toBeVisible()
      }
      expect(faults).toEqual([])
    })
  })

const garden = `/posts/category/3/workspace/${demoWorkspaces.garden}`
const text = 'Les semis ont levé'

async function comment(page: Page) {
  await page.getByRole('article').first().getByRole('button', { name: 'Écrire un commentaire' }).click()
  const box = page.getByRole('textbox', { name: 'Écrire un commentaire' })
  await box.fill(text)
  await page.getByRole('button', { name: 'Envoyer' }).click()
  return box
}

async function post(page: Page) {
  await page.locator('button', { has: page.locator('.invitation') }).click()
  const box = page.getByRole('dialog').getByRole('textbox', { name: 'Exprimez-vous !' })
  await box.fill(text)
  await page.getByRole('dialog').getByRole('button', { name: 'Publier', exact: true }).click()
  return box
}

async function seeEach(page: Page, see: (box: Locator) => Promise<void>) {
  for (const write of [comment, post]) await see(await write(page))
}

test.describe('a page in place of an answer', () => {
  test.use({ habit: 'page' })

  test('stores no comment and no post, and nobody is told otherwise', async ({ open }) => {
    const page = await open('employee', garden)
    await seeEach(page, async (box) => {
      await expect(page.locator('.toasts')).toContainText(/erreur|pas pu/)
      await expect(box).toHaveText(text)
      await expect(page.getByText(/bien publié|en attente/)).toHaveCount(0)
    })
  })
})

test.describe('a refusal in words of the server', () => {
  test.use({ habit: 'refusals' })

  test('stands beside the text until somebody changes it', async ({ open }) => {
    const page = await open('employee', garden)
    await seeEach(page, async (box) => {
      await expect(box).toHaveAccessibleDescription(refusal)
      await box.fill('Bravo')
      await expect(box).not.toHaveAccessibleDescription(refusal)
    })
  })
})
