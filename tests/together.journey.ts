/*
 * Lets a second change land on a record while a window still holds the earlier state, then saves
 * from that window and reads the server's store. The second change comes from another signed-in
 * page, a direct API request or a write to the store itself. The order is what each test rests on:
 * the window reads first, the other change follows, the save comes last. Changes to different
 * fields must both survive, while a clash over one field, a deletion or a publication must be
 * shown to the person who saves.
 */
import type { Page } from '@playwright/test'
import { decodeText } from '../src/core/encoders'
import type { Brand } from '../src/services/campaigns/social/brands'
import { demoWorkspaces, type DemoWorkspace } from '../server/demo/workspaces'
import { expect, phone, settle, test } from './fixtures'
import { getPlaceMenu } from './screens'

// Two people edit the same record: neither undoes the other's changes.

const conflict = (page: Page) => page.getByRole('dialog', { name: /^Quelqu’un d’autre/ })
/**
 * The same window goes by several titles, depending on whether a post is written, published or
 * corrected. The dot in the last pattern accepts either kind of apostrophe.
 */
const composer = (page: Page) => page.getByRole('dialog', { name: /votre actualité|Publier une|Modifier l.actualité/ })
const text = (page: Page) => composer(page).getByRole('textbox', { name: 'Exprimez-vous !' })

/**
 * Creates the post through the API with the cookies of the given page, so it belongs to whoever is
 * signed in there. The returned change function sends only the fields it is given, as that same
 * person, without touching any open window.
 */
async function post(page: Page, workspace: DemoWorkspace, content: string) {
  const data = { workspace: { id: demoWorkspaces[workspace] }, content }
  const answer = await page.request.post('/api/posts', { data })
  const id = Number((await answer.json()).post.id)
  const path = `/posts/category/1/workspace/${demoWorkspaces[workspace]}/post/${id}`
  return { id, path, change: (changes: object) => page.request.put(`/api/posts/${id}`, { data: changes }) }
}

test('two people change one post: text and file of both stay, and for the same text they choose', async ({
  open,
  server,
}) => {
  // The manager is going to edit a post that the employee wrote, so the workspace has to allow it.
  server.workspaces.all.update(demoWorkspaces.garden, { allow_writer_to_edit_all_posts: true })
  const author = await open('employee', '/posts')
  const { id, path, change } = await post(author, 'garden', '<p>Taillez les rosiers.</p>')
  const page = await open('manager', path, phone)
  const card = page.getByRole('article').filter({ hasText: 'Taillez' })
  // Leaves the composer open and unsaved, so that a test can slip another change in before it
  // calls save.
  async function edit(words: string) {
    await card.getByRole('button', { name: "Modifier l'actualité" }).click()
    await text(page).fill(words)
  }
  const save = () => composer(page).getByRole('button', { name: "Modifier l'actualité" }).click()

  await edit('Taillez les rosiers en mars.')
  const file = { name: 'rosiers.txt', mimeType: 'text/plain', buffer: Buffer.from('Trois yeux') }
  const upload = await (await author.request.post('/api/attachments', { multipart: { file } })).json()
  // The open composer was filled before this file was attached. Its save must bring the new text
  // without emptying the attachments.
  await change({ attachments: [upload] })
  await save()
  await expect(composer(page)).toBeHidden()
  const getPost = () => server.posts.all.get(id)!
  expect(getPost()).toMatchObject({
    content: '<p>Taillez les rosiers en mars.</p>',
    attachmentIds: [expect.any(Number)],
  })

  await edit('Taillez-les en avril.')
  // Both now start from the March text and change the same field, one to April and one to
  // February. No merge can keep both, so the save has to ask.
  await change({ content: '<p>Taillez-les en février.</p>' })
  await save()
  await expect(conflict(page)).toContainText('Taillez-les en avril.')
  await expect(conflict(page)).toContainText('Taillez-les en février.')
  // Keeping the other version must mean the record as it stands now, not as it was when the
  // question appeared: the file removed here must not come back.
  await change({ attachments: [] }) // while the question stands
  await conflict(page).getByRole('button', { name: 'Garder l’autre version' }).click()
  await expect(composer(page)).toBeHidden()
  expect(getPost()).toMatchObject({ content: '<p>Taillez-les en février.</p>', attachmentIds: [] })
})

test('a moderator reads the text that comes out, also when its author corrects it in between', async ({
  open,
  server,
}) => {
  const author = await open('employee', '/posts')
  const { id, change } = await post(author, 'voice', '<p>Un local à vélo</p>')
  const page = await open('manager', '/posts/review')
  // The old wording is the beginning of the corrected one, so this locator finds the card before
  // and after the change.
  const card = page.getByRole('main').locator('article', { hasText: 'Un local à vélo' })
  await change({ content: '<p>Un local à vélos</p>' })
  await card.getByRole('button', { name: /^Publier/ }).click()
  await expect(composer(page).getByText('Un local à vélos')).toBeVisible()
  await settle(page) // the composer has asked for what it shows

  // This second correction arrives when the moderator already has the text on screen, so the next
  // click would publish words nobody has read.
  await change({ content: '<p>Un abri à vélos</p>' })
  const publish = composer(page).getByRole('button', { name: 'Publier', exact: true })
  await publish.click()
  await expect(page.getByText(/relisez-la avant de la publier/)).toBeVisible()
  await expect(composer(page).getByText('Un abri à vélos')).toBeVisible()
  // The first click only brings in the new text; the post must still be waiting. The second click
  // publishes what is now displayed.
  expect(server.posts.all.get(id)!.waiting_for_review).toBe(true)
  await publish.click()
  await expect(composer(page)).toBeHidden()
  expect(server.posts.all.get(id)).toMatchObject({ waiting_for_review: false, content: '<p>Un abri à vélos</p>' })
})

test('an author who still corrects a post reads that it has been published', async ({ open, server }) => {
  const page = await open('employee', '/posts')
  const { id, path } = await post(page, 'voice', '<p>Un local à vélo</p>')
  await page.goto(path)
  await page.getByRole('article').getByRole('button', { name: "Modifier l'actualité" }).click()
  await text(page).fill('Un local à vélos')
  // Only the flag changes and the stored text stays the same, so the author has to be told about
  // the publication and not about a clash of texts.
  server.posts.all.update(id, { waiting_for_review: false })
  await composer(page).getByRole('button', { name: "Modifier l'actualité" }).click()
  await expect(page.getByText('Un modérateur vient de publier votre actualité')).toBeVisible()
  // The words typed before the notice must still be in the composer, or the correction would be
  // lost.
  await expect(text(page)).toHaveText('Un local à vélos')
})

test('a correction leaves a post where an administrator has moved it meanwhile', async ({ open, server }) => {
  const page = await open('employee', '/posts')
  const { id, path } = await post(page, 'garden', '<p>Taillez les rosiers.</p>')
  await page.goto(path)
  await page.getByRole('article').getByRole('button', { name: 'Choisir une action' }).click()
  await page.getByRole('dialog').getByRole('button', { name: "Modifier l'actualité" }).click()
  await text(page).fill('Taillez-les en mars.')
  // The composer was opened while the post was in the garden workspace and knows nothing of the
  // move.
  server.posts.all.update(id, { workspaceId: demoWorkspaces.life })
  // The wait starts before the click, because a request sent earlier than the wait would be
  // missed.
  const saving = page.waitForRequest((request) => request.method() === 'PUT')
  await composer(page).getByRole('button', { name: "Modifier l'actualité" }).click()
  // The body carries its JSON as encoded text, so it is decoded before the comparison. Both places
  // that name the workspace must hold the new one: an old id in either could move the post back.
  const sent = JSON.parse(decodeText((await saving).postDataJSON().obfuscated_data))
  expect(sent).toMatchObject({ workspace_id: demoWorkspaces.life, workspace: { id: demoWorkspaces.life } })
  await expect(composer(page)).toBeHidden()
})

test('a scheduled post that comes out while it is corrected stays out, and its author reads so', async ({
  open,
  server,
  clock,
}) => {
  const page = await open('manager', '/posts')
  const content = '<p>Inventaire de janvier</p>'
  // The publication time lies within the two hours that the clock jumps further down, so the post
  // comes out while its composer is open.
  const data = { workspace: { id: demoWorkspaces.news }, content, postdated_at: '2027-06-16 11:00:00' }
  const { id } = (await (await page.request.post('/api/posts', { data })).json()).post
  await page.goto('/posts/scheduled')
  await page.locator('article', { hasText: 'Inventaire' }).getByRole('button', { name: 'Choisir une action' }).click()
  await page.getByRole('dialog').getByRole('button', { name: "Modifier l'actualité" }).click()
  await text(page).fill('Inventaire de février')
  const date = composer(page).getByRole('combobox', { name: /publication/ })
  // The author also postpones the post to 18 June. Once it is out this date must not be applied,
  // or a published post would be withdrawn.
  await date.fill('18/06/2027 09:00')
  await date.press('Enter')
  await clock.forward(2 * 3600_000)
  const save = composer(page).getByRole('button', { name: "Modifier l'actualité" })
  await save.click()
  await expect(page.getByText(/déjà parue/)).toBeVisible()
  // The first save stops to say that the post is already out. This one stores the text and leaves
  // no scheduled date.
  await save.click()
  await expect(page.getByText('Votre actualité a bien été mise à jour')).toBeVisible()
  expect(server.posts.all.get(id)).toMatchObject({ content: '<p>Inventaire de février</p>', postdated_at: null })
})

test('two managers of a workspace change its people and settings: whoever was removed stays out', async ({
  open,
  server,
}) => {
  const { all } = server.workspaces
  // Takes the addresses of two people from beyond the first twenty, so the test depends on the
  // order and size of the demo list.
  const [hugo, lea] = server.people.all
    .all()
    .slice(20)
    .map(({ email }) => email)
  const page = await open('manager', `/posts/category/1/workspace/${demoWorkspaces.voice}`)
  const other = await open('admin', '/posts')
  const store = (path: string, data: object) =>
    other.request.put(`/api/workspaces/${demoWorkspaces.voice}/${path}`, { data })
  const show = async (option: string) => {
    await getPlaceMenu(page).click()
    await page.getByRole('button', { name: option, exact: true }).click()
  }
  const save = () => page.getByRole('dialog').getByRole('button', { name: 'Valider' }).click()
  await store('rules', { writers: ['employee@demo.test', hugo] })

  await show('Gérer les participants')
  const writers = page.getByLabel('Contributeurs')
  // Waits until the stored writers are in the field: the next line appends to its value, and
  // reading it too early would lose them.
  await expect(writers).toHaveValue(new RegExp(hugo))
  await writers.fill(`${await writers.inputValue()}\n${lea}`)
  // Removes the first address while the open field still lists it. The save has to be understood
  // as adding the second address, not as restoring the whole list.
  await store('rules', { writers: ['employee@demo.test'] })
  await save()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  const mayWrite = (email: string) =>
    server.workspaces.ruleOf(all.get(demoWorkspaces.voice)!, server.people.byName(email)!).is_writable
  // The first address stays out although the field contained it, and the second gets in: false,
  // then true.
  expect([hugo, lea].map(mayWrite)).toEqual([false, true])

  await show('Modifier le data feed')
  await page.getByLabel('Nom du data feed').fill('Boîte à idées')
  // The colleague changes another setting of the same record while the name is being edited, and
  // both must be stored.
  await store('owner', { only_writer_can_comment: true })
  await save()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  expect(all.get(demoWorkspaces.voice)).toMatchObject({ name: 'Boîte à idées', only_writer_can_comment: true })
})

test('a forgotten window takes back neither the profile nor what a folder is for', async ({ open, server }) => {
  const { all } = server.people
  const { id } = server.people.byName('manager@demo.test')!
  // Zero means that opening the panel has something to store, and it lets the poll below recognise
  // the write.
  all.update(id, { last_notification_id_viewed_from_panel: 0 })
  const page = await open('manager', '/posts')
  await expect(page.getByRole('main').getByRole('article').first()).toBeVisible()
  // The page loaded the profile before this change. Storing the last notification seen must not
  // send the old job along with it.
  all.update(id, { job: 'Directrice' })
  await page
    .getByRole('button', { name: /Notifications/ })
    .first()
    .click()
  // The write follows the click at its own pace. The job is compared only after it has arrived,
  // since an earlier look would prove nothing.
  await expect.poll(() => all.get(id)!.last_notification_id_viewed_from_panel).toBeTruthy()
  expect(all.get(id)!.job).toBe('Directrice')

  const folder = server.workspaces.folders.find(({ workspaceId }) => workspaceId === 11)!
  await page.goto('/folders/category/3/workspace/11')
  const menu = page.getByRole('button', { name: `Choisir une action : ${folder.name}` })
  // The folder must be on screen before its description changes, so that the page renames it from
  // an older copy.
  await expect(menu).toBeVisible()
  await page.request.put(`/api/folders/${folder.id}`, { data: { description: 'Pour les serres' } })
  await menu.click()
  await page.getByRole('button', { name: 'Renommer le dossier' }).click()
  await page.getByPlaceholder('Nom du dossier').fill('Sous les serres')
  await page.getByRole('button', { name: 'Modifier', exact: true }).click()
  await expect(page.getByText('Votre dossier a bien été mis à jour')).toBeVisible()
  expect(server.workspaces.folders.get(folder.id)).toMatchObject({
    name: 'Sous les serres',
    description: 'Pour les serres',
  })
})

/** The line breaks when the window is about to write there: that never arrives. Until then it can read. */
async function breakBefore(page: Page, address: string) {
  // Stays true once set: the first POST to the address is aborted, and so is each later call under
  // /api/, whatever its method. With 'text/configs', reading /api/text/configs still works until
  // something is posted there.
  let isCut = false
  const find = (url: URL) => url.pathname.startsWith('/api/')
  await page.route(find, (route) => {
    const request = route.request()
    isCut ||= request.method() === 'POST' && new URL(request.url()).pathname === `/api/${address}`
    return isCut ? route.abort('internetdisconnected') : route.fallback()
  })
  // The caller awaits isCut before changing the store, which places that change between the failed
  // write and its repetition. Restoring passes the same function again, because Playwright finds
  // the route to remove by it.
  return { isCut: () => expect.poll(() => isCut).toBe(true), restore: () => page.unroute(find) }
}

test.describe('where the server knows ids of writes', () => {
  test.use({ habit: 'ids' })

  test('a save that the line has held up keeps what a colleague has stored meanwhile', async ({ open, server }) => {
    const page = await open('admin', '/admin/translations')
    const { settings } = server
    const name = 'CUSTOM_TRANSLATIONS'
    await page.getByRole('searchbox').fill('SEARCH_TAB_ACTUALITY')
    await page.getByRole('button', { name: 'Modifier' }).click()
    await page.getByRole('textbox', { name: 'SEARCH_TAB_ACTUALITY' }).fill('Nouvelles')
    let line = await breakBefore(page, 'text/configs')
    await page.getByRole('button', { name: 'Sauvegarder' }).click()
    await line.isCut()
    // Adds Italian next to whatever is stored, as a colleague would while the French text is still
    // held up.
    settings.setText(name, { ...settings.json(name, {}), it: { DIALOG_YES: 'Certo' } })
    await line.restore()
    // Nobody clicks again after the line is back: the page repeats the save by itself, and it must
    // add the French text without dropping the Italian one.
    await expect(page.getByText('Les textes ont bien été enregistrés.')).toBeVisible()
    expect(settings.json(name, {})).toMatchObject({
      fr: { SEARCH_TAB_ACTUALITY: 'Nouvelles' },
      it: { DIALOG_YES: 'Certo' },
    })

    const brands = server.store.collection<Brand & { id: number }>('brands')
    const { id, name: brand } = brands.all()[0]
    await page.goto('/admin/brands')
    await page
      .getByRole('row', { name: brand! })
      .getByRole('button', { name: /^Modifier/ })
      .click()
    const dialog = page.getByRole('dialog')
    await dialog.getByLabel("Secteur d'activité").fill('Jardinage')
    line = await breakBefore(page, 'brands')
    await dialog.getByRole('button', { name: 'Sauvegarder' }).click()
    await line.isCut()
    // The industry clashes with the one typed in the window, while the description was changed by
    // the colleague alone.
    brands.update(id, { industry: 'Bricolage', description: 'Depuis 1950' })
    await line.restore()
    // The s flag lets the dots run across line breaks. The field's name comes first, then the
    // user's value, then the colleague's.
    await expect(conflict(page)).toContainText(/Secteur d'activité.*Jardinage.*Bricolage/s)
    await conflict(page).getByRole('button', { name: 'Garder ma version' }).click()
    await expect(dialog).toHaveCount(0)
    // Keeping one's own version settles the industry only; the colleague's description must
    // survive that choice.
    expect(brands.get(id)).toMatchObject({ industry: 'Jardinage', description: 'Depuis 1950' })
  })
})

test('what a colleague deletes while somebody changes it is stored as a new record, with all that it had', async ({
  open,
  server,
}) => {
  const { campaigns, sharedDocuments: space, workspaces } = server
  const admin = await open('admin', '/admin/tree?cId=2')
  const page = await open('manager', '/posts')
  // Checks the answer too, because a deletion that failed would leave an ordinary save to test.
  const remove = async (from: Page, path: string) => expect((await from.request.delete(`/api/${path}`)).ok()).toBe(true)
  // Confirms the notice that the record is gone. It has to be called after each save that meets
  // this notice, so a save that is repeated needs it again.
  const storeAsNew = async (from: Page) => {
    await expect(from.getByText("Un collègue l'a supprimé entre-temps")).toBeVisible()
    await from.getByRole('button', { name: 'Enregistrer', exact: true }).click()
  }

  const binder = space.articles.find(({ title }) => title === 'Prendre la parole en ligne')!
  // A folder goes with the one around it: it can be stored in another one.
  const outer = space.categories.find(({ name }) => name === 'Collection de visuels')!
  await admin.goto(`/shared/documents/${outer.id}`)
  await admin.getByRole('button', { name: /^Modifier.*Jardin et extérieur/ }).click()
  const folder = admin.getByRole('dialog').first()
  await folder.getByLabel('Nom').fill('Jardin et terrasse')
  await remove(page, `shared/documents/categories/${outer.id}`)
  await folder.getByRole('button', { name: 'Sauvegarder' }).click()
  await storeAsNew(admin)
  // Storing it as new cannot work yet, since the parent was deleted as well. The typed name stays
  // in the window while another parent is chosen, and the second save has to be confirmed anew.
  await expect(admin.getByText(/Le dossier qui le contient n'existe plus/)).toBeVisible()
  await folder.getByLabel('Dossier parent').selectOption('Marque et communication')
  await folder.getByRole('button', { name: 'Sauvegarder' }).click()
  await storeAsNew(admin)
  await expect(folder).toHaveCount(0)
  const parentId = space.categories.find(({ name }) => name === 'Marque et communication')!.id
  expect(space.categories.find(({ name }) => name === 'Jardin et terrasse')).toMatchObject({ parentId })
  // Opens the tree while the workspace edited at the end of this test still exists.
  await admin.goto('/admin/tree?cId=2')

  const filesOf = ({ id }: typeof binder) => space.resourcesOf({ id } as typeof binder).map((each) => each.attachmentId)
  // Read before the binder is deleted. The new record is looked up by its title further down, and
  // its attachments must be the same ones in the same order.
  const files = filesOf(binder)
  await page.goto(`/shared/documents/${binder.categoryId}/article/${binder.id}`)
  await page.getByRole('button', { name: 'Modifier le classeur' }).click()
  await page.getByRole('dialog').getByRole('textbox').first().fill('Parler en ligne')
  await remove(admin, `shared/documents/articles/${binder.id}`)
  await page.getByRole('dialog').getByRole('button', { name: 'Sauvegarder' }).click()
  await storeAsNew(page)
  await expect(page.getByRole('dialog')).toHaveCount(0)
  expect(filesOf(space.articles.find(({ title }) => title === 'Parler en ligne')!)).toEqual(files)

  const campaign = campaigns.all.find(({ title }) => title.startsWith('Connaissez-vous'))!
  await page.goto(`/dashboard/campaigns/create?type=product&id=${campaign.id}`)
  await page.getByLabel('Titre de la campagne').fill('Jardin serein')
  // Deleted after the title is typed but before the move to the settings step, so the form must
  // carry the whole campaign through to the save.
  await remove(admin, `campaign/${campaign.id}`)
  await page.getByRole('button', { name: 'Paramétrage' }).click()
  await page.getByRole('button', { name: 'Sauvegarder les modifications' }).click()
  await storeAsNew(page)
  await expect(page.getByRole('article').filter({ hasText: 'Jardin serein' })).toBeVisible()
  const { documentIds, questions } = campaigns.all.find(({ title }) => title === 'Jardin serein')!
  // Only the title was edited. Documents and questions can be on the new record only if the save
  // sent them along.
  expect([documentIds, questions?.length]).toEqual([campaign.documentIds, campaign.questions?.length])

  const workspace = workspaces.all.find(({ name }) => name.startsWith('Travaux'))!
  const labels = (id: number) => workspaces.statusesOf(id).map(({ label }) => label)
  // Taken before the deletion, to be compared with the statuses of the new workspace.
  const statuses = labels(workspace.id)
  // Evaluated afresh at each use. The new name, 'Pannes et travaux', does not start with
  // 'Travaux', so a count of zero later means the old row is gone.
  const row = admin.getByRole('listitem').filter({ has: admin.getByText(/^Travaux/) })
  // Where list items are nested, an outer one contains the text too; the last match is the
  // innermost.
  await row.last().getByRole('button', { name: 'Modifier' }).first().click()
  await admin.getByRole('dialog').getByRole('textbox').first().fill('Pannes et travaux')
  await remove(admin, `workspaces/${workspace.id}`)
  await admin.getByRole('dialog').getByRole('button', { name: 'Valider' }).click()
  // The window must say what cannot be brought back before the workspace is stored as new. Its
  // statuses and form, compared below, do come along.
  await expect(admin.getByText(/Ses abonnés.* ne reviendront pas/)).toBeVisible()
  await storeAsNew(admin)
  await expect(row).toHaveCount(0)
  const stored = workspaces.all.find(({ name }) => name === 'Pannes et travaux')!
  expect([labels(stored.id), stored.formId]).toEqual([statuses, workspace.formId])
})
