/*
 * Follows people through the shared documents: browsing folders, opening resources of different
 * kinds, putting documents into a post and announcing a change. Binders are looked up by title on
 * the running server to get their addresses, and the rest happens in the page as an employee or a
 * manager. Two of the tests need both: the manager writes or sends something, and the employee's
 * window shows whether it arrives.
 */
import type { Page } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import type { RunningServer } from '../server/app'
import { waits } from '../scripts/waits.mjs'
import { expect, phone, test } from './fixtures'

/**
 * Looks the binder up by its exact title and builds its address from the folder and its own id.
 * With an unknown title it throws at once, before any page is opened.
 */
const toBinder = ({ sharedDocuments }: RunningServer, title: string) => {
  const { id, categoryId } = sharedDocuments.articles.find((article) => article.title === title)!
  return `/shared/documents/${categoryId}/article/${id}`
}
/**
 * Level 1 is the heading of the page itself. Links and smaller headings can bear the same name, so
 * finding those wouldn't prove that the page has changed.
 */
const title = (page: Page, name: string) => page.getByRole('heading', { level: 1, name })
const way = (page: Page) => page.getByRole('navigation', { name: 'Emplacement' })

test('people browse down to a binder and back, by the way above it and by the arrow', async ({ open }) => {
  const page = await open('employee', '/shared/documents')
  await expect(page.getByRole('link', { name: 'Achats et tarifs' })).toHaveCount(0) // only for the head office
  // Each name is a link on the page that the one before has opened, so the order matters. The
  // click waits until its link is there.
  for (const name of ['Marque et communication', 'Collection de visuels', 'Jardin et extérieur', /Fleurs et plantes/]) {
    await page.getByRole('main').getByRole('link', { name }).click()
  }
  await expect(title(page, 'Fleurs et plantes')).toBeVisible()
  // Given a list, toHaveText checks the number and the order of the entries too. The binder itself
  // comes last.
  await expect(way(page).getByRole('listitem')).toHaveText([
    'Marque et communication',
    'Collection de visuels',
    'Jardin et extérieur',
    'Fleurs et plantes',
  ])
  await expect(page.getByText("Taille de l'image : 1200 x 800px").first()).toBeVisible()
  await expect(page.getByRole('button', { name: /Supprimer/ })).toHaveCount(0)

  await page.getByRole('button', { name: 'Retour' }).click()
  await expect(title(page, 'Jardin et extérieur')).toBeVisible()
  await way(page).getByRole('link', { name: 'Marque et communication' }).click()
  await expect(page.getByRole('complementary').getByText('Inès Carvalho')).toBeVisible()
  // From a folder at the top, the arrow leads to the start of the space.
  await page.getByRole('button', { name: 'Retour' }).click()
  await expect(title(page, 'Espace ressources')).toBeVisible()
})

test('each kind of resource opens in its own way', async ({ open, server }) => {
  const { resources, articles } = server.sharedDocuments
  const binder = articles.find((article) => article.title === 'Les nouveautés du printemps')!
  const known = resources.find((resource) => resource.articleId === binder.id)!
  // Copies a resource of the binder, so that the new one belongs there too. The id is cleared so
  // as not to repeat that of the original, and the attachment because a link has none.
  const add = (label: string, link: string) =>
    resources.insert({ ...known, id: undefined, label, link, type: 'link', attachmentId: null })
  const path = toBinder(server, 'Fleurs et plantes')
  add('Chez nous', `${server.url}${path}`)
  // Has the same path as the link before it, so that nothing but the host tells the two apart.
  add('Ailleurs', `https://elsewhere.test${path}`)
  add('Piège', 'javascript:document.title="ouvert"')

  const page = await open('employee', toBinder(server, binder.title))
  // Set on the whole context, because the link opens in a window of its own, which a route on this
  // page wouldn't cover. It also answers without any network.
  await page.context().route('https://elsewhere.test/**', (route) => route.fulfill({ body: 'Un autre site' }))
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
  const dialog = page.getByRole('dialog')
  const close = async () => {
    await dialog.getByRole('button', { name: 'Fermer' }).first().click()
    await expect(dialog).toHaveCount(0)
  }

  await press('Le terreau sans tourbe en vidéo')
  await expect(dialog.getByRole('button', { name: /vidéo/i }).first()).toBeVisible()
  await close()
  await press('Poser une question aux autres rayons jardin')
  await expect(dialog).toContainText('Jardin et plantes')
  await close()
  // The document opens as a new page of the context. The wait has to begin before the press.
  const document = page.context().waitForEvent('page')
  await press('Présentation des produits')
  await (await document).close()

  await press('Piège')
  const popup = page.waitForEvent('popup')
  await press('Ailleurs')
  await expect((await popup).getByText('Un autre site')).toBeVisible()
  // The address that goes to another site must not carry a token along.
  expect((await popup).url()).not.toContain('token')
  // Had the script in the Piège link run in this page, its title would be "ouvert" by now.
  await expect(page).toHaveTitle(/printemps/)
  // A link to this same server opens in the page itself, which goes on from there to the next
  // resource.
  await press('Chez nous')
  await expect(title(page, 'Fleurs et plantes')).toBeVisible()
  await press('Massif de printemps')
  await expect(dialog.getByRole('img').first()).toBeVisible()
  await close()
  expect(server.sharedDocuments.consultations.size).toBe(4)

  await page.goto(toBinder(server, 'Congés et paie'))
  await press('Comprendre ma fiche de paie')
  await expect(dialog.locator('canvas')).toBeVisible({ timeout: 3 * waits.one }) // the server draws its pages
})

test('a writer puts documents of the space into a post, and its readers see them', async ({ open }) => {
  const page = await open('manager', `/posts/category/1/workspace/${demoWorkspaces.news}`)
  await page.locator('button', { has: page.locator('.invitation') }).click()
  const composer = page.getByRole('dialog', { name: /votre actualité/ })
  await composer.getByRole('textbox', { name: 'Exprimez-vous !' }).fill('Les visuels du printemps')
  // Opens the picker from the composer. It is called twice, to see that a choice closed without
  // confirming is gone the second time.
  const browse = () => composer.getByRole('button', { name: 'Choisir dans la collection de visuels' }).first().click()
  const picker = page.getByRole('dialog', { name: 'Sélectionner un document partagé' })
  const press = (name: string | RegExp) => picker.getByRole('button', { name }).click()

  await browse()
  await press(/Jardin et extérieur/)
  await press(/Fleurs et plantes/)
  const choice = picker.getByRole('button', { name: 'Massif de printemps', exact: true }).last()
  // boundingBox gives null for what isn't visible, and two nulls would count as the same place
  // below.
  await expect(choice).toBeVisible()
  const place = await choice.boundingBox()
  await choice.click()
  await expect(picker.getByRole('button', { name: 'Retirer Massif de printemps' })).toBeVisible()
  expect(await choice.boundingBox()).toEqual(place) // the next press takes what is under the pointer
  await picker.getByText('Fermer').click()
  await expect(picker).toBeHidden()
  await browse()
  await expect(picker.getByRole('button', { name: 'Valider' })).toBeDisabled() // the earlier choice is no longer there
  // A new search replaces the results but not the choices: what was picked under an earlier word
  // is still there when Valider is pressed.
  await picker.getByPlaceholder('Ma recherche').fill('massif')
  await press('Massif de printemps')
  await picker.getByPlaceholder('Ma recherche').fill('entretien')
  await press(/^Entretien des plantes/)
  // What is kept for fewer people than the collection says for whom, until it leaves.
  await expect(picker).not.toContainText('Uniquement pour')
  await picker.getByPlaceholder('Ma recherche').fill('salaires')
  await press(/^Grille des salaires\s*Uniquement pour\s: Siège$/)
  await press('Valider')
  await expect(composer).toContainText('Entretien des plantes')
  // There it opens for whoever reads the post.
  const kept = composer.getByRole('listitem').filter({ hasText: /Siège\. Tous les lecteurs/ })
  await expect(kept).toHaveCount(1)
  // Takes the restricted document out before publishing, so the post doesn't open it to its
  // readers.
  await kept.getByRole('button', { name: /^Retirer/ }).click()
  await expect(kept).toHaveCount(0)
  await composer.getByRole('button', { name: 'Publier', exact: true }).click()
  await expect(composer).toBeHidden()

  const reader = await open('employee', `/posts/category/1/workspace/${demoWorkspaces.news}`, phone)
  const post = reader.locator('article', { hasText: 'Les visuels du printemps' }).first()
  await expect(post).toContainText('Entretien des plantes')
  const picture = post.locator('img[src*="attachments"]').first()
  // naturalWidth stays 0 until a picture has loaded, and also if it can't be. Anything above 0
  // shows that the reader really gets the image.
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)
})

test('who looks after a folder announces what is new, and a notice leads there', async ({ open, server }) => {
  const reader = await open('employee', '/posts')
  const page = await open('manager', toBinder(server, 'Logo et couleurs'))
  await page.getByRole('button', { name: 'Options' }).click()
  await page.getByRole('button', { name: 'Envoyer une notification push' }).click()
  const dialog = page.getByRole('dialog', { name: 'Envoyer une notification' })
  const send = dialog.getByRole('button', { name: 'Envoyer' })
  await dialog.getByLabel('Titre de la notification').fill('Le logo a changé')
  await send.click()
  // The title is filled in and the content isn't, so exactly one field may complain.
  await expect(dialog.getByText('Ce champ est obligatoire')).toHaveCount(1)
  await dialog.getByLabel('Contenu de la notification').fill('Prenez le nouveau fichier.')
  const { pathname } = new URL(page.url())
  // The id is the last part of the address: /shared/documents/3/article/12 gives 12.
  const id = pathname.split('/').at(-1)
  const failure = { method: 'POST', path: `/shared/documents/push/article/${id}`, status: 500 }
  await page.request.post('/test/answer', { data: failure })
  await send.click()
  await expect(dialog.getByLabel('Titre de la notification')).toHaveValue('Le logo a changé')
  // The refusal was for one request, so the same text goes out now without being typed again.
  await send.click()
  await expect(dialog).toBeHidden()

  await reader.getByRole('button', { name: /Notifications/ }).click()
  await reader.getByText('Le logo a changé').click()
  await expect(title(reader, 'Logo et couleurs')).toBeVisible()
})
