/*
 * Drives a phone or desktop browser through reading, tagging and filtering posts, signed in as an
 * employee. Data takes two ways in: through the interface, and straight into the server's records,
 * which has to happen before the page opens. Locators are resolved anew at each use, so one
 * constant follows a post or a dialog through folding, reloading and reopening.
 */
import { desktop, expect, phone, test } from './fixtures'

test('a reader opens condensed posts in place, answers, folds and tags them', async ({ open }) => {
  const page = await open('employee', '/stacked', phone)
  const post = page.getByRole('article').filter({ hasText: 'Rencontre des équipes' })
  await expect(post.getByRole('button', { name: 'Yann Le Goff a commenté' })).toBeVisible()
  // The wait starts before the click and is awaited after it. Started later, it could miss an
  // answer that came at once, and would then run into its timeout.
  const read = page.waitForResponse('**/posts/consultation/history/confirmed/*')
  await post.getByRole('button', { name: /^Lire la suite/ }).click()
  await read
  await expect(post.getByRole('button', { name: 'Ajouter à mon calendrier' })).toBeVisible()

  // With force, Playwright skips its checks that the radio itself can be pressed, for instance
  // that no other element receives the pointer in its place.
  await post.getByRole('radio', { name: '4 / 5' }).check({ force: true })
  await expect(post.getByText('portera votre nom')).toBeVisible()
  await post.getByRole('button', { name: 'Envoyer ma note' }).click()
  await post.getByRole('button', { name: 'Je serai là' }).click()
  await expect(post.getByText('Vous pouvez consulter les statistiques')).toBeVisible()
  await post.getByRole('button', { name: 'Voir les statistiques' }).click()
  // The name is looked up again here, so this press goes to whatever button bears it after the
  // first one. The figures are expected only after both.
  await post.getByRole('button', { name: 'Voir les statistiques' }).click()
  await expect(post.getByText(/confirmation\(s\) sur \d+ lecteur/)).toBeVisible()

  await post.getByRole('button', { name: 'Fermer' }).click()
  // Folding takes away much height above and below the reader, so the post could slip out of the
  // screen.
  await expect(post).toBeInViewport()
  await expect(post.getByText('Faire mon feedback')).toBeHidden()

  await post.getByRole('button', { name: "Taguer l'actualité" }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('checkbox', { name: 'À relire' }).click()
  await dialog.getByRole('checkbox', { name: 'À savoir' }).click()
  await expect(dialog.getByRole('checkbox', { checked: true })).toHaveCount(2)
  await page.keyboard.press('Escape')
  await expect(post.getByRole('button', { name: 'À savoir' })).toBeVisible()
  // A string in toHaveText must match the whole text. The button is found by its full accessible
  // name while it draws just the first letter.
  await expect(post.getByRole('button', { name: 'À relire' })).toHaveText('À')

  // A reload empties the page's memory, so the tag and the read state seen below must have been
  // kept elsewhere.
  await page.reload()
  await expect(post.getByRole('button', { name: 'À savoir' })).toBeVisible()
  await expect(post).toHaveClass(/is-read/)
})

test('a button of the bar opens a post above the page, with its tags, and closes with Escape', async ({
  open,
  server,
}) => {
  // Takes the last of the matching posts. The exclamation mark states that there is one; without a
  // match the next line would throw.
  const post = server.posts.all.filter(({ content }) => Boolean(content?.includes('troisième trimestre'))).at(-1)!
  const { id, categoryId } = server.workspaces.all.get(post.workspaceId)!
  const link = `${server.url}/posts/category/${categoryId}/workspace/${id}/post/${post.id}`
  // The widget stores its fields as key and value pairs, so this object is turned into such a list
  // below. The popup title becomes the name by which the dialog is found.
  const fields = Object.entries({ title: 'Résultats', link, linkTarget: '_popup', popupTitle: 'À lire avant lundi' })
  server.settings.setFlag('HAS_DYNAMIC_NAV', true)
  server.store.collection<{ id: number; [field: string]: unknown }>('widgets').insert({
    id: 901,
    page: 'navbar',
    position: 2,
    order: 1,
    type: 'externalLink',
    fields: fields.map(([key, value]) => ({ key, value })),
    styling: [],
    organizational_units: [],
    excluded_organizational_units: [],
  })

  const page = await open('employee', '/posts', desktop)
  await page.getByRole('button', { name: 'Résultats' }).click()
  const dialog = page.getByRole('dialog', { name: 'À lire avant lundi' })
  await expect(dialog.getByRole('article')).toContainText('troisième trimestre')
  await expect(dialog.getByRole('button', { name: 'À savoir' })).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
})

test('a reader makes a tag of their own, gives it to a post and finds the post by it', async ({ open }) => {
  const page = await open('employee', '/posts', phone)
  const dialog = page.getByRole('dialog')
  const post = page.getByRole('article').first()
  const openTags = async () => {
    await page.getByRole('button', { name: 'Filtrer' }).click()
    await dialog.getByRole('tab', { name: 'Tags' }).click()
  }
  const tagPost = () => post.getByRole('button', { name: "Taguer l'actualité" }).click()
  await tagPost()
  // Waits for the tags to be drawn before Escape, so that the dialog is closed in its finished
  // state.
  await expect(dialog.getByRole('checkbox').first()).toBeVisible()
  await page.keyboard.press('Escape')

  await openTags()
  await dialog.getByRole('button', { name: 'Ajouter un tag' }).click()
  // The keys go to whatever has the focus, so this relies on the press before having put it into
  // the new field.
  await page.keyboard.type('Pour lundi')
  await page.keyboard.press('Enter')
  // Without exact, a name matches by part, and a longer label that contains these words would do
  // as well.
  await expect(dialog.getByRole('button', { name: 'Pour lundi', exact: true })).toBeVisible()
  await page.keyboard.press('Escape')

  await tagPost()
  await dialog.getByRole('checkbox', { name: 'Pour lundi' }).click()
  await dialog.getByRole('button', { name: 'Valider' }).click()
  await expect(post.getByRole('button', { name: 'Pour lundi' })).toBeVisible()

  await openTags()
  await dialog.getByRole('button', { name: 'Pour lundi', exact: true }).click()
  // Choosing the tag has to close the dialog by itself; no key is pressed for it here.
  await expect(dialog).toHaveCount(0)
  await expect(page.getByRole('article')).toHaveCount(1)
})
