import type { Page } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import { expect, goWithin, loseAnswer, test } from './fixtures'

// The server has done what somebody asked for, but its answer never came: they press again.

const feed = (name: keyof typeof demoWorkspaces) => `/posts/category/3/workspace/${demoWorkspaces[name]}`
const composer = (page: Page) => page.getByRole('dialog', { name: /votre actualité|Publier une/ })
const startWriting = (page: Page) => page.locator('button', { has: page.locator('.invitation') }).click()
const write = (page: Page, text: string) => composer(page).getByRole('textbox', { name: 'Exprimez-vous !' }).fill(text)
const publish = (page: Page) => composer(page).getByRole('button', { name: 'Publier', exact: true }).click()

test('a post whose answer was lost is there once; changed words replace it, and its draft is no draft', async ({
  open,
  server,
}) => {
  const page = await open('employee', feed('garden'))
  const findPosts = (words: string) => server.posts.all.filter(({ content }) => content?.includes(words) ?? false)

  for (const [second, button, count] of [
    ['Les crocus sortent', null, 1],
    ['Les crocus sortent enfin', 'Remplacer', 1],
    ['Les crocus sortent partout', 'Envoyer en plus', 2],
  ] as const) {
    await startWriting(page)
    await write(page, 'Les crocus sortent')
    const line = await loseAnswer(page, 'POST', /\/posts$/)
    await publish(page)
    await line.isStored()
    await expect(page.getByText('Une erreur est survenue')).toBeVisible()
    await line.restore()
    await write(page, second)
    await publish(page)
    if (button) await page.getByRole('button', { name: button }).click()
    await expect(composer(page)).toBeHidden()
    expect(findPosts('Les crocus sortent')).toHaveLength(count)
    expect(findPosts(second)).toHaveLength(1)
    for (const { id } of findPosts('Les crocus sortent')) server.posts.all.remove(id)
  }

  // Closed without another try: what was published isn't offered again.
  await startWriting(page)
  await write(page, 'Premier semis')
  const line = await loseAnswer(page, 'POST', /\/posts$/)
  await publish(page)
  await line.isStored()
  await expect(page.getByText('Une erreur est survenue')).toBeVisible()
  await composer(page).getByRole('button', { name: 'Fermer' }).click()
  await line.restore()
  await goWithin(page, '/posts')
  await goWithin(page, feed('garden'))
  await startWriting(page)
  await expect(composer(page).getByRole('textbox', { name: 'Exprimez-vous !' })).toHaveText('')
  expect(findPosts('Premier semis')).toHaveLength(1)
})
