/*
 * These journeys change who has access and check what becomes of older content: messages,
 * articles, answers, folders and campaigns. A test prepares records through `server`, makes the
 * change in the pages of an administrator or a manager, and reads the outcome from the server's
 * objects, from another person's page or from the form itself. They lean on the demo records, so a
 * `find` followed by `!` needs a matching record there. Where a right is meant to open, it is
 * often checked as closed first, so that the result can only come from the change.
 */
import type { Page } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import { allAnswers } from '../server/records/postAnswers'
import type { Post } from '../server/records/posts'
import { emailOf, expect, test } from './fixtures'

/**
 * A name given as a string matches any part of a button's name, whatever its case, so 'Activer'
 * also fits "Activer l'utilisateur". Pass the row or dialog as `place` where names overlap.
 */
const press = (place: Pick<Page, 'getByRole'>, name: string | RegExp) => place.getByRole('button', { name }).click()
/** It stands beside whatever opens something older to others, and no question follows. */
const covered = "L'accès vaut aussi pour ce qui a été écrit jusqu'ici."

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
    // Returns only once the server holds the message, so what follows, such as closing the
    // account, surely comes after it.
    const write = async (content: string) => {
      await colleague.getByRole('textbox', { name: 'Taper un message' }).fill(content)
      await colleague.keyboard.press('Enter')
      await expect.poll(() => chat.messages.find((message) => message.content === content)).toBeTruthy()
    }
    await write('Avant son départ')
    // The colleague's page must be connected before the account closes, because the line about it
    // has to appear in a log that is already open.
    await expect.poll(() => live.isConnected(employee.id)).toBe(true)
    people.close(manager)
    await expect(log.getByText('ne lit plus cette discussion')).toBeVisible()
    // Written while the manager's account is closed, this is the one message that must stay hidden
    // from them later.
    await write('Entre nous deux')

    const page = await open('admin', '/admin/users?onlyDisabled=true')
    // The list of people may be drawn as a table or as a list, and either form is accepted.
    const row = page.getByRole('row').or(page.getByRole('listitem')).filter({ hasText: manager.full_name })
    await press(row, "Activer l'utilisateur")
    const question = page.getByRole('dialog', { name: 'Activer cet utilisateur' })
    await expect(question).toContainText(covered)
    await press(question, 'Activer')
    await expect.poll(() => people.all.get(manager.id)!.enabled).toBe(true)
    await expect(log.getByText('lit maintenant cette discussion')).toBeVisible()

    const back = await open('manager', `/channels/${channel.id}`)
    await expect(back.getByRole('log').getByText('Avant son départ')).toBeVisible()
    // The older message is awaited first, so this zero is read from a log that has loaded.
    await expect(back.getByText('Entre nous deux')).toHaveCount(0)
  })
})

test('the account’s form says once that access covers what is older, and asks nothing', async ({
  open,
  server: { blog, organisation, people },
}) => {
  const group = organisation.saveUnit({ name: 'Atelier' } as never)!
  const article = blog.articles.find(({ isPublic, unitIds }) => !isPublic && !unitIds.length)!
  // The article starts without a group and is tied to the new one, so joining that group in the
  // form is what should open it.
  blog.articles.update(article.id, { unitIds: [group.id] })
  const { id, roles } = people.byName('mehdi.haddad@orival.test')!
  // The role is taken away so that ticking it below is a real change.
  people.all.update(id, { roles: roles.filter((role) => role !== 'ROLE_INTERNAL') })
  const page = await open('admin', '/admin/users?search=mehdi.haddad')
  const dialog = page.getByRole('dialog', { name: 'Créer ou éditer un utilisateur' })
  await press(page, "Modifier l'utilisateur")
  // Both the group and the roles can open older content, yet the sentence may stand in the form
  // only once.
  await expect(dialog.getByText(covered)).toHaveCount(1)
  await dialog.getByRole('combobox', { name: /groupe/i }).fill('Atelier')
  await page.getByRole('option', { name: 'Atelier' }).click()
  for (const role of ['Utilisateurs internes', 'Quorvel Voice'])
    await page.getByRole('checkbox', { name: role, exact: true }).last().check()
  await press(dialog, 'Enregistrer')
  await expect(dialog).toHaveCount(0)
  // The two boxes ticked above are stored as these roles. Others that the person already had may
  // remain.
  expect(people.all.get(id)!.roles).toEqual(expect.arrayContaining(['ROLE_INTERNAL', 'ROLE_SUPER_SURVEY']))
  // The person is fetched again, so that the check uses the saved roles and groups.
  expect(blog.mayRead(article, people.all.get(id)!)).toBe(true)
})

test('a form says that answers given before open too, and a deletion what it may open', async ({
  open,
  server: { blog, organisation, people, workspaces, posts },
}) => {
  const visits = workspaces.all.get(demoWorkspaces.visits)!
  const { id: fieldId } = workspaces
    .form(visits.formId)!
    .workspace_form_inputs.find(({ label }) => label === 'Adresse pour le suivi')!
  const reader = people.byName(emailOf('employee'))!
  // The post must hold an answer to this field and come from someone else, so that the reader's
  // own authorship does not blur the result.
  const isHidden = (post: Post) =>
    post.userId !== reader.id && allAnswers(post).some(({ inputId }) => inputId === fieldId)
  const post = posts.all.find((one) => one.workspaceId === visits.id && posts.mayRead(one, reader) && isHidden(one))!
  const page = await open('admin', `/admin/forms/edit/${visits.formId}`)
  await press(page, 'Modifier Adresse pour le suivi')
  const hidden = page.getByRole('checkbox', { name: /publiée\s*Vaut aussi pour les réponses déjà données/ })
  const isOpen = () => posts.answersFor(post, reader).some(({ inputId }) => inputId === fieldId)
  // The answer has to be closed at this point, or finding it open after saving would prove
  // nothing.
  expect(isOpen()).toBe(false)
  await hidden.uncheck()
  await press(page, 'Sauvegarder les champs')
  await expect(page.getByText(/a été sauvegardé/)).toBeVisible()
  // The same post and reader are asked again, with no new answer given in between, so this shows
  // that the change reaches older answers.
  expect(isOpen()).toBe(true)
  const place = `/posts/category/${visits.categoryId}/workspace/${visits.id}`
  const colleague = await open('employee', `${place}/post/${post.id}`)
  await colleague.getByRole('tab', { name: 'Et ensuite' }).first().click()
  await expect(colleague.getByText('Adresse pour le suivi')).toBeVisible()

  const group = organisation.saveUnit({ name: 'Comité' } as never)!
  const category = blog.categories.find(({ name }) => name.fr === 'Potager')!
  blog.categories.update(category.id, { unitIds: [group.id] })
  const article = blog.everything(category.id).find(({ status }) => status === 'publish')!
  // The article is not public and its category belongs to a new group, so the reader is shut out
  // until the category goes.
  blog.articles.update(article.id, { isPublic: false })
  const mayRead = () => blog.mayRead(article, reader)
  await page.goto('/blog/admin?tab=categories')
  await press(page.getByRole('row', { name: /^Potager/ }), 'Supprimer')
  await expect(page.getByRole('dialog')).toContainText("pourrait s'ouvrir à tout le monde")
  // The dialog is open but not yet confirmed, so nothing may have changed.
  expect(mayRead()).toBe(false)
  await press(page.getByRole('dialog'), 'Supprimer')
  await expect.poll(mayRead).toBe(true)
})

test('folders and campaigns get other managers without a question', async ({
  open,
  server: { campaigns, people, sharedDocuments },
}) => {
  const folder = sharedDocuments.categories.find(({ name }) => name === 'Jardin et extérieur')!
  const page = await open('admin', `/shared/documents/${folder.parentId}`)
  // The button's name has more words between these two, hence the pattern.
  await press(page, /^Modifier.*Jardin et extérieur/)
  const dialog = page.getByRole('dialog', { name: 'Créer ou éditer un dossier' })
  await press(dialog, 'Afficher les options avancées')
  const managers = dialog.getByRole('combobox', { name: /^Gestionnaire/ })
  await expect(managers).toHaveAccessibleDescription(/même réservé à d'autres groupes/)
  const groups = dialog.getByRole('combobox', { name: /^Groupes/ })
  await expect(groups).toHaveAccessibleDescription(/^Le contenu sans groupe propre suit ce choix/)
  await managers.fill('Haddad')
  await page.getByRole('option', { name: /Mehdi Haddad/ }).click()
  await press(dialog, 'Sauvegarder')
  await expect(dialog).toHaveCount(0)

  // The survey must already have answers, since the notice below speaks of what was written
  // before.
  const survey = campaigns.all.find((one) => one.type === 'survey' && campaigns.submitsOf(one.id).length > 0)!
  const author = people.all.get(survey.ownerId)!
  people.all.update(author.id, { roles: [...author.roles, 'ROLE_SURVEY'] })
  const manager = await open('manager', `/dashboard/campaigns/create?type=survey&id=${survey.id}`)
  await press(manager, 'Étape suivante')
  await press(manager, 'Étape suivante')
  await manager.getByLabel('Choisir des personnes en charge').check()
  const delegates = manager.getByRole('combobox', { name: /^Personnes chargées/ })
  await expect(delegates).toHaveAccessibleDescription(covered)
  await delegates.fill('Haddad')
  await manager.getByRole('option', { name: /Mehdi Haddad/ }).click()
  await press(manager, 'Sauvegarder les modifications')
  // The poll reads the same `survey` object each time, so it relies on the store updating that
  // record in place. The list must hold exactly this one person.
  await expect.poll(() => survey.assistantIds).toEqual([people.byName('mehdi.haddad@orival.test')!.id])
})
