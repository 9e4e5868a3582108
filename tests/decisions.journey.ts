import { Sponsorship } from '../server/records/sponsorship'
import { expect, test } from './fixtures'

// Somebody decides about what stands on their screen, while a colleague has changed it.

test('a booking is accepted as its moderator has read it, or looked at anew', async ({ open, server }) => {
  const track = server.slots.tracks.find(({ isAutoBooking }) => !isAutoBooking)!
  const [first, second] = ['employee', 'admin'].map((who) => server.people.byName(`${who}@demo.test`)!)
  server.slots.provide()
  const slot = server.slots.all.find((one) => one.trackId === track.id && server.slots.statusOf(one) === 'free')!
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
  server.slots.release(slot)
  book(second, 'Les fraises')
  await accept('Les bulbes')
  await expect(page.getByText('Cela a changé entre-temps')).toBeVisible()
  await expect(page.getByText('Les fraises').first()).toBeVisible()
  expect(server.slots.all.get(slot.id)).toMatchObject({ isAccepted: false })
  await accept('Les fraises')
  await expect.poll(() => server.slots.all.get(slot.id)!.isAccepted).toBe(true)
})

// The client compares as well: not every server does.
for (const habit of [null, 'forgetful'] as const)
  test.describe(habit ?? 'as usual', () => {
    test.use({ habit })
    test('a draft that a colleague has launched is no longer deleted as one', async ({ open, server }) => {
      const manager = server.people.byName('manager@demo.test')!
      const known = server.campaigns.all.find(({ type, ownerId }) => type === 'survey' && ownerId === manager.id)!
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
  for (const { id } of steps) missions.submits.update(id, { answer: 0, personId: employee.id })
  missions.move(mission, level.id, 'WAITING_FOR_REVIEW', employee)
  const page = await open('manager', `/missions/dashboard/inbox/${mission.id}/${level.id}`)
  await page.getByRole('button', { name: 'Valider toutes les étapes' }).click()
  missions.submits.update(steps[0].id, { status: 'TO_BE_IMPROVED' })
  await page.getByRole('button', { name: 'Tout valider' }).click()
  await expect(page.getByText('Cela a changé entre-temps')).toBeVisible()
  expect(steps.map(({ status }) => status)).toEqual(['TO_BE_IMPROVED', ...steps.slice(1).map(() => null)])
  // What they see now says who has done what.
  await expect(page.getByText('À améliorer').filter({ visible: true })).toBeVisible()
})

test('of two advisors who take over one lead, the second is told', async ({ open, server }) => {
  const sponsorship = new Sponsorship(server)
  const [employee, admin] = ['employee', 'admin'].map((who) => server.people.byName(`${who}@demo.test`)!)
  const lead = sponsorship.leads.find(({ ownerId, status }) => ownerId === employee.id && status === 1)!
  const page = await open('manager', `/palvoren/lead?id=${lead.id}`)
  await page.getByRole('button', { name: 'Récupérer le lead' }).click()
  sponsorship.leads.update(lead.id, { ownerId: admin.id })
  await page.getByRole('button', { name: 'Confirmer' }).click()
  await expect(page.getByText('Cela a changé entre-temps')).toBeVisible()
  await expect(page.getByText(admin.full_name!).first()).toBeVisible()
  expect(sponsorship.leads.get(lead.id)!.ownerId).toBe(admin.id)
})

test('answers that were changed in another window are not replaced unseen', async ({ open, server }) => {
  const { campaigns, people } = server
  const survey = campaigns.all.find((campaign) => Boolean(campaign.allow_to_edit_answers))!
  const employee = people.byName('employee@demo.test')!
  const known = campaigns.submits.find(({ campaignId, answers }) => campaignId === survey.id && Boolean(answers))!
  const own = campaigns.submits.insert({ ...structuredClone(known), id: undefined, personId: employee.id })
  const page = await open('employee', `/campaigns/campaign/survey/${survey.id}`)
  await page.getByRole('button', { name: 'Voir et modifier mes réponses' }).click()
  const form = page.getByRole('dialog')
  await form.getByLabel('Dehors').check()
  const answers = own.answers!.map((question, index) =>
    index ? question : { ...question, otherIndexValue: 'Ailleurs' },
  )
  campaigns.submits.update(own.id, { answers })
  const send = form.getByRole('button', { name: /^(Valider|Envoyer)/ })
  await send.click()
  await expect(page.getByText('Cela a changé entre-temps')).toBeVisible()
  await send.click()
  await expect(form).toHaveCount(0)
})

test('a comment is published as its moderator has read it, and a published article isn’t deleted as a draft', async ({
  open,
  server,
}) => {
  const { discussions, posts, workspaces, people, blog } = server
  const manager = people.byName('manager@demo.test')!
  discussions.comments.removeWhere((comment) => comment.waiting_for_review)
  const known = discussions.comments.find(
    ({ kind, subjectId }) =>
      kind === 'post' && workspaces.mayManage(posts.workspaceOf(posts.all.get(subjectId)!), manager),
  )!
  const { id: _id, ...copy } = known
  const comment = discussions.comments.insert({ ...copy, content: 'Merci à tous', waiting_for_review: true })
  const page = await open('manager', '/posts/review?tab=comments')
  await expect(page.getByText('Merci à tous')).toBeVisible()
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
  blog.articles.update(draft.id, { status: 'publish', published_at: server.now() })
  await admin.getByRole('dialog').getByRole('button', { name: 'Supprimer' }).click()
  await expect(admin.getByText('Cela a changé entre-temps')).toBeVisible()
  expect(blog.articles.get(draft.id)).toBeTruthy()
})
