import { readdirSync, readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { dateText } from '../server/dates'
import { demoWorkspaces } from '../server/demo/workspaces'
import { emailOf, expect, test, type Who } from './fixtures'

const folder = new URL('texts/', import.meta.url)
const documents = readdirSync(folder)

const cardOf = (page: Page, words: string | RegExp) => page.getByRole('article').filter({ hasText: words })
async function choose(page: Page, words: string | RegExp, action: string) {
  await cardOf(page, words).getByRole('button', { name: 'Choisir une action' }).click()
  await page.getByRole('dialog', { name: 'Options' }).getByRole('button', { name: action }).click()
}

/** What a text says and shows, whatever its form. */
const read = (page: Page, html: string) =>
  page.evaluate((text) => {
    const { body } = new DOMParser().parseFromString(text, 'text/html')
    body.querySelectorAll('style').forEach((element) => element.remove())
    const list = (selector: string, attribute: string) =>
      [...body.querySelectorAll(selector)].map((element) => element.getAttribute(attribute))
    return {
      words: body.textContent.replace(/\s+/g, ''),
      links: list('a[href]', 'href'),
      shown: list('img, video', 'src'),
      parts: ['h1, h2', 'table', 'td, th', 'li', 'dd'].map((selector) => body.querySelectorAll(selector).length),
    }
  }, html)

test.describe('a text of another program keeps all it holds when somebody corrects a letter', () => {
  for (const name of documents)
    test(name, async ({ open, server, clock }) => {
      const { posts, people } = server
      const now = dateText(new Date(clock.now()))
      const [example] = posts.all.filter(({ workspaceId }) => workspaceId === demoWorkspaces.news)
      const content = `${readFileSync(new URL(name, folder), 'utf8')}<p>Merci de votre lecure</p>`
      const userId = people.byName(emailOf('manager'))!.id
      const { id } = posts.all.insert({ ...example, id: undefined, userId, content, created_at: now, updated_at: now })

      const page = await open('manager')
      const card = cardOf(page, 'Merci de votre lecure')
      const stored = await read(page, content)
      await expect(card.getByRole('img').and(page.locator('.stored-html img'))).toHaveCount(
        stored.shown.filter((source) => source?.includes('icon')).length,
      )
      await choose(page, 'Merci de votre lecure', "Modifier l'actualité")
      const form = page.getByRole('dialog', { name: /votre actualité|Publier une|Modifier l.actualité/ })
      await form.getByText('Merci de votre lecure').click()
      for (const key of ['End', 'ArrowLeft', 'ArrowLeft', 'ArrowLeft']) await page.keyboard.press(key)
      await page.keyboard.type('t')
      await form.getByRole('button', { name: "Modifier l'actualité" }).click()
      await expect(cardOf(page, 'Merci de votre lecture')).toBeVisible()
      const words = stored.words.replace('lecure', 'lecture')
      expect(await read(page, posts.all.get(id)!.content)).toEqual({ ...stored, words })
    })
})

const repeat = (html: string, count: number) => html.repeat(count)
const harmful = {
  boutons: repeat('<div class="btn">', 480),
  boîtes: repeat('<div style="display:inline-block">', 450),
  lignes: `<table>${repeat('<tr><td colspan=1000 rowspan=60000>a', 400)}</table>`,
  marques: `<p>${Array.from({ length: 300 }, (_, size) => `<font size="${size}">`).join('')}${repeat('<p>a', 2000)}`,
  hauteur: '<p style="height:3000000px">a</p>',
  cadre: '<iframe src="/api/download/links/1/user/1"></iframe>',
}

test('no text keeps others from their readers, and its author can delete it', async ({ open, server, clock }) => {
  const { posts, people, chat } = server
  const [manager, employee] = (['manager', 'employee'] as Who[]).map((who) => people.byName(emailOf(who))!)
  const channel = chat.create(manager, [employee.id], 'Textes')
  const now = dateText(new Date(clock.now()))
  const [example] = posts.all.filter(({ workspaceId }) => workspaceId === demoWorkspaces.news)
  for (const [name, text] of Object.entries({ premier: '', ...harmful, dernier: '' })) {
    const content = `<p>Texte ${name}</p>${text}`
    chat.messages.insert({ channelId: channel.id, userId: manager.id, content, created_at: now })
    posts.all.insert({ ...example, id: undefined, userId: manager.id, content, created_at: now, updated_at: now })
  }
  const page = await open('manager', `/channels/${channel.id}`)
  await expect(page.locator('[data-message]').filter({ hasText: 'Texte dernier' })).toBeVisible()

  await page.goto('/')
  for (const name of ['dernier', ...Object.keys(harmful).reverse()]) {
    const card = cardOf(page, `Texte ${name}`)
    await expect(card).toBeVisible()
    await expect.poll(async () => (await card.boundingBox())?.height ?? Infinity).toBeLessThan(60_000)
    await expect(card.locator('iframe')).toHaveCount(0)
    await choose(page, `Texte ${name}`, "Supprimer l'actualité")
    await page.getByRole('dialog').getByRole('button', { name: "Supprimer l'actualité" }).last().click()
    await expect(card).toHaveCount(0)
  }
  await expect(cardOf(page, 'Texte premier')).toBeVisible()
})

test('what is pasted from a tangled page holds up nobody, and keeps its words and marks', async ({ open }) => {
  const page = await open('employee', `/posts/category/3/workspace/${demoWorkspaces.garden}`)
  await page.locator('button', { has: page.locator('.invitation') }).click()
  const text = page.getByRole('dialog').locator('.ql-editor')
  await text.evaluate((editor, html) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/html', html)
    editor.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  }, `<p>Semis de <copied-word><b>mars</b></copied-word></p>${harmful.marques}`)
  await expect(text.locator('p').first()).toHaveText('Semis de mars')
  await expect(text.locator('strong')).toHaveText('mars')
  await expect(text.getByText('a', { exact: true })).toHaveCount(2000)
})
