import type { Page } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import type { RunningServer } from '../server/app'
import { idOf } from '../server/records/campaigns'
import { Sponsorship } from '../server/records/sponsorship'
import { expect, holdBack, loseAnswer, test, type Who } from './fixtures'

// The server has done what somebody asked for, but its answer never came: they press again.

const feed = (name: keyof typeof demoWorkspaces) => `/posts/category/3/workspace/${demoWorkspaces[name]}`
const composer = (page: Page) => page.getByRole('dialog', { name: /votre actualité|Publier une/ })
const startWriting = (page: Page) => page.locator('button', { has: page.locator('.invitation') }).click()
const write = (page: Page, text: string) => composer(page).getByRole('textbox', { name: 'Exprimez-vous !' }).fill(text)
const publish = (page: Page) => composer(page).getByRole('button', { name: 'Publier', exact: true }).click()

test('a post that is slow to arrive is there once: taken up again, it waits, and changed words replace it', async ({
  open,
  server,
}) => {
  const page = await open('employee', feed('garden'))
  const findPosts = (words: string) => server.posts.all.filter(({ content }) => content?.includes(words) ?? false)
  const takeUp = async () => {
    await startWriting(page)
    await page.getByRole('button', { name: 'Reprendre le brouillon' }).click()
  }

  for (const [second, button, count] of [
    ['Les crocus sortent', null, 1],
    ['Les crocus sortent enfin', 'Remplacer', 1],
    ['Les crocus sortent partout', 'Envoyer en plus', 2],
  ] as const) {
    await startWriting(page)
    await write(page, 'Les crocus sortent')
    const letArrive = await holdBack(page, /\/api\/posts(\?|$)/)
    await publish(page)
    await composer(page).getByRole('button', { name: 'Fermer' }).click()
    await takeUp()
    await write(page, second)
    await publish(page)
    letArrive()
    if (button) await page.getByRole('button', { name: button }).click()
    await expect(composer(page)).toBeHidden()
    expect(findPosts('Les crocus sortent')).toHaveLength(count)
    expect(findPosts(second)).toHaveLength(1)
    for (const { id } of findPosts('Les crocus sortent')) server.posts.all.remove(id)
  }
})

test('a post that arrives while its draft is taken up again is there once', async ({ open, server }) => {
  const page = await open('employee', feed('garden'))
  const findPosts = () => server.posts.all.filter(({ content }) => content?.includes('Les crocus sortent') ?? false)
  const takeUp = () => page.getByRole('button', { name: 'Reprendre le brouillon' }).click()
  const startAgain = async () => {
    await startWriting(page)
    await write(page, 'Les crocus sortent')
    const letArrive = await holdBack(page, /\/api\/posts(\?|$)/)
    await publish(page)
    await composer(page).getByRole('button', { name: 'Fermer' }).click()
    await startWriting(page)
    return async () => {
      letArrive()
      await expect.poll(() => findPosts().length).toBe(1)
      await page.waitForFunction(() => localStorage.getItem('quorvel.unanswered') === '{}')
      await page.unroute(/\/api\/posts(\?|$)/)
    }
  }

  const arriveLate = await startAgain()
  await takeUp()
  await arriveLate()
  await publish(page)
  await expect(composer(page)).toBeHidden()
  expect(findPosts()).toHaveLength(1)

  for (const { id } of findPosts()) server.posts.all.remove(id)
  const arriveEarly = await startAgain()
  await page.getByText('Reprendre votre brouillon ?').waitFor()
  await arriveEarly()
  await takeUp()
  await expect(page.getByText('Votre premier envoi est bien arrivé')).toBeVisible()
  await expect(composer(page).getByRole('textbox', { name: 'Exprimez-vous !' })).toHaveText('')
  expect(findPosts()).toHaveLength(1)
})

test('a post that has arrived is no draft after a reload, and the same words are another post', async ({
  open,
  server,
}) => {
  const page = await open('employee', feed('garden'))
  const findPosts = () => server.posts.all.filter(({ content }) => content?.includes('Premier semis') ?? false)
  page.on('dialog', (dialog) => dialog.accept())
  await startWriting(page)
  await page.waitForLoadState('networkidle') // the editor itself writes the text in its own way, once it has come
  await write(page, 'Premier semis')
  const line = await loseAnswer(page, 'POST', /\/posts$/)
  await publish(page)
  await line.isStored()
  await page.goto('about:blank') // it is closed before anybody knows
  await line.restore()
  await page.goto(feed('garden'))
  await startWriting(page)
  await expect(page.getByText('Votre premier envoi est bien arrivé')).toBeVisible()
  await expect(composer(page).getByRole('textbox', { name: 'Exprimez-vous !' })).toHaveText('')
  for (const { id } of findPosts()) server.posts.all.remove(id)
  await write(page, 'Premier semis')
  await publish(page)
  await expect(composer(page)).toBeHidden()
  expect(findPosts()).toHaveLength(1)
})

interface Kind {
  who: Who
  path: string | ((server: RunningServer) => string)
  address: RegExp
  method?: string
  /** Up to the last button. */
  fill: (page: Page) => Promise<unknown>
  send: (page: Page) => Promise<unknown>
  count: (server: RunningServer) => number
  /** Somebody takes back what was done. */
  undo: (server: RunningServer) => unknown
  /** The client can't find out by itself whether it has arrived. */
  needsIds?: true
  /** For a form that may have closed by itself: it does when the line is back at the first look for what was sent. */
  sendAgain?: (page: Page) => Promise<unknown>
  /** Its form closes by itself once a live event has told of it. */
  isTold?: true
}

const words = 'Rien qu’une fois'
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
const inDialog = (page: Page, name: string | RegExp) => page.getByRole('dialog').getByRole('button', { name })
const countIn = (name: string) => (server: RunningServer) =>
  server.store.collection<{ id: number }>(name).filter((record) => JSON.stringify(record).includes(words)).length
const removeFrom = (name: string) => (server: RunningServer) =>
  server.store.collection<{ id: number }>(name).removeWhere((record) => JSON.stringify(record).includes(words))

const comment = (path: Kind['path'], address: RegExp, who: Who = 'employee'): Kind => ({
  who,
  path,
  address,
  async fill(page) {
    const begin = button(page, 'Écrire un commentaire').first()
    const field = page.getByRole('textbox', { name: 'Écrire un commentaire' })
    await begin.or(field).first().waitFor()
    if (!(await field.isVisible())) await begin.click()
    await field.fill(words)
  },
  send: (page) => button(page, 'Envoyer').click(),
  sendAgain: (page) =>
    button(page, 'Envoyer')
      .click({ timeout: 3000 })
      .catch(() => {}),
  count: countIn('comments'),
  undo: removeFrom('comments'),
})

interface Reward {
  id: number
  reward: number
}

function findWork({ missions, people }: RunningServer) {
  const employee = people.byName('employee@demo.test')!
  const mission = missions.all.find(({ title }) => title === 'Vitrine de saison')!
  return { employee, mission, levelId: missions.levelOf(employee)!.id }
}

const kinds: Record<string, Kind> = {
  'a folder': {
    needsIds: true,
    who: 'admin',
    path: `/folders/category/3/workspace/${demoWorkspaces.garden}`,
    address: /\/folders$/,
    async fill(page) {
      await button(page, 'Créer un nouveau dossier').click()
      await page.getByPlaceholder('Nom du dossier').fill(words)
    },
    send: (page) => inDialog(page, 'Valider').click(),
    count: countIn('folders'),
    undo: removeFrom('folders'),
  },
  'a group': {
    needsIds: true,
    who: 'employee',
    path: '/channels',
    address: /\/channels$/,
    async fill(page) {
      await button(page, 'Créer une discussion').click()
      for (const name of ['Nicolas Ferrand', 'Chloé Barbier']) {
        await page.getByRole('dialog').getByRole('combobox').fill(name.slice(0, 6))
        await page.getByRole('dialog').getByRole('option', { name }).click()
      }
      await page.getByRole('textbox', { name: 'Nom du fil de discussion' }).fill(words)
    },
    send: (page) => inDialog(page, 'Valider').click(),
    count: countIn('channels'),
    undo: removeFrom('channels'),
  },
  'a suggestion': {
    needsIds: true,
    who: 'admin',
    path: '/posts',
    address: /\/posts$/,
    async fill(page) {
      await button(page, 'Suggérer une actualité').click()
      await page
        .getByRole('dialog')
        .getByRole('checkbox', { name: /Jardin et plantes/ })
        .check()
      await inDialog(page, 'Valider').click()
      await page.getByRole('dialog').getByRole('textbox').first().fill(words)
    },
    send: (page) => inDialog(page, /^Publier/).click(),
    count: countIn('posts'),
    undo: removeFrom('posts'),
  },
  'a notification to everybody': {
    needsIds: true,
    who: 'admin',
    path: '/admin/users',
    address: /\/users\/send\/notifications$/,
    async fill(page) {
      await button(page, 'Envoyer une notification').click()
      const dialog = page.getByRole('dialog')
      await dialog.getByLabel('Titre de la notification').fill(words)
      await dialog.getByLabel('Message de la notification').fill('Samedi')
      await dialog.getByRole('radio', { name: 'Tout le monde' }).check()
    },
    send: (page) => inDialog(page, 'Valider').click(),
    count: ({ notices, people }) =>
      notices.of(people.byName('employee@demo.test')!.id).filter(({ title }) => title === words).length,
    undo: removeFrom('notices'),
  },
  'a note about a lead': {
    needsIds: true,
    who: 'employee',
    path(server) {
      const { id } = server.people.byName('employee@demo.test')!
      return `/palvoren/lead?id=${new Sponsorship(server).leads.find(({ ownerId }) => ownerId === id)!.id}`
    },
    address: /\/sponsorship\/lead\/note$/,
    fill: (page) => page.getByLabel('Envoyer un note').fill(words),
    send: (page) => page.getByRole('button', { name: 'Envoyer', exact: true }).click(),
    count: (server) =>
      new Sponsorship(server).leads.all().flatMap(({ notes }) => notes.filter(({ content }) => content === words))
        .length,
    undo: (server) => new Sponsorship(server).leads.all().forEach((lead) => (lead.notes = [])),
  },
  'the booking of a slot': {
    who: 'employee',
    path: (server) => `/slots?track=${server.slots.tracks.find(({ isAutoBooking }) => !isAutoBooking)!.id}`,
    address: /\/booking$/,
    async fill(page) {
      await button(page, /^Réserver le créneau/)
        .first()
        .click()
      await page.getByRole('dialog').getByLabel('Titre').fill(words)
    },
    send: (page) => inDialog(page, 'Sauvegarder').click(),
    count: countIn('slots'),
    undo({ slots }) {
      const booked = slots.all.find(({ title }) => title === words)!
      slots.all.update(booked.id, { personId: null, title: null })
    },
  },
  'the verdict on a comment': {
    who: 'manager',
    path({ discussions, posts, workspaces, people }) {
      const manager = people.byName('manager@demo.test')!
      const known = discussions.comments.find(
        ({ kind, subjectId }) =>
          kind === 'post' && workspaces.mayManage(posts.workspaceOf(posts.all.get(subjectId)!), manager),
      )!
      discussions.comments.removeWhere((comment) => comment.waiting_for_review)
      discussions.comments.insert({ ...known, id: undefined, content: words, waiting_for_review: true })
      return '/posts/review?tab=comments'
    },
    address: /\/comments\/\d+\/publish$/,
    method: 'PUT',
    fill: (page) => page.waitForLoadState('networkidle'),
    send: (page) =>
      button(page, /^Publier/)
        .first()
        .click(),
    count: ({ discussions }) =>
      discussions.comments.filter((comment) => comment.content === words && !comment.waiting_for_review).length,
    undo: ({ discussions }) =>
      discussions.comments.all().forEach((comment) => (comment.waiting_for_review ||= comment.content === words)),
  },
  'a comment': { ...comment(feed('garden'), /\/posts\/comments$/), isTold: true },
  'a comment on an article': {
    ...comment(
      ({ blog }) =>
        `/blog/${blog.articles.find(({ contents }) => contents[0].title.startsWith('Trois couleurs'))!.id}/x`,
      /\/blog-article\/comments$/,
    ),
    isTold: true,
  },
  'a comment on a campaign': comment('/campaigns/survey/running', /\/campaigns\/comments$/),
  'a comment on what a colleague has handed in': comment(
    ({ campaigns }) =>
      `/dashboard/activities/home/view/${idOf(campaigns.submits.filter(({ kind }) => kind === 'application')[0])}`,
    /\/campaigns\/comments$/,
    'manager',
  ),
  'a message': {
    who: 'employee',
    path({ chat, people }) {
      const { id } = people.byName('employee@demo.test')!
      return `/channels/${chat.channels.find(({ members }) => members.some((member) => member.id === id))!.id}`
    },
    address: /\/messages$/,
    fill: (page) => page.getByRole('textbox', { name: 'Taper un message' }).fill(words),
    send: (page) => page.getByRole('textbox', { name: 'Taper un message' }).press('Enter'),
    count: countIn('messages'),
    undo: removeFrom('messages'),
  },
  'the work of a store': {
    needsIds: true,
    who: 'employee',
    path(server) {
      const { mission, levelId, employee } = findWork(server)
      for (const { id } of server.missions.stepsOf(mission, levelId))
        server.missions.submits.update(id, { personId: employee.id })
      return `/open-mission?missionid=${mission.id}`
    },
    address: /\/tos\/reviews$/,
    fill: (page) => inDialog(page, 'Envoyer la réalisation').waitFor(),
    send: (page) => inDialog(page, 'Envoyer la réalisation').click(),
    count(server) {
      const { mission, levelId } = findWork(server)
      return Number(server.missions.statusOf(mission, levelId) === 'WAITING_FOR_REVIEW')
    },
    undo(server) {
      const { mission, levelId, employee } = findWork(server)
      server.missions.move(mission, levelId, 'TO_BE_IMPROVED', employee)
    },
  },
  'some points for a colleague': {
    needsIds: true,
    who: 'admin',
    path: '/stats',
    address: /\/rewards\/adjust$/,
    async fill(page) {
      await page.getByRole('searchbox', { name: 'Filtrer par nom' }).fill('anaïs morv')
      await page
        .getByRole('row', { name: /Anaïs Morvan/ })
        .getByRole('button', { name: 'Ajuster les points' })
        .click()
      await page.getByRole('textbox', { name: 'Nombre de points' }).fill('4321')
    },
    send: (page) => inDialog(page, 'Modifier').click(),
    count: ({ store }) => store.collection<Reward>('rewards').filter(({ reward }) => reward === 4321).length,
    undo: ({ store }) => store.collection<Reward>('rewards').removeWhere(({ reward }) => reward === 4321),
  },
  'a tip of the back office': {
    needsIds: true,
    who: 'admin',
    path: '/admin/tips',
    address: /\/tips$/,
    async fill(page) {
      await button(page, 'Créer une astuce').click()
      await page.getByRole('dialog').getByRole('textbox').first().fill(words)
    },
    send: (page) => inDialog(page, /^(Enregistrer|Sauvegarder|Valider)/).click(),
    count: countIn('tips'),
    undo: removeFrom('tips'),
  },
}

for (const [name, kind] of Object.entries(kinds)) {
  const { who, address, method = 'POST', fill, send, count, undo, needsIds, isTold } = kind
  test.describe(needsIds ? 'where the server knows ids of writes' : 'everywhere', () => {
    if (needsIds) test.use({ habit: 'ids' })

    test(`${name} is there once when its answer was lost, and anew when it is done anew`, async ({ open, server }) => {
      const path = typeof kind.path === 'string' ? kind.path : kind.path(server)
      const page = await open(who, path)
      await page.waitForLoadState('networkidle') // nothing else is lost
      await fill(page)
      const line = await loseAnswer(page, method, address)
      await send(page)
      await line.isStored()
      await line.restore()
      await expect(page.getByText('Pas de réseau')).toHaveCount(0)
      if (!needsIds && !isTold) await (kind.sendAgain ?? send)(page)
      await page.waitForLoadState('networkidle')
      await expect(page.getByText(/par un collègue|plus disponible|n'a pas|Une erreur/)).toHaveCount(0)
      expect(count(server)).toBe(1)
      const isKept = () => page.evaluate((text) => JSON.stringify(localStorage).includes(text), words)
      if (needsIds) await expect.poll(isKept).toBe(false) // the page knows that it has arrived

      // Somebody takes it back: the same thing, done once more, is new.
      undo(server)
      await page.goto(path)
      await page.waitForLoadState('networkidle') // other servers are asked only then
      await fill(page)
      await send(page)
      await expect.poll(() => count(server)).toBe(1)
    })
  })
}

for (const [name, kind] of Object.entries(kinds))
  test(`${name} that is pressed without a line is done when it is back, once`, async ({ open, server }) => {
    const { who, fill, send, count } = kind
    const path = typeof kind.path === 'string' ? kind.path : kind.path(server)
    const page = await open(who, path)
    await page.waitForLoadState('networkidle') // nobody's code is missing
    await fill(page)
    await page.context().setOffline(true)
    await expect(page.getByText('Pas de réseau')).toBeVisible()
    await send(page)
    await expect(page.getByText('votre envoi partira').first()).toBeVisible()
    expect(count(server)).toBe(0)
    await page.context().setOffline(false)
    await expect.poll(() => count(server)).toBe(1)
    await expect(page.getByText('Pas de réseau')).toHaveCount(0)
    await page.waitForLoadState('networkidle')
    await expect(page.getByText(/par un collègue|plus disponible|n'a pas|Une erreur|peut-être/)).toHaveCount(0)
    expect(count(server)).toBe(1)
  })

test.describe('where the server knows ids of writes', () => {
  test.use({ habit: 'ids' })

  test('a message outlives the page that has sent it: it stands in the conversation, once, and nothing is in the box', async ({
    open,
    server,
  }) => {
    const { path, fill, send, count, address } = kinds['a message']
    const page = await open('employee', (path as (server: RunningServer) => string)(server))
    page.on('dialog', (dialog) => dialog.accept())
    const box = page.getByRole('textbox', { name: 'Taper un message' })
    for (const arrives of [true, false]) {
      await fill(page)
      const line = arrives ? await loseAnswer(page, 'POST', address) : null
      if (!line) await page.context().setOffline(true)
      await send(page)
      await line?.isStored()
      await line?.restore()
      await page.context().setOffline(false)
      await page.reload()
      await expect.poll(() => count(server)).toBe(1)
      await expect(page.getByRole('log').getByText(words)).toHaveCount(1)
      await expect(box).toHaveValue('')
      kinds['a message'].undo(server)
    }
  })

  for (const [path, add] of [
    ['organizational-units', "Ajouter un groupe d'utilisateurs"],
    ['profile', 'Ajouter'],
    ['helpdesk/categories', 'Créer une catégorie'],
  ])
    test(`what is added to the list of ${path} stands there once`, async ({ open }) => {
      const page = await open('admin', `/admin/${path}`)
      await page.getByRole('main').getByRole('button', { name: add, exact: true }).click()
      await page.getByRole('dialog').getByRole('textbox').first().fill(words)
      const line = await loseAnswer(page, 'POST', /./)
      await inDialog(page, 'Sauvegarder').click()
      await line.isStored()
      await line.restore()
      await expect(page.getByRole('dialog')).toHaveCount(0)
      await page.reload()
      await expect(page.getByRole('main').getByText(words, { exact: true }).filter({ visible: true })).toHaveCount(1)
    })
})

test('two windows each add a record while the server is slow: both are there, and nobody is asked to replace one', async ({
  open,
  server,
}) => {
  const first = await open('admin', '/admin/tips')
  const second = await first.context().newPage()
  await second.goto('/admin/tips')
  const add = async (page: Page, title: string) => {
    await button(page, 'Créer une astuce').click()
    const field = page.getByRole('dialog').getByRole('textbox').first()
    await expect(field).toHaveValue('')
    await field.fill(title)
    await inDialog(page, /^(Enregistrer|Sauvegarder|Valider)/).click()
  }
  const letArrive = await holdBack(first, /\/api\/tips(\?|$)/)
  await add(first, `${words} ici`)
  await add(second, `${words} là`)
  await expect(second.getByRole('dialog')).toHaveCount(0)

  // The first window goes on with the next one.
  await first.keyboard.press('Escape')
  await first.keyboard.press('Escape')
  await expect(first.getByRole('dialog')).toHaveCount(0)
  await button(first, 'Créer une astuce').click()
  await expect(first.getByRole('dialog').getByRole('textbox').first()).toHaveValue('')
  letArrive()
  await expect(first.getByText('C’est bien enregistré')).toBeVisible()
  await expect(first.getByRole('dialog')).toBeVisible()
  await expect(first.getByText(`${words} ici`).filter({ visible: true }).last()).toBeVisible()
  expect(countIn('tips')(server)).toBe(2)
})

test('a comment whose deletion was stored is gone, although the answer was lost', async ({ open, server }) => {
  const { posts, people, discussions } = server
  const { id: userId } = people.byName('employee@demo.test')!
  const post = posts.add({ workspaceId: demoWorkspaces.garden, userId, content: 'Semis' })
  const page = await open('employee', `${feed('garden')}/post/${post.id}`)
  await button(page, 'Commenter').click()
  await page.getByRole('textbox', { name: 'Écrire un commentaire' }).fill(words)
  await button(page, 'Envoyer').click()
  const comment = page.getByRole('listitem').filter({ hasText: words })
  await comment.getByRole('button', { name: /action/ }).click()
  await inDialog(page, 'Supprimer').click()
  const line = await loseAnswer(page, 'DELETE', /\/comments\/\d+$/)
  await inDialog(page, 'Supprimer').click()
  await line.isStored()
  await line.restore()
  await expect(comment).toHaveCount(0)
  await expect(page.getByText("n'a pas pu")).toHaveCount(0)
  expect(discussions.commentsOf('post', post.id)).toHaveLength(0)
})

/** They keep what is written over a reload: for good, or in this tab. */
const forms: Record<string, Omit<Kind, 'undo'> & { first: string | RegExp }> = {
  'an announcement': {
    who: 'manager',
    path({ sharedDocuments }) {
      const { id, categoryId } = sharedDocuments.articles.find(({ title }) => title === 'Logo et couleurs')!
      return `/shared/documents/${categoryId}/article/${id}`
    },
    address: /\/push\/article\/\d+$/,
    async fill(page) {
      await button(page, 'Options').click()
      await button(page, 'Envoyer une notification push').click()
      await page.getByLabel('Contenu de la notification').fill(words)
    },
    first: 'Titre de la notification',
    send: (page) => inDialog(page, 'Envoyer').click(),
    count: ({ notices, people }) =>
      notices.of(people.byName('employee@demo.test')!.id).filter(({ title }) => title === 'lise@exemple.test').length,
  },
  'a gift for a friend': {
    who: 'employee',
    path: '/campaigns/product/running',
    address: /\/coupons\/submits$/,
    fill: (page) => button(page, 'Offrir un arbre').click(),
    first: /mail/,
    send: (page) => inDialog(page, 'Offrir un arbre').click(),
    count: ({ campaigns }) =>
      campaigns.submits.filter(({ emails = [] }) => emails.includes('lise@exemple.test')).length,
  },
}

test.describe('where the server knows ids of writes', () => {
  test.use({ habit: 'ids' })

  for (const [name, { who, path, address, fill, first, send, count }] of Object.entries(forms))
    test(`${name} that has arrived is no draft after a reload`, async ({ open, server }) => {
      const page = await open(who, typeof path === 'string' ? path : path(server))
      const field = page.getByRole('dialog').getByLabel(first).first()
      page.on('dialog', (question) => question.accept())
      await fill(page)
      await field.fill('lise@exemple.test')
      const line = await loseAnswer(page, 'POST', address)
      await send(page)
      await line.isStored()
      await line.restore()
      await page.reload()
      await fill(page)
      await expect(field).toHaveValue('')
      expect(count(server)).toBe(1)
    })
})

// Of two requests, the first has done its part, and the second fails.

const refuseNext = (page: Page, method: string, path: string) =>
  page.request.post('/test/answer', { data: { method, path, status: 500 } })

test('the date of the next call, and an account that is to be anonymous, are asked for until they have arrived', async ({
  open,
  server,
}) => {
  const { people } = server
  const { leads } = new Sponsorship(server)
  const employee = people.byName('employee@demo.test')!
  const lead = leads.find(({ ownerId, status }) => ownerId === employee.id && status === 1)!
  const page = await open('employee', `/palvoren/lead?id=${lead.id}`)
  await button(page, 'Changer le statut').click()
  await button(page, 'Prendre des nouvelles').click()
  const date = page.getByRole('dialog').getByRole('combobox')
  await date.fill('15/03/2031')
  await date.press('Tab')
  await refuseNext(page, 'PUT', `/sponsorship/lead/recontact/${lead.id}`)
  await inDialog(page, 'Valider').click()
  await expect(page.getByRole('dialog')).toContainText("Une erreur s'est produite")
  await expect(date).toHaveValue(/15.+2031/)
  await inDialog(page, 'Valider').click()
  await expect.poll(() => leads.get(lead.id)!.re_contact_at).toContain('2031-03-15')

  const person = people.all.find(({ last_name }) => last_name === 'Haddad')!
  const admin = await open('admin', `/admin/users?search=${person.last_name}`)
  await button(admin, /^Désactiver l'utilisateur/)
    .first()
    .click()
  await inDialog(admin, 'Désactiver').click()
  await refuseNext(admin, 'PUT', `/users/${person.id}/anonymize`)
  await inDialog(admin, 'Rendre anonyme').click()
  await expect(admin.getByRole('dialog')).toContainText("Une erreur s'est produite")
  await inDialog(admin, 'Rendre anonyme').click()
  await expect(admin.getByText("L'utilisateur a bien été désactivé")).toBeVisible()
  expect(people.all.get(person.id)!.last_name).not.toBe('Haddad')
})

test('the words to an author, and the comment that tells of a status, arrive by themselves', async ({
  open,
  server,
}) => {
  const { posts, discussions } = server
  const page = await open('manager', '/posts/review')
  const isSettled = () => page.evaluate(() => /^({})?$/.test(localStorage.getItem('quorvel.completions.drafts') ?? ''))
  await button(page, 'Refuser').first().click()
  await inDialog(page, 'Demander des modifications').click()
  await page.getByLabel("Vos consignes pour l'auteur").fill(words)
  const line = await loseAnswer(page, 'POST', /\/posts\/comments$/)
  await inDialog(page, 'Envoyer').click()
  await line.isStored()
  expect(await isSettled()).toBe(false)
  await line.restore()
  await expect.poll(isSettled).toBe(true)
  expect(countIn('comments')(server)).toBe(1)

  const post = posts.all.find(
    (one) => one.workspaceId === demoWorkspaces.works && posts.isPublished(one) && !posts.isClosed(one),
  )!
  const count = () => discussions.commentsOf('post', post.id).length
  const before = count()
  await page.goto(`${feed('works')}/post/${post.id}`)
  const isTold = /\/comments\/posts\/statuses/
  await page.route(isTold, (route) => route.abort())
  const isTried = page.waitForRequest(isTold)
  await button(page, 'Modifier le statut').first().click()
  await inDialog(page, 'Marquer comme résolu').click()
  await inDialog(page, 'Continuer sans réponse').click()
  await isTried
  expect(count()).toBe(before)
  await page.unroute(isTold)
  await page.reload()
  await expect.poll(count).toBe(before + 1)
  await expect.poll(isSettled).toBe(true)
})
