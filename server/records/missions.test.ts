/*
 * Plays stores, reviewers and managers against one running server with its demo data, mostly by
 * requests and now and then directly on its records. The server is started once, so what a test
 * changes stays for those after it. They pick missions by title, which makes the order matter: the
 * last test gives several missions the same title, and a lookup by title after it could find
 * another one.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Mission, StoreStatistics } from '../../src/services/missions/records'
import { startServer, type Visitor } from '../testing'
import { followStores } from './missionTracking'

/**
 * Filled before the first test and shared by them all. `shop` works in a store, `reviewer` judges
 * the work of stores.
 */
let started: Awaited<ReturnType<typeof startServer>>
let shop: Visitor
let reviewer: Visitor
beforeAll(async () => {
  started = await startServer()
  shop = await started.visitor('employee@demo.test')
  reviewer = await started.visitor('karim.benali@orival.test')
})
afterAll(() => started.server.close())

/**
 * Reads as the store does, so it also shows that the mission has reached it. The result is a
 * snapshot: read again after a change.
 */
const read = async (title: string) => {
  const listed: Mission[] = (await shop.get('/dashboard/all/rm/realizations?status=')).body
  return listed.find((mission) => mission.title === title)!
}

test('a store answers, sends, corrects and is validated', async () => {
  const title = 'Vérification des extincteurs'
  const { id, submit_level, steps } = await read(title)
  const answer = (stepIndex: number) =>
    shop.post('/dashboard/missions/campaigns/submits', { missionId: id, stepIndex, answer: 1, answer_files: [] })
  const send = () => shop.post('/dashboard/missions/campaigns/histories/tos/reviews', { missionId: id })
  const levelId = submit_level!.id
  // Judges one step, whereas `decide` below settles the work of the store as a whole.
  const judge = (stepIndex: number, status: string) => {
    const body = { missionId: id, stepIndex, submitLevelId: levelId, status }
    return reviewer.post('/dashboard/reviews/missions/campaigns/submits', body)
  }
  const decide = (nextStatus: string) => {
    const body = { missionId: id, levelId, nextStatus }
    return reviewer.post('/dashboard/missions/campaigns/histories/tos/improves/ors/validates', body)
  }

  expect((await answer(0)).body.mission_campaign_submit.user.full_name).toBe('Camille Roussel')
  // Step 1 has no answer yet, so the work can't be sent.
  expect((await send()).status).toBe(409)
  await answer(1)
  expect((await send()).body.status).toBe('WAITING_FOR_REVIEW')
  // While the work waits for its review, answers are locked.
  expect((await answer(1)).status).toBe(409)

  await judge(0, 'VALIDATED')
  const { campaigns } = started.server
  // Kept to be put back: as long as the closing date is past, the verdict tried next is refused.
  const { closingDate } = { ...campaigns.all.get(id)! }
  campaigns.all.update(id, { closingDate: '2026-01-01 08:00:00' })
  expect((await judge(1, 'TO_BE_IMPROVED')).body.error).toBe('MISSION_NO_MORE_DOABLE') // nobody could correct it
  campaigns.all.update(id, { closingDate })
  await judge(1, 'TO_BE_IMPROVED')
  // Step 1 has to be improved, so the whole can't be validated.
  expect((await decide('VALIDATED')).status).toBe(409)
  expect((await decide('TO_BE_IMPROVED')).body.status).toBe('TO_BE_IMPROVED')
  // After sending the work back, the reviewer has to wait until the store sends it again.
  expect((await decide('VALIDATED')).body.error).toBe('REFUSED_SENT_BACK')
  // Comments refer to the id of the store's submit for the step, not to the step's index.
  const comment = { content: 'Photo ?', activity_id: steps![1].id, activity_type: 'mission' }
  expect((await reviewer.post('/campaigns/comments', comment)).body.user.missions_manager_levels_ids).toContain(levelId)

  // Step 0 was validated and stays locked. Step 1 was sent back, so it takes a new answer and
  // becomes UPDATED.
  expect((await answer(0)).status).toBe(409)
  expect((await answer(1)).body.last_history.status).toBe('UPDATED')
  await send()
  // Step 0 keeps its verdict from the first round, so judging step 1 is enough for the whole to be
  // validated.
  await judge(1, 'VALIDATED')
  expect((await decide('VALIDATED')).body.status).toBe('VALIDATED')
  expect((await decide('TO_BE_IMPROVED')).body.error).toBe('REFUSED_ACCEPTED')
  expect((await read(title)).last_history!.status).toBe('VALIDATED')
})

test('a store keeps the photos that a colleague has added since, and waits for no verdict on what it has not answered', async () => {
  const { id, submit_level, steps } = await read('Vitrine de saison')
  // Needs a step that nobody has answered and that offers no answers to choose from. The verdict
  // below must come before the first `save`, which answers the step.
  const index = steps!.findIndex(({ user, answers }) => !user && !answers?.length)
  const upload = async (name: string) => {
    const form = new FormData()
    form.append('file', new Blob(['photo'], { type: 'image/png' }), name)
    return (await shop.post('/attachments', form)).body
  }
  const verdict = { missionId: id, submitLevelId: submit_level!.id, stepIndex: index, status: 'VALIDATED' }
  const early = await reviewer.post('/dashboard/reviews/missions/campaigns/submits', verdict)
  expect(early).toMatchObject({ status: 409, body: { error: 'UI_STEP_UNANSWERED' } })

  // New files and removed ones are sent apart. Returns the attachments that the step has
  // afterwards.
  const save = async (files: object[], removed_files: number[]) => {
    const body = { missionId: id, stepIndex: index, answer: 0, answer_files: files, removed_files }
    const { attachments } = (await shop.post('/dashboard/missions/campaigns/submits', body)).body
      .mission_campaign_submit
    return attachments as { id: number; name: string }[]
  }
  const [first] = await save([await upload('un.png')], [])
  // The first photo is neither sent again nor named as removed, and it stays: leaving a file out
  // doesn't remove it.
  const both = await save([await upload('deux.png')], []) // from somebody who hasn't seen the first one
  expect(both.map(({ name }) => name).sort()).toEqual(['deux.png', 'un.png'])
  // Whichever of the two photos the slice holds, removing the first must leave exactly one.
  const kept = await save(both.slice(0, 1), [first.id])
  expect(kept).toHaveLength(1)

  const manager = await started.visitor('manager@demo.test')
  const [head, ...lines] = await manager.getTable(`/campaign/campaigns/${id}/mission/export`)
  // The export has one line for each step of a store, in their order, so the step's index finds
  // its line among those of the store.
  const line = lines.filter(([name]) => name === submit_level!.name)[index]
  expect(line[head.indexOf('Fichiers')]).toBe(kept[0].name)
  // Dates are exported as a spreadsheet's day number with the time as a fraction: noon on 1
  // January 2025 is 45658.5.
  expect(line[head.indexOf('Date')]).toMatch(/^\d{5}\./)
})

test('reviewers see their own stores, and stores nobody else', async () => {
  const { body: levels } = await reviewer.get('/dashboard/mission/dr/levels')
  expect(levels.map(({ name }: { name: string }) => name)).toEqual(['Orival Nantes', 'Orival Rennes'])
  const { id } = await read('Vitrine de saison')
  const open = (visitor: Visitor, level: number) =>
    visitor.get(`/dashboard/mission/full/realization/${id}?level=${level}`)
  expect((await open(reviewer, levels[1].id)).status).toBe(200)
  // Relies on the demo data: the id after that of the reviewer's second store belongs to none of
  // theirs.
  expect((await open(reviewer, levels[1].id + 1)).status).toBe(403)
  expect((await open(shop, levels[0].id)).status).toBe(403)
  const outsider = await started.visitor('external@demo.test')
  expect((await outsider.get(`/dashboard/mission/realization/rm/${id}`)).body.message).toBe('MISSION_NOT_LIVE')

  const photos = async (step: string) =>
    (await reviewer.get(`/dashboard/photo/library?page=1&order=DESC&missionFilter=${id}&stepIndexFilter=${step}`)).body
      .library.length
  // The zero shows that the filter by step is applied, since the other request finds photos of the
  // same mission.
  expect([await photos('0'), (await photos('')) > 0]).toEqual([0, true])
})

test('a manager writes a mission, and changes it once stores have begun', async () => {
  const manager = await started.visitor('manager@demo.test')
  // Borrows the audience of a running mission, so that the new one reaches the store and `read`
  // can find it.
  const [{ levels_target, target }] = (await manager.get('/dashboard/all/missions?status=running')).body.campaigns
  const [first, second] = ['Compter', 'Photographier'].map((title) => ({ title, answers: [{ title: 'Fait' }] }))
  // Creates a mission, or changes the one whose `id` is passed along.
  const save = (mission: object) => manager.post('/dashboard/missions/campaigns', { target, levels_target, ...mission })
  const form = { title: 'Inventaire', status: 2, steps: [first, second] }
  expect((await shop.post('/dashboard/missions/campaigns', form)).status).toBe(403)
  expect((await save({ ...form, steps: [{ title: ' ' }] })).status).toBe(400)
  expect((await save(form)).status).toBeLessThan(300)

  const { id, steps } = await read('Inventaire')
  expect(steps!.map(({ title }) => title)).toEqual(['Compter', 'Photographier'])
  const answer = { missionId: id, stepIndex: 0, answer: 0, answer_files: [] }
  await shop.post('/dashboard/missions/campaigns/submits', answer)
  // A store has answered the first step, so the steps can't be cut down any more. A new title is
  // still accepted, and the answer survives it.
  expect((await save({ ...form, id, steps: [second] })).status).toBe(409)
  await save({ ...form, id, title: 'Inventaire de janvier' })
  expect((await read('Inventaire de janvier')).steps![0].user).toBeTruthy()
})

test('late stores can still send a closed mission once it gets a later end', async () => {
  const manager = await started.visitor('manager@demo.test')
  const [{ levels_target, target }] = (await manager.get('/dashboard/all/missions?status=running')).body.campaigns
  const form = { title: 'Bilan', target, levels_target, status: 2, steps: [{ title: 'Compter' }] }
  const save = (mission: object) => manager.post('/dashboard/missions/campaigns', { ...form, ...mission })
  // The end is long past, so the mission is over from the beginning despite its status 2.
  await save({ startDate: '2020-03-02 08:00:00', endDate: '2020-03-09 08:00:00' })
  // Takes the newest mission, so this has to follow the saving directly.
  const { id } = started.server.missions.all.at(-1)!
  const load = async () => (await manager.get(`/dashboard/missions/${id}/campaign`)).body
  // Sends back the status that was loaded, as a form would. The later end below therefore arrives
  // together with status 3, and must open the mission all the same.
  const change = async (changes: object) => save({ ...form, id, ...changes, status: (await load()).status })

  await change({ title: 'Bilan d’hiver', endDate: '2020-03-09 08:00:00' })
  expect((await load()).status).toBe(3)
  await change({ endDate: '2099-03-09 08:00:00' })
  // If the mission were still over, a store that has sent nothing would have TIMEOUT here. No
  // status means that it can still send.
  expect((await read('Bilan')).last_history).toBeUndefined()

  // Closed before that, it gets an earlier end to expire sooner, and stays closed.
  await manager.put(`/campaign/${id}/status`, { id, status: 3 })
  // The new end is in the future too, but earlier than the one before, so it doesn't open the
  // mission again.
  await change({ endDate: '2099-02-09 08:00:00', closingDate: '2099-02-16 08:00:00' })
  expect((await load()).status).toBe(3)
})

test('visits of stores are counted by the form that is linked to missions', async () => {
  const manager = await started.visitor('manager@demo.test')
  // Links the form to missions, then adds up the visits of the reviewer's stores. The setting is
  // read at each request, so it applies at once; it also stays after the test.
  const count = async (form: string) => {
    const { id } = started.server.workspaces.forms.find(({ name }) => name === form)!
    await manager.post('/text/configs', { config: { name: 'MISSIONS_CUSTOM_FORM', value: id } })
    const stores = Object.values((await reviewer.get('/dashboard/levels/statistics?startDate=2020-01-01')).body)
    return (stores as StoreStatistics[]).reduce((sum, store) => sum + store.compliance_forms_count, 0)
  }
  const visits = await count('Compte rendu de visite')
  expect(visits).toBeGreaterThan(0)
  expect(await count('Vitrine')).not.toBe(visits)
})

test('a file of follow-ups is about the mission that runs, whatever others had its title', () => {
  const { campaigns, missions, people } = started.server
  const sender = people.all.find(({ email }) => email === 'admin@demo.test')!
  const find = (title: string) => missions.all.find((one) => one.title === title)!
  // Both are looked up before the title is changed, as afterwards it no longer tells them apart.
  const running = find('Vitrine de saison')
  const over = find('Sapins et décorations de fin d’année')
  campaigns.all.update(over.id, { title: running.title })
  const [level] = missions.levelsOf(running)
  const follow = () => followStores(missions, [[running.title, level.name, 'Validée']], sender)
  const before = missions.statusOf(over, level.id)
  expect(follow()).toEqual([])
  // The line has moved the running mission, while the one that is over keeps the status it had.
  expect([running, over].map((one) => missions.statusOf(one, level.id))).toEqual(['VALIDATED', before])

  // Now two running missions share the title, so the line could mean either and is refused. Its
  // row is 2 because the first line after the heading has index 0, and 2 is added.
  campaigns.all.update(find('Vérification des extincteurs').id, { title: running.title })
  expect(follow()).toMatchObject([{ row: 2, message: expect.stringContaining('Plusieurs missions') }])
})
