/*
 * Lets one person begin a decision in the browser and changes the record on the server before they
 * confirm it. The first confirmation must then be refused with a notice and leave the record
 * alone, while another one, made in view of the new state, is meant to count. Changes are made
 * straight on the server's collections after the page has shown the old state, as an earlier
 * change would simply be loaded. Deletions and slow answers are described in the tables
 * `deletions` and `slow`, from which loops make one test per entry.
 */
import type { Locator, Page } from '@playwright/test'
import type { RunningServer } from '../server/app'
import { demoWorkspaces } from '../server/demo/workspaces'
import type { HelpdeskArticle } from '../server/records/helpdesk'
import { Sponsorship } from '../server/records/sponsorship'
import type { StoredTrigger } from '../server/records/triggers'
import type { StoredWidget } from '../server/records/widgets'
import { emailOf, expect, holdBack, settle, test } from './fixtures'

// Somebody decides about what stands on their screen, while a colleague has changed it.

test('a booking is accepted as its moderator has read it, or looked at anew', async ({ open, server }) => {
  const track = server.slots.tracks.find(({ isAutoBooking }) => !isAutoBooking)!
  const [first, second] = ['employee', 'admin'].map((who) => server.people.byName(`${who}@demo.test`)!)
  server.slots.provide()
  const slot = server.slots.all.find((one) => one.trackId === track.id && server.slots.statusOf(one) === 'free')!
  // Both bookings take the same slot, so its id says nothing about whose booking the moderator has
  // read.
  const book = ({ id }: { id: number }, title: string) =>
    server.slots.hold(slot, id, { title, description: 'Une idée', isAccepted: false })
  book(first, 'Les bulbes')
  const page = await open('manager', '/slots')
  await page.getByRole('button', { name: 'Vue administrateur' }).click()
  const accept = async (title: string) => {
    await page
      .getByRole('button', { name: new RegExp(`^Accepter.*${title}`) })
      .first()
      .click()
    await page.getByRole('dialog').getByRole('button', { name: 'Valider' }).click()
  }
  await expect(page.getByText('Les bulbes', { exact: true })).toBeVisible()
  // The slot is freed and goes to somebody else while the page still shows the first title.
  server.slots.release(slot)
  book(second, 'Les fraises')
  await accept('Les bulbes')
  await expect(page.getByText('Cela a changé entre-temps')).toBeVisible()
  await expect(page.getByText('Les fraises').first()).toBeVisible()
  // The slot now holds the second booking. Had the first press counted, it would have accepted
  // something that the moderator never saw.
  expect(server.slots.all.get(slot.id)).toMatchObject({ isAccepted: false })
  await accept('Les fraises')
  await expect.poll(() => server.slots.all.get(slot.id)!.isAccepted).toBe(true)
})

// The client compares, and some servers do so as well.
for (const habit of [null, 'ids'] as const)
  test.describe(habit ?? 'as usual', () => {
    // The option is set for a whole group, which is why each habit has its own describe.
    test.use({ habit })
    test('a draft that a colleague has launched is no longer deleted as one', async ({ open, server }) => {
      const manager = server.people.byName('manager@demo.test')!
      const known = server.campaigns.all.find(({ type, ownerId }) => type === 'survey' && ownerId === manager.id)!
      // A deep copy without its id: the insert gives a new one, and the known campaign shares no
      // nested data with the draft.
      const { id: _id, ...copy } = structuredClone(known)
      const draft = server.campaigns.all.insert({
        ...copy,
        title: 'Le café',
        status: 1,
        startDate: null,
        endDate: null,
      })
      const page = await open('manager', '/dashboard/campaigns/survey/draft')
      const card = page.getByRole('article').filter({ hasText: 'Le café' })
      const remove = async () => {
        await card.getByRole('button', { name: 'Supprimer la campagne' }).click()
        await page.getByRole('dialog').getByRole('button', { name: 'Supprimer' }).click()
      }
      await expect(card).toBeVisible()
      // The status changes after the card is shown as a draft, so the page still offers the
      // deletion that suits one.
      server.campaigns.all.update(draft.id, { status: 2 })
      await remove()
      await expect(page.getByText('Cela a changé entre-temps')).toBeVisible()
      await expect(card).toBeHidden() // it is listed among the running ones
      expect(server.campaigns.all.get(draft.id)).toBeTruthy()
    })
  })

test('a reviewer approves the steps that they have read, not what a colleague has sent back since', async ({
  open,
  server,
}) => {
  const { missions, people } = server
  const mission = missions.all.find(({ title }) => title === 'Vitrine de saison')!
  const employee = people.byName('employee@demo.test')!
  const level = missions.levelOf(employee)!
  const steps = missions.stepsOf(mission, level.id)
  // Each step gets an answer from the employee before the mission is moved, so there is work to
  // review at each of them.
  for (const { id } of steps) missions.submits.update(id, { answer: 0, personId: employee.id })
  missions.move(mission, level.id, 'WAITING_FOR_REVIEW', employee)
  const page = await open('manager', `/missions/dashboard/inbox/${mission.id}/${level.id}`)
  await page.getByRole('button', { name: 'Valider toutes les étapes' }).click()
  // The question is already open, and its confirmation would cover all steps, this one included.
  missions.submits.update(steps[0].id, { status: 'TO_BE_IMPROVED' })
  await page.getByRole('button', { name: 'Tout valider' }).click()
  await expect(page.getByText('Cela a changé entre-temps')).toBeVisible()
  // The first step keeps the colleague's verdict and the others still have none, so nothing of the
  // whole batch was saved. With three steps that is TO_BE_IMPROVED, null, null.
  expect(steps.map(({ status }) => status)).toEqual(['TO_BE_IMPROVED', ...steps.slice(1).map(() => null)])
  // What they see now says who has done what.
  await expect(page.getByText('À améliorer').filter({ visible: true })).toBeVisible()

  // Their own verdicts are nobody's change, also when a slow line tells of one while the next is on its way.
  await page.route(/\/full\/realization\//, async (route) => {
    const response = await route.fetch()
    await page.waitForTimeout(500)
    await route.fulfill({ response })
  })
  await page.getByRole('button', { name: 'Valider toutes les étapes' }).click()
  await page.getByRole('button', { name: 'Tout valider' }).click()
  await expect.poll(() => missions.statusOf(mission, level.id)).toBe('VALIDATED')
})

test('a remark on work that a colleague has validated meanwhile goes back to its writer', async ({ open, server }) => {
  const { missions, people } = server
  const mission = missions.all.find(({ title }) => title === 'Vitrine de saison')!
  const employee = people.byName('employee@demo.test')!
  const { id: levelId } = missions.levelOf(employee)!
  const steps = missions.stepsOf(mission, levelId)
  for (const { id } of steps) missions.submits.update(id, { answer: 0, personId: employee.id })
  missions.move(mission, levelId, 'WAITING_FOR_REVIEW', employee)
  const page = await open('manager', `/missions/dashboard/inbox/${mission.id}/${levelId}`)
  const press = (name: string) => page.getByRole('button', { name }).first().click()
  await press('Commencer la revue')
  await press('Étape à améliorer')
  await page.getByLabel('Votre commentaire').fill('Plus près')
  // The steps and the mission are validated while the remark is still being written, so it no
  // longer has any work to go to.
  for (const { id } of steps) missions.submits.update(id, { status: 'VALIDATED' })
  missions.move(mission, levelId, 'VALIDATED', people.byName('admin@demo.test')!)
  await press('Ajouter et continuer')
  const answer = page.getByRole('dialog', { name: 'Cela a changé entre-temps' })
  // The words are shown again in the answer, so that the reviewer doesn't lose what they wrote.
  await expect(answer).toContainText('Plus près')
  await expect(page.getByText("n'y avez plus accès")).toHaveCount(0)
})

test('of two advisors who take over one lead, the second is told', async ({ open, server }) => {
  // Built on the same server as the page uses, so a lead that is changed here is changed for the
  // page as well.
  const sponsorship = new Sponsorship(server)
  const [employee, admin] = ['employee', 'admin'].map((who) => server.people.byName(`${who}@demo.test`)!)
  const lead = sponsorship.leads.find(({ ownerId, status }) => ownerId === employee.id && status === 1)!
  const page = await open('manager', `/palvoren/lead?id=${lead.id}`)
  await page.getByRole('button', { name: 'Récupérer le lead' }).click()
  // The lead changes hands between the question and its confirmation.
  sponsorship.leads.update(lead.id, { ownerId: admin.id })
  await page.getByRole('button', { name: 'Confirmer' }).click()
  await expect(page.getByText('Cela a changé entre-temps')).toBeVisible()
  await expect(page.getByText(admin.full_name!).first()).toBeVisible()
  // The first to take it keeps it, although the manager confirmed later.
  expect(sponsorship.leads.get(lead.id)!.ownerId).toBe(admin.id)
})

test('answers that were changed in another window are not replaced unseen', async ({ open, server }) => {
  const { campaigns, people } = server
  const survey = campaigns.all.find((campaign) => Boolean(campaign.allow_to_edit_answers))!
  const employee = people.byName('employee@demo.test')!
  const known = campaigns.submits.find(({ campaignId, answers }) => campaignId === survey.id && Boolean(answers))!
  // The id is emptied so that the insert gives a new one, and the answers become the employee's
  // own.
  const own = campaigns.submits.insert({ ...structuredClone(known), id: undefined, personId: employee.id })
  const page = await open('employee', `/campaigns/campaign/survey/${survey.id}`)
  await page.getByRole('button', { name: 'Voir et modifier mes réponses' }).click()
  const form = page.getByRole('dialog')
  await form.getByLabel('Dehors').check()
  // Only the question at index 0 is changed and the others are passed on as they are. One
  // differing answer has to be enough to stop the sending.
  const answers = own.answers!.map((question, index) =>
    index ? question : { ...question, otherIndexValue: 'Ailleurs' },
  )
  campaigns.submits.update(own.id, { answers })
  const send = form.getByRole('button', { name: /^(Valider|Envoyer)/ })
  await send.click()
  await expect(page.getByText('Cela a changé entre-temps')).toBeVisible()
  // The same button counts the second time, because the employee has been told by now. The form
  // closes only when the answers are taken.
  await send.click()
  await expect(form).toHaveCount(0)
})

test('a comment is published as its moderator has read it, and a published article isn’t deleted as a draft', async ({
  open,
  server,
}) => {
  const { discussions, posts, workspaces, people, blog } = server
  const manager = people.byName('manager@demo.test')!
  // With no other comment waiting, the first button named "Publier" surely belongs to the one that
  // is inserted below.
  discussions.comments.removeWhere((comment) => comment.waiting_for_review)
  const known = discussions.comments.find(
    ({ kind, subjectId }) =>
      kind === 'post' && workspaces.mayManage(posts.workspaceOf(posts.all.get(subjectId)!), manager),
  )!
  const { id: _id, ...copy } = known
  const comment = discussions.comments.insert({ ...copy, content: 'Merci à tous', waiting_for_review: true })
  const page = await open('manager', '/posts/review?tab=comments')
  await expect(page.getByText('Merci à tous')).toBeVisible()
  // Still the same comment with the same id. Only its words differ, so the id alone can't show
  // that it was read in another form.
  discussions.comments.update(comment.id, { content: 'Merci à personne' })
  const publish = () => page.getByRole('button', { name: 'Publier' }).first().click()
  await publish()
  await expect(page.getByText('Cela a changé entre-temps')).toBeVisible()
  await expect(page.getByText('Merci à personne')).toBeVisible()
  expect(discussions.comments.get(comment.id)!.waiting_for_review).toBe(true)
  await publish()
  await expect.poll(() => discussions.comments.get(comment.id)!.waiting_for_review).toBe(false)

  const draft = blog.articles.find(({ status }) => status === 'draft')!
  const title = draft.contents[0].title!
  const admin = await open('admin', '/blog/admin')
  const row = admin.getByRole('row').filter({ hasText: title })
  await row.getByRole('button', { name: 'Supprimer' }).click()
  // Published while the question about the draft is open. The article must outlive the
  // confirmation that follows.
  blog.articles.update(draft.id, { status: 'publish', published_at: server.now() })
  await admin.getByRole('dialog').getByRole('button', { name: 'Supprimer' }).click()
  await expect(admin.getByText('Cela a changé entre-temps')).toBeVisible()
  expect(blog.articles.get(draft.id)).toBeTruthy()
})

/**
 * One entry of the table below. The functions are closures over a running server, so `change` and
 * `isThere` act on its records while `press` works in the browser.
 */
interface Deletion {
  path: string
  /** Up to the question, whose last button is `button`. */
  press: (page: Page) => Promise<unknown>
  button: string
  /** What a colleague does while the question is open. */
  change: () => unknown
  isThere: () => boolean
}

const garden = demoWorkspaces.garden
/**
 * Playwright matches a name as a part of the whole, without regard to case, and first() settles it
 * where several buttons fit.
 */
const press = (within: Page | Locator, name: string) => within.getByRole('button', { name }).first().click()
/**
 * The address has to end with the id, so a link to /post/12 isn't taken for post 1.
 */
const articleOf = (page: Page, id: number) =>
  page.getByRole('article').filter({ has: page.locator(`a[href$="/post/${id}"]`) })
const rowOf = (page: Page, name: string) => page.getByRole('row').filter({ hasText: name })

/**
 * Each entry is a function because its records exist only once the test has its server. It chooses
 * a record that fits, and the key becomes the start of the test's title.
 */
const deletions: Record<string, (server: RunningServer) => Deletion> = {
  'somebody’s post'({ posts, people }) {
    const admin = people.byName('admin@demo.test')!
    const post = posts.all.find(
      (one) => one.workspaceId === garden && posts.isPublished(one) && one.userId !== admin.id,
    )!
    return {
      path: `/posts/category/3/workspace/${garden}/post/${post.id}`,
      async press(page) {
        await press(articleOf(page, post.id), 'Choisir une action')
        await press(page.getByRole('dialog'), "Supprimer l'actualité")
      },
      button: "Supprimer l'actualité",
      change: () => posts.all.update(post.id, { content: '<p>Tout autre chose</p>' }),
      // A deleted post stays in the collection with a date, so its mere presence would prove
      // nothing.
      isThere: () => !posts.all.get(post.id)!.deleted_at,
    }
  },
  'a folder': ({ workspaces: { folders } }) => {
    // The id is split off so that the rest can serve as the model for a folder inside this one.
    const { id, ...folder } = folders.find(({ workspaceId, parentId }) => workspaceId === garden && !parentId)!
    return {
      path: `/folders/category/3/workspace/${garden}`,
      async press(page) {
        await press(page, `Choisir une action : ${folder.name}`)
        await press(page.getByRole('dialog'), 'Supprimer le dossier')
      },
      button: 'Supprimer',
      // The folder itself stays as it was. It has a new one inside, though, and whoever deletes it
      // would remove more than they saw.
      change: () => folders.insert({ ...folder, parentId: id, name: 'Semis' }),
      isThere: () => Boolean(folders.get(id)),
    }
  },
  'a data feed': ({ workspaces: { all, folders } }) => {
    // A feed without folders is chosen, so that the one added by `change` is a difference that can
    // be seen.
    const feed = all.find(
      ({ id, categoryId, hidden }) => categoryId === 3 && !hidden && !folders.find((one) => one.workspaceId === id),
    )!
    return {
      path: '/admin/tree?cId=3',
      // List items lie within one another, and an outer one contains the text of the inner ones
      // too. The last match is the innermost, and "(ID:" keeps out feeds whose longer name merely
      // begins alike.
      press: (page) =>
        press(
          page
            .getByRole('listitem')
            .filter({ hasText: `${feed.name} (ID:` })
            .last(),
          'Supprimer le data feed',
        ),
      button: 'Oui',
      change: () => folders.insert({ workspaceId: feed.id, parentId: null, name: 'Semis', description: '' }),
      isThere: () => Boolean(all.get(feed.id)),
    }
  },
  'a binder': ({ sharedDocuments: { articles, resources } }) => {
    const binder = articles.find(({ id }) => resources.filter(({ articleId }) => articleId === id).length > 1)!
    const { id: _id, ...known } = resources.find(({ articleId }) => articleId === binder.id)!
    return {
      path: `/shared/documents/${binder.categoryId}/article/${binder.id}`,
      async press(page) {
        await press(page, 'Options')
        await press(page.getByRole('dialog'), 'Supprimer le classeur')
      },
      button: 'Supprimer',
      // As with the folder, it is the content that grows and not the binder's own record.
      change: () => resources.insert({ ...known, attachmentId: null, type: 'link', link: 'https://orival.test' }),
      isThere: () => Boolean(articles.get(binder.id)),
    }
  },
  'a widget': ({ store }) => {
    const widgets = store.collection<StoredWidget>('widgets')
    const isTitled = ({ key, value }: { key: string; value?: unknown }) => key === 'title' && typeof value === 'string'
    const widget = widgets.find(({ page, fields }) => page === 'homepage' && fields.some(isTitled))!
    const title = String(widget.fields.find(isTitled)!.value)
    return {
      path: `/admin/widgets/${widget.position}`,
      press: (page) => press(page, `Supprimer : ${title}`),
      button: 'Supprimer',
      // The title stays, so the widget still has the same button while it has become something
      // else.
      change: () => widgets.update(widget.id, { type: 'iframe' }),
      isThere: () => Boolean(widgets.get(widget.id)),
    }
  },
  'a group': ({ chat, people }) => {
    const [admin, colleague] = ['admin', 'employee'].map((who) => people.byName(`${who}@demo.test`)!)
    const outsider = people.byName('manager@demo.test')!
    // The group starts without the manager, whom `change` then adds.
    const { id } = chat.create(admin, [colleague.id, people.all.all().at(-1)!.id], 'Les semis')
    return {
      path: `/channels/${id}`,
      press: (page) => press(page, 'Supprimer la discussion'),
      button: 'Supprimer la discussion',
      change: () => chat.addMembers(chat.channels.get(id)!, admin, [outsider.id]),
      isThere: () => Boolean(chat.channels.get(id)),
    }
  },
  'a tag of the back office': ({ posts: { tags } }) => {
    const tag = tags.find(({ admin, isEssential }) => admin && !isEssential)!
    return {
      path: '/admin/tags',
      press: (page) => press(rowOf(page, tag.name), 'Supprimer'),
      button: 'Oui, supprimer',
      change: () => tags.update(tag.id, { isEssential: true }),
      isThere: () => Boolean(tags.get(tag.id)),
    }
  },
  'a trigger': ({ store }) => {
    const triggers = store.collection<StoredTrigger>('triggers')
    const { id, name } = triggers.all()[0]
    return {
      path: '/admin/triggers',
      press: (page) => press(rowOf(page, name), 'Supprimer'),
      button: 'Oui, supprimer',
      change: () => triggers.update(id, { workspaceIds: [garden] }),
      isThere: () => Boolean(triggers.get(id)),
    }
  },
  'a home screen': ({ store }) => {
    const pages = store.collection<HelpdeskArticle>('helpdesk_articles')
    const { id, contents } = pages.find((one) => Boolean(one.is_homescreen))!
    return {
      path: '/admin/helpdesk/homescreens',
      press: (page) => press(rowOf(page, contents.fr.name), 'Supprimer'),
      button: 'Supprimer',
      change: () => pages.update(id, { endsAt: '2041-02-03 10:00:00' }),
      isThere: () => Boolean(pages.get(id)),
    }
  },
  'a rule that gives rights': ({ organisation: { levelRules } }) => {
    const { id, name, enable } = levelRules.all()[0]
    return {
      path: '/admin/levels',
      press: (page) => press(page.getByRole('listitem').filter({ hasText: name }), 'Supprimer'),
      button: 'Supprimer',
      // Turned to its opposite, so it is a change whichever way the rule stood.
      change: () => levelRules.update(id, { enable: !enable }),
      isThere: () => Boolean(levelRules.get(id)),
    }
  },
}

for (const [name, begin] of Object.entries(deletions))
  test(`${name} that a colleague has changed is deleted only once somebody has looked at it again`, async ({
    open,
    server,
  }) => {
    const { path, press: ask, button, change, isThere } = begin(server)
    const page = await open('admin', path)
    const confirm = page.getByRole('dialog').getByRole('button', { name: button, exact: true })
    await ask(page)
    await expect(confirm).toBeVisible()
    // Made only after the question is visible, because the page may read the record anew until
    // then.
    change()
    await confirm.click()
    await expect(page.getByText('Cela a changé entre-temps')).toBeVisible()
    expect(isThere()).toBe(true)
    // Once the page shows what it has become, it counts.
    await expect(async () => {
      await ask(page)
      await confirm.click()
      await expect.poll(isThere, { timeout: 2000 }).toBe(false)
    }).toPass()
  })

test('a post that its author has rewritten isn’t sent back for what it no longer says', async ({ open, server }) => {
  const { posts, workspaces, people } = server
  const manager = people.byName('manager@demo.test')!
  // The post must be one that waits, hasn't been sent back yet and lies in a workspace that this
  // manager looks after, or the page would offer them nothing to refuse.
  const post = posts.all.find(
    (one) => one.waiting_for_review && !one.sent_back && workspaces.mayManage(posts.workspaceOf(one), manager),
  )!
  const page = await open('manager', '/posts/review')
  const card = articleOf(page, post.id)
  const dialog = page.getByRole('dialog')
  await press(card, 'Refuser')
  await press(dialog, 'Demander des modifications')
  await page.getByLabel("Vos consignes pour l'auteur").fill('Sans les prix')
  // The author rewrites the post while the manager's instructions are typed but not yet sent.
  posts.all.update(post.id, { content: '<p>Les prix sont partis</p>' })
  await press(dialog, 'Envoyer')
  // The words wait for whoever still wants them.
  await expect(dialog).toContainText('Cela a changé entre-temps')
  await expect(dialog).toContainText('Sans les prix')
  expect(posts.all.get(post.id)!.sent_back).toBeFalsy()
  await press(dialog, 'Fermer')
  await expect(card).toContainText('Les prix sont partis')
  await press(card, 'Refuser')
  await press(dialog, 'Demander des modifications')
  // The instructions aren't typed a second time. The manager has seen the new text on the card, so
  // this refusal counts.
  await press(dialog, 'Envoyer')
  await expect.poll(() => posts.all.get(post.id)!.sent_back).toBe(true)
})

/**
 * `presses` holds the name of the button that asks and then that of the one that confirms.
 * `address` fits the request that the confirmation sends.
 */
const slow: Record<
  string,
  { who: 'employee' | 'manager'; path: (server: RunningServer) => string; presses: [RegExp, string]; address: RegExp }
> = {
  'leaving a chat': {
    who: 'employee',
    path({ chat, people }) {
      const { id } = people.byName(emailOf('employee'))!
      // More than two members make it a group here, and the employee has to be one of them to be
      // able to leave.
      const isGroup = ({ members }: { members: { id: number }[] }) =>
        members.length > 2 && members.some((member) => member.id === id)
      return `/channels/${chat.channels.find(isGroup)!.id}`
    },
    presses: [/^Quitter la discussion/, 'Quitter'],
    address: /\/channels\/\d+\/user(\?|$)/,
  },
  'deleting a lead': {
    who: 'employee',
    path(server) {
      const { id } = server.people.byName(emailOf('employee'))!
      return `/palvoren/lead?id=${new Sponsorship(server).leads.find(({ ownerId }) => ownerId === id)!.id}`
    },
    presses: [/^Supprimer/, 'Valider'],
    address: /\/sponsorship\/client\/\d+(\?|$)/,
  },
  'closing a campaign': {
    who: 'manager',
    path: () => '/dashboard/campaigns/product/running',
    presses: [/^Clôturer la campagne/, 'Clôturer'],
    address: /\/campaign\/\d+\/status(\?|$)/,
  },
}
for (const [name, { who, path, presses, address }] of Object.entries(slow))
  test(`${name} is not asked about again while the server is slow to answer`, async ({ open, server }) => {
    const page = await open(who, path(server))
    // Set up before the first press, so the request can't slip through. The server's answer waits
    // until release() is called.
    const release = await holdBack(page, address)
    const begin = page.getByRole('button', { name: presses[0] }).first()
    await begin.click()
    const sent = page.waitForRequest(address)
    await page.getByRole('dialog').getByRole('button', { name: presses[1], exact: true }).click()
    await sent
    await page.waitForTimeout(1000) // a press that comes sooner isn't meant
    // The request is still on its way, so this press must not open the question again.
    await begin.click()
    release()
    await settle(page)
    // Looked at only after the answer has come and the page is quiet, as a question that opens
    // late would count as well.
    await expect(page.getByRole('dialog')).toHaveCount(0)
  })
