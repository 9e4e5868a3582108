/*
 * Exercises campaigns over HTTP against one server that is started once, with visitors logged in
 * as different people or not at all. The tests share its data: what one of them submits, credits
 * or closes stays for the next, so moving a test can change the counts that another expects.
 * Direct calls on the server set up states that requests don't easily reach, such as an end date
 * in the past, or read what has been stored. Campaigns from the starting data are found by their
 * properties instead of fixed ids.
 */
import { get, type IncomingMessage } from 'node:http'
import { json } from 'node:stream/consumers'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Campaign } from '../../src/services/campaigns/records'
import { startServer, type Visitor } from '../testing'
import { CampaignNews } from './campaignNews'

let started: Awaited<ReturnType<typeof startServer>>
let employee: Visitor
let manager: Visitor
/**
 * A snapshot of what ran for the employee before the first test. Later changes don't reach it, so
 * its submits_count can serve as the count before an answer.
 */
let running: Campaign[]
beforeAll(async () => {
  started = await startServer()
  employee = await started.visitor('employee@demo.test')
  manager = await started.visitor('manager@demo.test')
  running = (await employee.get('/campaign/running?page=1&type=all&limit=false&workspaceId=null')).body.campaigns
})
afterAll(() => started.server.close())

/**
 * Takes the first match, so tests that ask in the same way get the same campaign, with whatever
 * earlier ones did to it: the quiz and the export of leads share a product.
 */
const find = (isMeant: (campaign: Campaign) => unknown) => running.find(isMeant)!

test('lists what runs for each person, and tells the managers alone who has taken part', async () => {
  expect(running.every(({ status }) => status === 2)).toBe(true)
  const outsider = await started.visitor('external@demo.test')
  const { campaigns } = (await outsider.get('/campaign/running?page=1&type=all')).body
  expect(campaigns.map(({ type }: Campaign) => type)).toEqual(['social'])
  const { id } = find(({ live_feedback }) => live_feedback)
  expect((await outsider.get(`/dashboard/surveys/${id}/campaign`)).status).toBe(403)
  // The employee's own list is still empty here, because it is the survey test further down that
  // answers this campaign for them. The manager gets more than ten submissions, but without the
  // answers in them.
  const [own, all] = await Promise.all(
    [employee, manager].map(async (one) => (await one.get(`/dashboard/surveys/${id}/campaign`)).body.submits),
  )
  expect([own, all.length > 10]).toEqual([[], true])
  expect(all.some(({ answers }: { answers?: unknown }) => answers)).toBe(false)
})

test('credits a quiz once, and only when it was right', async () => {
  const { id } = find(({ type, opportunity }) => type === 'product' && opportunity)
  const claim = (reward: number | null = null) => employee.post('/dashboard/users/rewards/product', { id, reward })
  const answer = (correct: boolean) => employee.post(`/dashboard/products/${id}/campaigns/answers`, { correct })
  // A wrong answer gives nothing to claim, hence the 403, but it doesn't use up the quiz: the
  // right answer that follows can be claimed. Answering alone credits nothing either, as
  // user_already_answered stays false until the claim.
  await answer(false)
  expect((await claim()).status).toBe(403)
  await answer(true)
  const read = async () => (await employee.get(`/dashboard/products/${id}/campaign`)).body as Campaign
  expect((await read()).user_already_answered).toBe(false)
  // Somebody without points may have no main position yet, which counts as 0. The two claims below
  // must add 30 together, not 60.
  const before = (await employee.get('/my/position')).body.main?.total ?? 0
  await claim()
  await claim()
  expect((await employee.get('/my/position')).body.main.total).toBe(before + 30)
  expect(await read()).toMatchObject({ user_already_answered: true, rewards: 30 })
  expect((await answer(true)).status).toBe(409) // from another window

  // A manager who has taken the points away finds the person again, to give them back.
  const { id: userId } = (await employee.get('/user/information')).body
  const findOwn = async () => {
    const { participants }: Campaign = (await manager.get(`/dashboard/products/${id}/campaign`)).body
    return participants!.find(({ user }) => user?.id === userId)
  }
  // The list of participants supplies the id of the row to change. After the reward has been set
  // to 0 the person must still be in that list, or a manager would have no row left to correct.
  const { id: rowId } = (await findOwn())!
  await manager.post('/dashboard/users/rewards/product', { campaignId: id, userId, rowId, reward: 0 })
  expect(await findOwn()).toMatchObject({ reward: 0 })
})

test('takes the answers of a survey, and lets them be changed without counting twice', async () => {
  const { id, questions, submits_count } = find(({ live_feedback }) => live_feedback)
  // Changes the answer to the second question only; the others go back as the campaign gave them.
  // Since more is spread before the questions, it can add members but never replace the questions.
  const send = (answer: number, more = {}, visitor = employee) =>
    visitor.post('/dashboard/surveys/campaigns/submits', {
      id,
      ...more,
      questions: questions!.map((one, index) => (index === 1 ? { ...one, answer } : one)),
    })
  await send(2, { answer_anonymously: true })
  // This sending leaves out the wish to be anonymous and changes the answer from 2 to 1. It has to
  // replace the first one, so the count ends one above the snapshot and the employee has a single
  // submission.
  const { body } = await send(1)
  expect(body.answers[1]).toMatchObject({ answer: 1, title: questions![1].title })
  const stored = (await employee.get(`/dashboard/surveys/${id}/campaign`)).body
  expect([stored.submits_count, stored.submits.length]).toEqual([submits_count! + 1, 1])
  // People who change their answers stay anonymous until they choose otherwise.
  expect(stored.answer_anonymously).toBe(true)
  const seen = (await manager.get(`/dashboard/surveys/${id}/campaign`)).body as Campaign
  expect(seen.submits!.some(({ user }) => user?.id === stored.submits[0].user.id)).toBe(false)
  // Everybody can see when somebody took part, so neither a date nor the order may lead to an anonymous answer.
  const readLines = async () => (await manager.getTable(`/dashboard/surveys/${id}/campaign/download`)).slice(1)
  const lines = await readLines()
  // Lines without a name are the anonymous ones. Their first three cells must be empty, and they
  // must be sorted by the fourth, the first answer, instead of by arrival. With fewer than two
  // such lines the order would prove nothing.
  const nameless = lines.filter(([, name]) => !name)
  const first = nameless.map((line) => line[3] ?? '')
  expect([first.length > 1, first]).toEqual([true, [...first].sort((one, other) => one.localeCompare(other))])
  expect(nameless.flatMap((line) => line.slice(0, 3)).filter(Boolean)).toEqual([])
  // Whoever exports or looks at the figures before and after each answer learns nothing new the second time.
  const getTotals = async (visitor: Visitor): Promise<number[]> => {
    const { body } = await visitor.get(`/dashboard/surveys/${id}/stats`)
    return body.map(({ answers }: { answers: { total?: number }[] }) => answers[0]?.total)
  }
  const totals = await getTotals(manager)
  // The colleague's answer is accepted, yet the manager's export and totals stay as they were; a
  // difference between before and after would give away what this one person had answered. The
  // employee's own anonymous answer is missing from the manager's totals too, hence the difference
  // of one below.
  const colleague = await started.visitor('admin@demo.test')
  expect((await send(0, { answer_anonymously: true }, colleague)).status).toBe(200)
  expect((await readLines()).filter((line) => !line.slice(0, 3).some(Boolean))).toEqual(nameless)
  expect(await getTotals(manager)).toEqual(totals)
  expect((await getTotals(employee))[1]).toBe(totals[1] + 1) // with their own
  // A manager has switched that off meanwhile: nobody's name comes to light.
  started.server.campaigns.all.update(id, { anonymous: false })
  const third = await started.visitor('chloe.barbier@orival.test')
  expect((await send(0, { answer_anonymously: true }, third)).body).toEqual({ error: 'UI_NO_LONGER_ANONYMOUS' })
})

test('shares an address of its own, whatever a request calls it', async () => {
  const { id } = find(({ type }) => type === 'social')
  // The host header names another machine than the one that is called. The get of node:http sends
  // it as given, so the link in the reply shows whether it was built from the server's own address
  // or from the request.
  const headers = { host: 'intrus.exemple', cookie: employee.cookie }
  const answer = await new Promise<IncomingMessage>((resolve) =>
    get(`${started.server.url}/api/dashboard/socials/${id}`, { headers }, resolve),
  )
  expect((await json(answer)) as Campaign).toMatchObject({
    user_link: expect.stringContaining(`${started.server.url}/partage/${id}/`),
  })
})

test('counts the clicks that a shared address brings, and rewards them once', async () => {
  const { id, user_link, share_limit } = find(({ type }) => type === 'social')
  const visitor = await started.visitor()
  await employee.request('GET', new URL(user_link!).pathname) // one's own visit counts for nothing
  // A request that the browser marks as loading an image is no click either.
  await visitor.request('GET', new URL(user_link!).pathname, undefined, { 'sec-fetch-dest': 'image' })
  // Runs up to and including the limit, so there is one click too many: a limit of 3 would give
  // four. All of them count in totalUserClicks, even from the same visitor, while the reward stays
  // at 20. The referer is what files them under linkedin.
  for (let click = 0; click <= share_limit!; click++)
    await visitor.request('GET', new URL(user_link!).pathname, undefined, { referer: 'https://www.linkedin.com/' })
  const shared = (await employee.get(`/dashboard/socials/${id}`)).body as Campaign
  expect(shared.totalUserClicks).toBe(share_limit! + 1)
  // The views of the networks must add up to the podium's total, so a click may neither be lost in
  // the split nor appear under two networks.
  const views = shared.networks!.map((network) => network.views!)
  expect(views.reduce((one, other) => one + other)).toBe(shared.totalPodiumClicks)
  expect(shared.users!.find(({ last_name }) => last_name === 'Roussel')).toMatchObject({
    reward: 20,
    networks: [{ name: 'linkedin', clicks: share_limit! + 1 }],
  })
})

test('knows whom somebody has already referred, and who wants no mail', async () => {
  const { id } = find(({ type }) => type === 'recruiting')
  const check = async (email: string) =>
    employee.get(`/dashboard/recruitings/duplicates/submits/find?campaignId=${id}&email=${encodeURIComponent(email)}`)
  // A referral is found whatever the letter case of the address, and comes back in small letters.
  // An empty list means that nobody has referred the person yet, whereas 403 stands for somebody
  // who wants no mail.
  expect((await check('Gwenael.Tanguy@exemple.test')).body).toEqual([{ email: 'gwenael.tanguy@exemple.test' }])
  expect((await check('sans.publicite@exemple.test')).status).toBe(403)
  expect((await check('nouvelle@exemple.test')).body).toEqual([])
  // The field may contain other words besides the address.
  const coupon = find(({ has_coupon }) => has_coupon)
  const offer = (email: string) =>
    employee.post('/dashboard/products/campaigns/coupons/submits', { id: coupon.id, email, subject: '', message: '' })
  expect((await offer('Lise Roy <lise.roy@exemple.test>')).body).toEqual({ totalRewards: coupon.reward_by_opportunity })
  expect((await offer('Lise Roy')).status).toBe(400)
  // One offer has been accepted above, so a limit of 1 leaves no room for another. The refusal
  // comes in the body, as a key to translate.
  started.server.campaigns.all.update(coupon.id, { max_coupons: '1' })
  expect((await offer('odile@exemple.test')).body).toEqual({ error: true, translate: 'MAX_COUPONS_REACH' })
})

test('managers export leads with their answers, participants, and candidates who have agreed', async () => {
  const product = find(({ type, opportunity }) => type === 'product' && opportunity)
  // Values by the type of input; an input of another type gets '44000'. The form is filled from
  // the campaign's own inputs, so their labels reappear as titles in the export.
  const values: Record<string, string> = { email: 'paule@exemple.test', phone_number: '0612345678', text: 'Paule' }
  const form = product.form!.map((input) => ({ ...input, value: values[input.type.type] ?? '44000' }))
  await employee.post('/dashboard/products/campaigns/submits', { id: product.id, form })
  // Makes sure that the employee is refused, then downloads as the manager and keys each row by
  // the titles. Expectations thus don't depend on the order of the columns.
  const read = async (path: string, { id }: Pick<Campaign, 'id'>) => {
    const address = `/dashboard/${path}/${id}/campaign/download`
    expect((await employee.get(address)).status).toBe(403)
    const [titles, ...rows] = await manager.getTable(address)
    return rows.map((row) => Object.fromEntries(row.map((cell, index) => [titles[index], cell])))
  }
  // The lead just sent comes last. Another was there before, which makes two.
  const leads = await read('products', product)
  expect(leads.at(-1)).toMatchObject({
    Participant: 'Camille Roussel',
    'Adresse e-mail': 'paule@exemple.test',
    Téléphone: '0612345678',
    Origine: 'Collaborateurs',
  })
  expect(leads.length).toBe(2)
  // Its points are still to be given.
  const filter = JSON.stringify({ campaignId: product.id })
  const [activity] = (await manager.get(`/campaign/activities?page=1&filter=${filter}&showAll=true`)).body
  expect(activity.submit.user_reward).toEqual({ reward: 0 })
  expect((await read('products/respondents', product))[0]).toMatchObject({ Réussi: 'oui', Points: '30' })

  const candidates = await read(
    'recruiting',
    find(({ type }) => type === 'recruiting'),
  )
  // The fourth submission keeps its line although its e-mail is blank. This list has to be read
  // before the test about posts in a feed, which adds a candidate to the same campaign.
  expect(candidates.map((candidate) => candidate['E-mail'])).toEqual([
    'gwenael.tanguy@exemple.test',
    'ludivine.cartier@exemple.test',
    'youssef.bennani@exemple.test',
    '',
  ])
  expect(candidates[1]).toMatchObject({ Permis: 'B', Relation: 'Autre', Coopteur: 'Sophie Delmas' })
  // The snapshot holds only what ran for the employee, so a closed campaign is taken from the
  // store. Its submissions show both outcomes of a decision.
  const closed = started.server.campaigns.all.find(({ title }) => title.startsWith('Conseiller décoration'))!
  expect((await read('recruiting', closed)).map(({ Statut }) => Statut)).toEqual(['Retenue', 'Refusée', 'Refusée'])

  // Points that people share out are to be added up.
  const [answers] = await read(
    'surveys',
    find(({ title }) => title.startsWith('À quoi ressemblera')),
  )
  // Such a question fills several columns, each titled with the question, a dash and one more
  // part. Other titles give an empty array, which flatMap drops, so that only the shares are
  // summed: 10 for the first line.
  const points = Object.entries(answers).flatMap(([title, cell]) =>
    /^Répartissez .* – /.test(title) ? Number(cell) : [],
  )
  expect([points.length > 1, points.reduce((one, other) => one + other)]).toEqual([true, 10])
})

test('a manager writes a campaign, and it runs for those whom it is meant for', async () => {
  const form = { title: 'Nos horaires', target: '1', status: 2, questions: [], pushed: false }
  expect((await employee.post('/dashboard/surveys/campaigns', form)).status).toBe(403)
  await manager.post('/dashboard/surveys/campaigns', form)
  const list = async (status: string) =>
    (await manager.get(`/dashboard/survey/campaigns?status=${status}&page=1&showAll=true`)).body.campaigns as Campaign[]
  // Campaigns and notices are listed with the newest first, so the one just written is at index 0.
  const [{ id, title }] = await list('running')
  expect(title).toBe('Nos horaires')
  const notices = (await employee.get('/user/information')).body.notificationsData
  expect(notices[0]).toMatchObject({ campaignId: id, campaignType: 'survey' })

  // It has ended while its form was open, and gets a later end there; then a colleague closes it.
  started.server.campaigns.all.update(id, { endDate: '2020-03-02 08:00:00' })
  // Both calls send status 3 and a later end, but must turn out differently. At first only the
  // past end date had closed the campaign, so a later one puts it back among those running. Once a
  // colleague has closed it by its status, the same form must not open it again.
  const postpone = (endDate: string) =>
    manager.put(`/dashboard/surveys/${id}/campaign`, { ...form, status: 3, questions: undefined, endDate })
  await postpone('2099-03-02 08:00:00')
  expect((await list('running'))[0].id).toBe(id)
  await manager.put(`/campaign/${id}/status`, { id, status: 3 })
  await postpone('2099-03-09 08:00:00')
  expect((await list('closed'))[0].id).toBe(id)
})

test('people hear once of a campaign that begins at its date, and of likes if they have asked for them', async () => {
  const { server, visitor } = started
  const [own, ownerId] = ['employee', 'manager'].map((name) => server.people.byName(`${name}@demo.test`)!.id)
  const created_at = '2020-01-01 08:00:00'
  const fields = { type: 'survey' as const, title: 'Nos pauses', target: 1 as const, status: 1 as const, created_at }
  // Two campaigns that differ only in their start, now and in 2020. They go straight into the
  // store, so that no request announces them beforehand.
  const { id } = server.campaigns.all.insert({ ...fields, ownerId, startDate: server.now() })
  const old = server.campaigns.all.insert({ ...fields, ownerId, startDate: created_at })
  // An instance of its own will do, as the dates already announced are kept in the server's store.
  // The first call records the start of the new campaign and the second finds the same date there,
  // which leaves one notice. The old campaign is passed over because its start isn't later than
  // yesterday.
  const news = new CampaignNews(server)
  news.announceScheduled()
  news.announceScheduled()
  const read = () => server.notices.of(own).flatMap(({ campaignId, title }) => (campaignId === id ? title : []))
  expect(read()).toEqual(['Une nouvelle campagne : Nos pauses'])
  expect(server.notices.of(own).some(({ campaignId }) => campaignId === old.id)).toBe(false)

  const follow = (type: number) => employee.post(`/campaign/campaigns/${id}/users/${own}/subscriptions`, { type })
  const like = async (name: string) =>
    (await visitor(`${name}@orival.test`)).post('/campaigns/likes', { id, type: 'survey' })
  // With type 1 the first like goes unheard, as only type 2 asks for likes. Following again with
  // type 1 must not undo that choice, so the second like is still told.
  await follow(1)
  await like('chloe.barbier')
  await follow(2)
  await follow(1) // by a comment
  await like('louise.renaud')
  expect(read()).toEqual(['Louise Renaud aime « Nos pauses »', 'Une nouvelle campagne : Nos pauses'])

  const comment = { campaign_id: id, campaign_type: 'survey', content: 'À dix heures' }
  await (await visitor('louise.renaud@orival.test')).post('/campaigns/comments', comment)
  expect(read()[0]).toBe('Louise Renaud a commenté « Nos pauses »')
  // The notice of the comment comes first and carries the flag that opens the comments; the like
  // below it has none.
  expect(
    server.notices
      .of(own)
      .map(({ campaignComment }) => campaignComment)
      .slice(0, 2),
  ).toEqual([true, undefined])
})

test('whoever looks after what comes in for a campaign changes nothing else of it', async () => {
  const { id, title } = find(({ type }) => type === 'recruiting')
  const delegate = await started.visitor('julie.fontaine@orival.test')
  // These requests would change the campaign itself: its status, a copy of it, its title, its
  // existence. The same person can still download the submissions, where a length above 1 means at
  // least one line below the titles.
  const changes = [
    delegate.put(`/campaign/${id}/status`, { id, status: 3 }),
    delegate.post(`/campaign/${id}/clone`, { id }),
    delegate.put(`/dashboard/recruitments/${id}/campaign`, { title }),
    delegate.request('DELETE', `/api/campaign/${id}`),
  ]
  expect((await Promise.all(changes)).map(({ status }) => status)).toEqual([403, 403, 403, 403])
  expect((await delegate.getTable(`/dashboard/recruiting/${id}/campaign/download`)).length).toBeGreaterThan(1)
})

test('answers count for the questions that people have seen, which then stay', async () => {
  const { campaigns } = started.server
  // Builds a radio question whose answer ids join the question's id and the text, such as 'aIci'.
  const ask = (id: string, title: string, ...titles: string[]) => ({
    id,
    title,
    type: { type: 'radio' },
    answers: titles.map((text) => ({ id: id + text, title: text })),
  })
  const [first, second] = [ask('a', 'Où ?', 'Ici', 'Là'), ask('b', 'Quand ?', 'Tôt', 'Tard')]
  const form = { title: 'Le déjeuner', target: '1', status: 2, reward: 5, questions: [first, second] }
  await manager.post('/dashboard/surveys/campaigns', form)
  const { id } = campaigns.all.find(({ title }) => title === form.title)!
  // Sends the whole form each time. Since more comes last, it overrides members of the form, as
  // with a reward of 50 instead of 5.
  const change = async (questions: object[], more: object = {}) => {
    const { status, body } = await manager.put(`/dashboard/surveys/${id}/campaign`, { ...form, questions, ...more })
    return [status, body.error]
  }
  const send = async (...questions: object[]) => {
    const { status, body } = await employee.post('/dashboard/surveys/campaigns/submits', { id, questions })
    return [status, body.error ?? body.totalRewards]
  }
  // As long as nobody has answered, questions may be taken out or renamed. Whoever still has both
  // questions open is turned away, because their answers no longer fit the campaign.
  expect(await change([second])).toEqual([200, undefined])
  expect(await send({ ...first, answer: 1 }, { ...second, answer: 0 })).toEqual([409, 'UI_QUESTIONS_CHANGED'])
  expect(await change([{ ...second, title: 'À quelle heure ?' }])).toEqual([200, undefined])
  // Sent with the earlier title 'Quand ?' and accepted all the same: a new wording alone doesn't
  // make an answer outdated. It earns the 5 points of the form, and a second sending is refused.
  expect(await send({ ...second, answer: 1 })).toEqual([200, 5])
  expect(await send({ ...second, answer: 0 })).toEqual([409, 'UI_ALREADY_ANSWERED'])

  expect(await change([second, first])).toEqual([409, 'UI_QUESTIONS_ANSWERED'])
  // Each change would give the stored answer another meaning. Answer 1 is 'Tard'; without 'Tôt'
  // that option would move to index 0, and 1 would point past the end. An added explanation alters
  // what was chosen, and a condition alters who is asked.
  for (const more of [
    { answers: second.answers.slice(1) },
    { answers: second.answers.map((answer) => ({ ...answer, explanations: 'Le mardi' })) },
    { conditional: true, conditionQuestionIndex: 0, conditionValueIndex: 1 },
  ])
    expect(await change([{ ...second, ...more }])).toEqual([409, 'UI_QUESTIONS_ANSWERED'])
  // The terms on which somebody has taken part are fixed as well, with an error of their own.
  for (const more of [{ reward: 50 }, { anonymous: true }, { is_event: true }])
    expect(await change([second], more)).toEqual([409, 'UI_CAMPAIGN_BEGUN'])
  expect(await change([second], { startDate: '2099-01-01 10:00:00' })).toEqual([409, 'UI_CAMPAIGN_STARTED'])
  // Not everything is frozen: the title goes back to 'Quand ?' here, and live feedback may be
  // switched on. The answer after the closing is then refused with UI_CAMPAIGN_OVER, no longer
  // with UI_ALREADY_ANSWERED.
  expect(await change([second], { live_feedback: true, anonymous: false })).toEqual([200, undefined])
  await manager.put(`/campaign/${id}/status`, { id, status: 3 })
  expect(await send({ ...second, answer: 0 })).toEqual([409, 'UI_CAMPAIGN_OVER'])
})

test('managers find the files that people have sent in a survey by its export', async () => {
  const question = { id: 'a', title: 'Une affiche ?', type: { type: 'file' } }
  const form = { title: 'Nos affiches', target: '1', status: 2, anonymous: true, questions: [question] }
  await manager.post('/dashboard/surveys/campaigns', form)
  const { id } = started.server.campaigns.all.find(({ title }) => title === form.title)!
  const file = new FormData()
  file.append('file', new Blob(['Bal'], { type: 'text/plain' }), 'bal.txt')
  const { hard_name } = (await employee.post('/attachments', file)).body
  // The answer refers to the upload by the hard_name that came back from it; the other two names
  // are for people to read.
  const files = [{ hard_name, name: 'bal.txt', custom_name: 'bal.txt' }]
  await employee.post('/dashboard/surveys/campaigns/submits', { id, questions: [{ ...question, files }] })
  // Skips the line of titles, then the three cells before the first question. What remains reads
  // 'bal.txt : ' followed by the address of the file.
  const [, [, , , cell]] = await manager.getTable(`/dashboard/surveys/${id}/campaign/download`)
  const [, address] = /^bal\.txt : (.*)$/.exec(cell)!
  const read = async ({ cookie }: Visitor) => (await fetch(address, { headers: { cookie } })).status
  // Having the address is not enough: the manager gets the file, while a colleague who is logged
  // in gets 403.
  expect([await read(manager), await read(await started.visitor('chloe.barbier@orival.test'))]).toEqual([200, 403])
})

test('shares a page with the files and the formatted text of a campaign', async () => {
  const { campaigns, files, links } = started.server
  const picture = files.attachments.find(({ type }) => type.startsWith('image/'))!
  // The text mixes formatting that should stay with things that should not: a style attribute, a
  // click handler, a script, an unclosed italic, a bare less-than sign and a closing article that
  // was never opened.
  const { id } = campaigns.all.insert({
    type: 'social',
    title: 'Printemps',
    status: 2,
    created_at: '2020-01-01 08:00:00',
    ownerId: 1,
    socialMediaIds: [picture.id],
    social_text:
      '<p style="color:red">Le <b>jardin & <i>ses</b> <a href="https://orival.test/?a=1&amp;b=2" onclick="x()">fleurs</a>' +
      '<a href="javascript:x()">!</a> 1 < 2</p><style>p { }</style><script>x()</script></article>',
  })
  const visitor = await started.visitor()
  const { body } = await visitor.request('GET', `/partage/${id}`)
  // The web address is the only attribute left, the italic is closed inside the bold, and the
  // less-than sign is escaped. The second link keeps its text but loses its target.
  const link = '<a href="https://orival.test/?a=1&amp;b=2">fleurs</a><a>!</a> 1 &lt; 2</p>'
  expect(body).toContain(`<p>Le <b>jardin & <i>ses</i></b> ${link}`)
  // Script and style must go together with their contents, and the stray closing tag must not end
  // the article of the page a second time.
  expect(body).not.toMatch(/x\(\)|p \{ \}|<\/article><\/article>/)
  const [, address] = /<img src="([^"]+)"/.exec(body)!
  expect((await visitor.request('GET', address)).headers.get('content-type')).toMatch(/^image/)
  // Strangers can fetch the picture only while its campaign is open to them: at status 1 the same
  // address gives 403. The status is then put back, as the rest of the test needs the page.
  campaigns.all.update(id, { status: 1 })
  expect((await visitor.request('GET', address)).status).toBe(403)
  campaigns.all.update(id, { status: 2 })

  // A shared page shows as its manager has described it.
  const { id: linkId } = links.all.insert({
    ...links.all.find(({ picture_url }) => Boolean(picture_url))!,
    id: undefined,
    title: 'Nos couleurs',
    description: 'Soixante, trente, dix',
    picture_url: address,
  })
  // Without media of its own the campaign can take its picture only from the link, whose
  // picture_url reuses the address found above.
  campaigns.all.update(id, { linkId, socialMediaIds: [] })
  const page = await visitor.request('GET', `/partage/${id}`)
  expect(page.body).toMatch(
    new RegExp(`<a href="https[^"]+">\\s*<img src="${address}" alt="" />\\s*<h2>Nos couleurs</h2>`),
  )
  expect(page.body).toContain('Soixante, trente, dix')
})

test('an offer tells candidates all that its manager has written for them', async () => {
  const { campaigns, files } = started.server
  // Two different pictures, since the page has to show both the cover from the documents and the
  // portrait of the coworker.
  const [portrait, cover] = files.attachments.filter(({ type }) => type.startsWith('image/'))
  const { id } = campaigns.all.insert({
    type: 'recruiting',
    title: 'Chef de rayon',
    status: 2,
    created_at: '2020-01-01 08:00:00',
    ownerId: 1,
    documentIds: [cover.id],
    coworkerPictureId: portrait.id,
    contract: 'CDI',
    location: 'Nantes',
    isRemote: true,
    experience: '> 2 ans',
    salary: '25000',
    jobDescription: '<p>La serre <b>double</b></p>',
    jobIssues: '<p>Ouvrir</p>',
    jobSkills: '<p>Semer</p>',
    jobBenefits: '<p>Un vélo</p>',
    coworkerName: 'Claire',
    coworkerDescription: 'Responsable du jardin',
    coworkerValues: 'Patience',
  })
  const visitor = await started.visitor()
  const { body } = await visitor.request('GET', `/partage/${id}`)
  // Plain text is escaped, so the sign in '> 2 ans' becomes an entity, while formatted text keeps
  // its bold. The salary needs a pattern because the space between its thousands may be a
  // non-breaking one, which \s matches too.
  for (const words of [
    ...[
      'CDI',
      'Nantes, télétravail possible',
      '&gt; 2 ans',
      /25\s000 €/,
      '<b>double</b>',
      'Ouvrir',
      'Semer',
      'Un vélo',
    ],
    ...['Claire', 'Responsable du jardin', 'Patience'],
  ])
    expect(body).toEqual(typeof words === 'string' ? expect.stringContaining(words) : expect.stringMatching(words))
  const pictures = [...String(body).matchAll(/<img src="([^"]+)"/g)].map(([, address]) => address)
  expect(pictures).toHaveLength(2)
  for (const address of pictures) expect((await visitor.request('GET', address)).status).toBe(200)
  // A closed offer still has a page, which says so and leaves out the details. At status 1 there
  // is no page at all.
  campaigns.all.update(id, { status: 3 })
  const closed = (await visitor.request('GET', `/partage/${id}`)).body
  expect([closed.includes('n’est plus ouverte'), closed.includes('Un vélo')]).toEqual([true, false])
  campaigns.all.update(id, { status: 1 })
  expect((await visitor.request('GET', `/partage/${id}`)).status).toBe(404)
})

test('whoever is recommended by a post in the feed of a campaign becomes its candidate, once', async () => {
  const { campaigns, workspaces } = started.server
  const { id } = find(({ type }) => type === 'recruiting')
  const works = workspaces.all.find(({ name }) => name === 'Travaux et incidents')!
  const inputs = workspaces.form(works.formId)!.workspace_form_inputs
  // For each label of the form, the member of the application that it fills and the value written
  // in the post. Inputs without an entry here are not matched, and are sent as null.
  const given: Record<string, [match: string, value: string]> = {
    Objet: ['email', 'Lise@demo.test'],
    Magasin: ['city', 'Orival Nantes'],
    Nature: ['custom_input_0', 'Toiture'],
  }
  const toMatch = ({ id: inputId, label: name }: { id: number; label: string }) =>
    given[name] ? [{ type: `input:${inputId}`, name, match: given[name][0] }] : []
  workspaces.all.update(works.id, { recruiting_campaign_matching: inputs.flatMap(toMatch) })
  campaigns.all.update(id, { internalWorkspaceId: works.id })
  const before = campaigns.submitsOf(id).length
  const write = (campaign: object | null) =>
    employee.post('/posts/custom', {
      workspace_id: works.id,
      workspace_form: {
        workspace_form_inputs: inputs.map((input) => ({ ...input, value: given[input.label]?.[1] ?? null })),
      },
      ...(campaign && { attach_campaign: true, campaign }),
    })
  // The posts are written one after another: one without the campaign, then two that attach it and
  // recommend the same address. Only the first of these two may add a candidate, so a single
  // submission follows the earlier ones.
  const answers = [await write(null), await write({ id }), await write({ id })]
  const added = campaigns.submitsOf(id).slice(before)
  // The match custom_input_0 becomes entry 0 of custom_inputs, together with the label of its
  // field.
  expect(added.map(({ application }) => application)).toEqual([
    { email: 'Lise@demo.test', city: 'Orival Nantes', custom_inputs: { 0: { label: 'Nature', value: 'Toiture' } } },
  ])

  // Whoever declines is named nowhere any more.
  const candidate = await started.visitor()
  await candidate.request('GET', `/consent/${added[0].consentKey}/decline/confirmed`)
  // Declining removes both posts that were attached to the campaign, even the one that added no
  // candidate. The ordinary post stays, although it holds the same values.
  const statuses = answers.map(({ body }) => employee.get(`/posts/${body.post.id}`).then(({ status }) => status))
  expect(await Promise.all(statuses)).toEqual([200, 404, 404])
})

test('is launched for nobody whose groups have all been deleted', async () => {
  const { organisation, campaigns } = started.server
  // Both are copies of an existing unit, with the id cleared so that they don't take over its own.
  const [gone, there] = ['Ancien', 'Actuel'].map((name) =>
    organisation.units.insert({ ...organisation.units.all()[0], id: undefined, name }),
  )
  organisation.units.remove(gone.id)
  const form = { title: 'Nos vestiaires', target: '5', status: 2, questions: [] }
  // A deleted unit can still be sent, as from a form that was opened before the deletion.
  const launch = (...units: object[]) =>
    manager.post('/dashboard/surveys/campaigns', { ...form, user_organizational_units_target: units })
  const refusal = { status: 409, body: { errors: { user_organizational_units_target: ['UI_CAMPAIGN_FOR_NOBODY'] } } }
  // The refusal names the field to correct. One remaining unit is enough to launch, and the single
  // campaign found at the end shows that the refused attempt stored nothing.
  expect(await launch(gone)).toMatchObject(refusal)
  expect((await launch(gone, there)).status).toBe(200)
  expect(campaigns.all.filter(({ title }) => title === form.title)).toHaveLength(1)
})
