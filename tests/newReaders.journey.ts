import type { Locator, Page } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import { allAnswers } from '../server/records/postAnswers'
import type { Post } from '../server/records/posts'
import { emailOf, expect, test } from './fixtures'

const press = (place: Pick<Page, 'getByRole'>, name: string | RegExp) => place.getByRole('button', { name }).click()
const questionOf = (page: Page) => page.getByRole('dialog', { name: "Ouvrir à d'autres ce qui existe déjà ?" })
const expectShown = (question: Locator, readers: string, things: string) =>
  expect(question).toContainText(new RegExp(`Nouveaux lecteurs\\s: ${readers}\\s*${things}`))

test.describe('where the server tells who comes and goes', () => {
  test.use({ habit: 'local' })

  test('whoever opens an account again reads what comes back, and others keep what they wrote meanwhile', async ({
    open,
    server: { people, chat, live },
  }) => {
    const [employee, manager] = (['employee', 'manager'] as const).map((who) => people.byName(emailOf(who))!)
    const channel = chat.create(employee, [manager.id, people.byName(emailOf('admin'))!.id], 'Budget')
    const colleague = await open('employee', `/channels/${channel.id}`)
    const log = colleague.getByRole('log')
    const write = async (content: string) => {
      await colleague.getByRole('textbox', { name: 'Taper un message' }).fill(content)
      await colleague.keyboard.press('Enter')
      await expect.poll(() => chat.messages.find((message) => message.content === content)).toBeTruthy()
    }
    await write('Avant son départ')
    await expect.poll(() => live.isConnected(employee.id)).toBe(true)
    people.close(manager)
    await expect(log.getByText('ne lit plus cette discussion')).toBeVisible()
    await write('Entre nous deux')

    const page = await open('admin', '/admin/users?onlyDisabled=true')
    const row = page.getByRole('row').or(page.getByRole('listitem')).filter({ hasText: manager.full_name })
    await press(row, "Activer l'utilisateur")
    const question = page.getByRole('dialog', { name: 'Activer cet utilisateur' })
    await expectShown(question, manager.full_name, 'Data feeds\\s: Comité Orival 2030')
    await press(question, 'Activer')
    await expect.poll(() => people.all.get(manager.id)!.enabled).toBe(true)
    await expect(log.getByText('lit maintenant cette discussion')).toBeVisible()

    const back = await open('manager', `/channels/${channel.id}`)
    await expect(back.getByRole('log').getByText('Avant son départ')).toBeVisible()
    await expect(back.getByText('Entre nous deux')).toHaveCount(0)
  })
})

test('a successor gets the account of a colleague only after a question, who marries without one', async ({
  open,
  server: { people },
}) => {
  const { id } = people.byName('mehdi.haddad@orival.test')!
  const page = await open('admin', '/admin/users?search=mehdi.haddad')
  const dialog = page.getByRole('dialog', { name: 'Créer ou éditer un utilisateur' })
  async function rename(first: string, last: string, email: string) {
    await press(page, "Modifier l'utilisateur")
    await dialog.getByLabel('Prénom').fill(first)
    await dialog.getByRole('textbox', { name: /^Nom/ }).fill(last)
    await dialog.getByLabel('Adresse email').fill(email)
    await press(dialog, 'Enregistrer')
  }
  await rename('Mehdi', 'Roussel', 'mehdi.roussel@orival.test')
  await expect(dialog).toHaveCount(0)
  await rename('Nora', 'Petit', 'nora.petit@orival.test')
  await expectShown(questionOf(page), 'Nora Petit', '.*Discussions\\s: toutes celles de Mehdi Roussel')
  expect(people.all.get(id)!.last_name).toBe('Roussel')
  await press(questionOf(page), 'Confirmer')
  await expect.poll(() => people.all.get(id)!.last_name).toBe('Petit')
})

test('answers and articles that were kept from colleagues open to them only after a question', async ({
  open,
  server: { blog, organisation, people, workspaces, posts },
}) => {
  const visits = workspaces.all.get(demoWorkspaces.visits)!
  const { id: fieldId } = workspaces
    .form(visits.formId)!
    .workspace_form_inputs.find(({ label }) => label === 'Adresse pour le suivi')!
  const reader = people.byName(emailOf('employee'))!
  const isHidden = (post: Post) =>
    post.userId !== reader.id && allAnswers(post).some(({ inputId }) => inputId === fieldId)
  const post = posts.all.find((one) => one.workspaceId === visits.id && posts.mayRead(one, reader) && isHidden(one))!
  const page = await open('admin', `/admin/forms/edit/${visits.formId}`)
  await press(page, 'Modifier Adresse pour le suivi')
  await page.getByLabel("Masquer le champ une fois l'actualité publiée", { exact: true }).uncheck()
  await press(page, 'Sauvegarder les champs')
  await expectShown(questionOf(page), 'Abonnés à Visites de magasin', 'Réponses\\s: Adresse pour le suivi')
  const isOpen = () => posts.answersFor(post, reader).some(({ inputId }) => inputId === fieldId)
  expect(isOpen()).toBe(false)
  await press(questionOf(page), 'Confirmer')
  await expect(page.getByText(/a été sauvegardé/)).toBeVisible()
  expect(isOpen()).toBe(true)
  const place = `/posts/category/${visits.categoryId}/workspace/${visits.id}`
  const colleague = await open('employee', `${place}/post/${post.id}`)
  await colleague.getByRole('tab', { name: 'Et ensuite' }).first().click()
  await expect(colleague.getByText('Adresse pour le suivi')).toBeVisible()

  const group = organisation.saveUnit({ name: 'Comité' } as never)!
  const category = blog.categories.find(({ name }) => name.fr === 'Potager')!
  blog.categories.update(category.id, { unitIds: [group.id] })
  const article = blog.everything(category.id).find(({ status }) => status === 'publish')!
  blog.articles.update(article.id, { isPublic: false })
  const mayRead = () => blog.mayRead(article, reader)
  await page.goto('/blog/admin?tab=categories')
  await press(page.getByRole('row', { name: /^Potager/ }), 'Supprimer')
  await expectShown(page.getByRole('dialog'), 'Tout le monde', `Articles\\s: .*${article.contents[0].title}`)
  expect(mayRead()).toBe(false)
  await press(page.getByRole('dialog'), 'Supprimer')
  await expect.poll(mayRead).toBe(true)
})

test('whoever adds somebody to a user group reads what is kept for its members', async ({
  open,
  server: { blog, organisation, people, workspaces },
}) => {
  const group = organisation.saveUnit({ name: 'Atelier' } as never)!
  const article = blog.articles.find(({ isPublic, unitIds }) => !isPublic && !unitIds.length)!
  blog.articles.update(article.id, { unitIds: [group.id] })
  workspaces.all.update(demoWorkspaces.committee, {
    is_secret: false,
    subscription_management_read_by_user: true,
    subscription_management_read_by_user_ous: [{ id: group.id, name: group.name }],
  })
  const page = await open('admin', '/admin/organizational-units')
  const row = page.getByRole('row', { name: /Atelier/ })
  const dialog = page.getByRole('dialog', { name: /groupe/ })
  const save = () => press(dialog, 'Sauvegarder')
  await press(row, 'Modifier')
  await dialog.getByLabel('Nom').fill('Atelier vélo')
  await save()
  await expect(dialog).toHaveCount(0) // nobody comes: nothing is asked
  await press(row, 'Modifier')
  await dialog.getByLabel(/^Utilisateurs à ajouter/).fill(emailOf('employee'))
  await save()
  const articles = `Articles\\s: ${article.contents[0].title}`
  await expectShown(questionOf(page), emailOf('employee'), `Data feeds\\s: Comité Orival 2030\\s*${articles}`)
  const mayRead = () => blog.mayRead(article, people.byName(emailOf('employee'))!)
  expect(mayRead()).toBe(false)
  await press(questionOf(page), 'Confirmer')
  await expect.poll(mayRead).toBe(true)

  await expect(dialog).toHaveCount(0)
  await press(row, 'Modifier')
  await dialog.getByLabel(/^Utilisateurs à ajouter/).fill(emailOf('employee').toUpperCase())
  await save()
  await expect(dialog).toHaveCount(0) // the same person

  // Whoever reads the data feed already isn't named as its new reader.
  const { full_name: name } = people.byName(emailOf('manager'))!
  await page.goto(`/admin/users?search=${name}`)
  await press(page, "Modifier l'utilisateur")
  const account = page.getByRole('dialog', { name: 'Créer ou éditer un utilisateur' })
  await account.getByRole('combobox', { name: /groupe/i }).fill('Atelier')
  await page.getByRole('option', { name: 'Atelier vélo' }).click()
  await press(account, 'Enregistrer')
  await expectShown(questionOf(page), name, articles)
})

test('what was kept from others stays so when it moves, unless somebody says that it may open', async ({
  open,
  server: { organisation, posts, sharedDocuments, workspaces },
}) => {
  const page = await open('admin', '/admin/tree?cId=2')
  await press(page, 'Déplacer des actualités')
  const move = page.getByRole('dialog', { name: 'Déplacer des actualités' })
  for (const [label, name] of [
    ['Data feed source', 'Visites de magasin'],
    ['Data feed de destination', 'Travaux et incidents'],
  ]) {
    await move.getByLabel(label).click()
    await page.getByRole('listbox').getByRole('option', { name }).click()
  }
  const post = posts.all.find(({ workspaceId }) => workspaceId === demoWorkspaces.visits)!
  await move.getByLabel('Liste des IDs à déplacer').fill(`${post.id}`)
  const { id } = workspaces.form(3)!.workspace_form_inputs.find(({ label }) => label === 'Adresse pour le suivi')!
  await move.getByLabel(/^Description/).selectOption(`Adresse pour le suivi / email (ID: ${id})`)
  await press(move, 'Déplacer les actualités')
  await expectShown(questionOf(page), 'Abonnés à Travaux et incidents', 'Réponses\\s: Adresse pour le suivi')
  expect(post.workspaceId).toBe(demoWorkspaces.visits)

  const group = organisation.saveUnit({ name: 'Direction' } as never)!
  const folder = sharedDocuments.categories.find(({ name }) => name === 'Jardin et extérieur')!
  sharedDocuments.categories.update(folder.id, { unitIds: [group.id] })
  await page.goto(`/shared/documents/${folder.parentId}`)
  await press(page, /^Modifier.*Jardin et extérieur/)
  const dialog = page.getByRole('dialog', { name: 'Créer ou éditer un dossier' })
  await press(dialog, 'Afficher les options avancées')
  await dialog.getByLabel('Dossier parent').selectOption('Vendre et accueillir')
  await press(dialog, 'Sauvegarder')
  await expectShown(questionOf(page), 'Siège, Réseau des magasins', 'Dossiers\\s: Jardin et extérieur')
  expect(sharedDocuments.categories.get(folder.id)!.unitIds).toEqual([group.id])
})

test('whoever comes to supervise campaigns, or is put in charge of one, reads older answers only after a question', async ({
  open,
  server: { campaigns, people },
}) => {
  const page = await open('admin', '/admin/users?search=mehdi.haddad')
  const dialog = page.getByRole('dialog', { name: 'Créer ou éditer un utilisateur' })
  const { id } = people.byName('mehdi.haddad@orival.test')!
  async function tick(place: number) {
    await press(page, "Modifier l'utilisateur")
    await dialog.getByRole('checkbox', { name: 'Quorvel Voice', exact: true }).nth(place).check()
    await press(dialog, 'Enregistrer')
  }
  await tick(0) // their own campaigns
  await expect(dialog).toHaveCount(0)
  await tick(1)
  await expectShown(questionOf(page), 'Mehdi Haddad', 'Réponses\\s: Quorvel Voice')
  expect(people.all.get(id)!.roles).not.toContain('ROLE_SUPER_SURVEY')
  await press(questionOf(page), 'Confirmer')
  await expect.poll(() => people.all.get(id)!.roles).toContain('ROLE_SUPER_SURVEY')

  const survey = campaigns.all.find((one) => one.type === 'survey' && campaigns.submitsOf(one.id).length > 0)!
  const author = people.all.get(survey.ownerId)!
  people.all.update(author.id, { roles: [...author.roles, 'ROLE_SURVEY'] })
  const manager = await open('manager', `/dashboard/campaigns/create?type=survey&id=${survey.id}`)
  await press(manager, 'Étape suivante')
  await press(manager, 'Étape suivante')
  await manager.getByLabel('Choisir des personnes en charge').check()
  await manager.getByRole('combobox', { name: /^Personnes chargées/ }).fill('Haddad')
  await manager.getByRole('option', { name: /Mehdi Haddad/ }).click()
  await press(manager, 'Sauvegarder les modifications')
  await expectShown(questionOf(manager), 'Mehdi Haddad', `Réponses\\s: ${survey.title}`)
  expect(survey.assistantIds ?? []).toEqual([])
  await press(questionOf(manager), 'Confirmer')
  await expect.poll(() => survey.assistantIds).toEqual([id])
})

test('the question before a staff list is taken in says what its levels open', async ({ open, server }) => {
  const { organisation } = server
  const page = await open('admin', '/admin/import-employees')
  async function upload() {
    const chooser = page.waitForEvent('filechooser')
    await press(page, /^Importer des salariés/)
    await (await chooser).setFiles('server/demo/imports/saisonniers-mars.csv')
    await press(page, 'Valider')
  }
  const question = page.getByRole('dialog', { name: "Confirmer l'import ?" })
  await upload()
  await expect(question).toContainText('salarié(s) actif(s)')
  await expect(question).not.toContainText('Nouveaux lecteurs')
  await press(question, 'Annuler')

  const store = organisation.levels.find(({ index }) => index === 2)!
  const rights = [{ workspaceId: demoWorkspaces.committee, is_readable: true }]
  organisation.levelRules.insert({ name: 'Comité', enable: true, levels: [store.id], rights } as never)
  await upload()
  await expectShown(
    question,
    'salariés qui reçoivent un autre level \\(Magasin.*\\), chacun selon le sien',
    'Data feeds\\s: Comité',
  )
})
