/*
 * Serves people who take part in campaigns: it lists what runs for them, takes their answers,
 * leads, coupons and applications, and renders the page behind shared links. A handler for taking
 * part gets its campaign from the rights check in `named`, tests that it still runs, checks what
 * was sent and then stores a submission through `keep` or updates an earlier one. Duplicate
 * checks, file rights and points read those stored submissions again. Managers change the status,
 * clone and delete campaigns here too, and readers are told of a new status or a removal.
 */
import { isEmail } from '../../src/core/addresses'
import { toAnswersState } from '../../src/services/campaigns/survey/comparedState'
import type {
  CampaignAnswerFile,
  CampaignFormInput,
  CampaignQuestion,
  CampaignType,
  NetworkName,
} from '../../src/services/campaigns/records'
import { areSameFields, areSameQuestions } from '../../src/services/campaigns/survey/sameQuestions'
import { TurnedFile } from '../forms'
import { ByName, Each, Fields, Figure, Flag, Free, List, LongText, Named, OneOf, Scalar, Text } from '../bodies'
import { CampaignNews } from '../records/campaignNews'
import { Consents } from '../records/consents'
import { filesOf, firstActivityId, type StoredCampaign, type Submit } from '../records/campaigns'
import type { SentFile } from '../records/files'
import { describeOffer } from '../records/offer'
import type { Person } from '../records/people'
import { keepSubmit } from '../records/referrals'
import { formatted, html, sendPage, serverPage } from '../html'
import { checkSeen, defineRoutes, found, isTrue, needs, pageOf, paging, queryList, refuse, takes } from '../requests'
import { isVisit } from '../session'
import type { StoredBrand } from './brands'

/** The form about an acquaintance. */
const lead = {
  id: Named('join product'),
  form: List(Fields({ id: Scalar, label: Text, type: Fields({ type: Text }), value: LongText })),
}
/**
 * A member checked by `Named` is more than data: the campaign it points to reaches the handler in
 * `named`, here as `named.recruiting`.
 */
const application = {
  recruitmentCampaignId: Named('read recruiting'),
  ...Each(Text, 'first_name', 'last_name', 'email', 'phone', 'zone', 'region', 'city', 'jobs'),
  relation: OneOf('family', 'friend', 'work', 'other'),
  informations: LongText,
  linkedin: Text,
  files: List(TurnedFile),
  custom_inputs: ByName(Fields({ label: Text, options: List(Text), value: LongText })),
}
/**
 * The questions come back with their wording, which is compared with the campaign's before
 * anything is stored. What is stored takes its wording from the campaign, and from here just the
 * answers, files and words of one's own.
 */
const survey = {
  id: Named('join survey'),
  answer_anonymously: Flag,
  questions: List(
    Fields({
      // What was asked, as the person saw it
      id: Scalar,
      title: LongText,
      type: Fields({ type: Text }),
      ...Each(Figure, 'points', 'otherIndex'),
      answers: List(Fields({ id: Scalar, title: Text, min: Scalar, max: Scalar })),
      // What they have answered
      answer: Free,
      otherIndexValue: Text,
      remaining_points: Figure,
      files: List(TurnedFile),
    }),
  ),
}

/**
 * Missions are left out, so they get no comments through the loop below; the count of running
 * campaigns adds them by hand.
 */
const kinds = ['social', 'product', 'recruiting', 'survey'] as const
type Kind = (typeof kinds)[number]
const perPage = 10
/** Finds the address in a text such as "Lise Roy <lise@…>". */
const addressIn = (text: unknown) =>
  /[^\s@<>(),;]{1,64}@[^\s@<>(),;]+/.exec(String(text ?? ''))?.[0] ?? String(text ?? '')

/** The addresses for reading campaigns of each kind. */
const addresses: [Kind, string][] = [
  ['product', '/dashboard/products/:id(\\d+)/campaign'],
  ['recruiting', '/dashboard/recruitments/:id(\\d+)/campaign'],
  ['social', '/dashboard/socials/:id(\\d+)'],
  ['survey', '/dashboard/surveys/:id(\\d+)/campaign'],
]

/** Requests of people who take part in campaigns. */
export default defineRoutes((server) => {
  const { api, pages, campaigns, discussions, files, posts, live, now } = server
  const news = new CampaignNews(server)
  const consents = new Consents(server)
  const brands = server.store.collection<StoredBrand>('brands')

  for (const kind of kinds)
    discussions.support(kind, {
      // All kinds live in one collection, so an id is accepted just under the kind that it belongs
      // to.
      mayRead: (id, person) => {
        const campaign = campaigns.all.get(id)
        return campaign?.type === kind && campaigns.mayRead(campaign, person)
      },
      mayComment: (id) => campaigns.isRunning(campaigns.all.get(id)!),
      mayModerate: (id, person) => campaigns.mayManage(campaigns.all.get(id)!, person),
      describe(id) {
        const { type, title, ownerId } = campaigns.all.get(id)!
        return { campaign: { id, type, title, owner: server.people.ref(ownerId) } }
      },
      ...news.subject,
    })
  posts.describe((post, person) => {
    const campaign = campaigns.all.get(Number(post.attached?.campaign) || 0)
    const isShown = campaign && (campaigns.mayRead(campaign, person) || campaigns.isMeantFor(campaign, person))
    return { campaign: isShown ? campaigns.record(campaign, person) : null }
  })
  // Looks for a campaign that carries the file and is open to the person, then for a submission
  // that holds it. Visitors come without a person: here they get the files of social and
  // recruiting campaigns that have left status 1, ended ones included, and no files of
  // submissions.
  files.allow(({ id }, person) => {
    const carries = (campaign: StoredCampaign) => filesOf(campaign).includes(id)
    const isPublic = (one: StoredCampaign) =>
      ['social', 'recruiting'].includes(one.type) && campaigns.statusOf(one) !== 1
    const isOpen = (one: StoredCampaign) => (person ? campaigns.mayRead(one, person) : isPublic(one))
    if (campaigns.all.find((one) => carries(one) && isOpen(one))) return true
    const submit = person && campaigns.submits.find(({ attachmentIds }) => Boolean(attachmentIds?.includes(id)))
    if (!submit) return false
    // The moment of an upload would tell whose answer it belongs to.
    const isManaged = !submit.isAnonymous && campaigns.mayManage(campaigns.all.get(submit.campaignId)!, person)
    return campaigns.isOwn(submit, person) || isManaged
  })

  // Reading

  interface List {
    page?: string
    type?: CampaignType | 'all'
    limit?: string
    workspaceId?: string
  }
  api.get<{ Querystring: List }>('/campaign/running', ({ user, query }) => {
    const { page, type = 'all', limit, workspaceId } = query
    // Still at status 1 but with a start date, which tells a planned campaign from a draft.
    const isPlanned = (one: StoredCampaign) => Boolean(one.startDate) && campaigns.statusOf(one) === 1
    // For the composer: managers can also attach campaigns that start later.
    const planned = Number(workspaceId)
      ? campaigns.all.filter((one) => isPlanned(one) && campaigns.mayManage(one, user))
      : []
    // `all` leaves out missions, which are listed when asked for by name.
    const isShown = (one: StoredCampaign) => (type === 'all' ? one.type !== 'mission' : one.type === type)
    const shown = [...planned, ...campaigns.runningFor(user)].filter(isShown)
    // Pages are cut unless `limit` is sent with a value that isn't true; in both cases the paging
    // counts everything that was found.
    const listed = isTrue(limit ?? true) ? pageOf(shown, page, perPage) : shown
    return {
      campaigns: listed.map((one) => campaigns.record(one, user)),
      paging: paging(shown.length, perPage),
    }
  })
  api.get<{ Querystring: { showAll?: string } }>('/campaign/count/running', ({ user, query }) => {
    const isOwn = ({ ownerId, assistantIds }: StoredCampaign) =>
      ownerId === user.id || assistantIds?.includes(user.id) === true
    const counted = campaigns.all.filter(
      (one) => campaigns.isRunning(one) && (isTrue(query.showAll) ? campaigns.mayManage(one, user) : isOwn(one)),
    )
    const countOf = (type: CampaignType) => counted.filter((one) => one.type === type).length
    return Object.fromEntries([...kinds, 'mission' as const].map((type) => [type, countOf(type)]))
  })
  // Without a `limit`, `Number(undefined) || 0` is 0 and nothing is returned. The cut comes after
  // the filters, so a limit of 3 gives three pushed campaigns where there are as many.
  api.get<{ Querystring: { limit?: string } }>('/campaign/pushed', ({ user, query }) =>
    campaigns
      .runningFor(user)
      .filter((one) => one.pushed && one.type !== 'mission' && campaigns.isMeantFor(one, user))
      .slice(0, Number(query.limit) || 0)
      .map((one) => campaigns.record(one, user)),
  )
  api.get('/campaign/live/running', ({ user }) =>
    campaigns
      .runningFor(user)
      .filter(({ id, is_event }) => is_event && live.runningCampaigns.has(id))
      .map((one) => campaigns.record(one, user)),
  )
  for (const [type, address] of addresses)
    api.get<{ Querystring: { fromCampaignDashboard?: string } }>(
      address,
      needs({ id: `read ${type}` }),
      ({ user, named, query, need }) => {
        const { id } = named[type]
        // The address itself asks for reading rights; coming from the dashboard takes the right to
        // manage as well.
        if (isTrue(query.fromCampaignDashboard)) need('manage campaign', id)
        return campaigns.record(named[type], user)
      },
    )

  api.get<{ Params: { name: string } }>('/rules/:name', ({ params: { name } }) =>
    server.store.collection<{ id: string; description: string }>('rules').filter(({ id }) => id === name),
  )

  // Managing

  const editing = needs({ id: 'edit campaign' })
  const moving = takes({ status: OneOf(1, 2, 3) }, needs({ id: 'manage campaign' }))
  api.put('/campaign/:id(\\d+)/status', moving, ({ named: { campaign }, body, query, need }) => {
    const status = body.status ?? refuse(400)
    if (!campaign.is_event) need('edit campaign', campaign.id) // whoever presents one also ends it
    // Compares with the status that is worked out, as the stored one can lag behind the dates.
    checkSeen(query, campaigns.statusOf(campaign))
    const readers = campaigns.readers(campaign)
    // The dates are removed, since one that has passed would start or end the campaign again.
    campaigns.all.update(campaign.id, {
      status,
      ...(status === 1 && { startDate: null, endDate: null, closingDate: null }),
    })
    news.changed(campaign, readers)
  })
  api.post('/campaign/:id(\\d+)/clone', editing, ({ user, named }) => {
    // `structuredClone` copies questions and lists too, so later changes in one campaign don't
    // reach into the other. The old id is dropped, and status, dates, time of creation and owner
    // are laid over the copy, which makes it a draft of the person who cloned it.
    const { id: _id, ...copied } = structuredClone(named.campaign)
    const dates = { startDate: null, endDate: null, closingDate: null }
    const changes = { status: 1 as const, ...dates, created_at: now(), ownerId: user.id }
    const { id, type } = campaigns.all.insert({ ...copied, ...changes })
    return { id, type }
  })
  api.delete('/campaign/:id(\\d+)', editing, ({ named: { campaign }, query }) => {
    checkSeen(query, campaigns.statusOf(campaign))
    // The readers are worked out while the campaign is still there.
    const readers = campaigns.readers(campaign)
    campaigns.remove(campaign)
    news.changed(campaign, readers)
  })

  // Following a campaign oneself

  const following = needs({ id: 'read campaign', userId: 'be person' })
  const follows = '/campaign/campaigns/:id(\\d+)/users/:userId(\\d+)'
  api.post(`${follows}/subscriptions`, takes({ type: Figure }, following), ({ named: { campaign }, user, body }) => {
    // The key joins campaign and person, as in `12/7`, so that a person has one entry for a
    // campaign and unsubscribing finds it without a search.
    const ids = { id: `${campaign.id}/${user.id}`, campaignId: campaign.id, personId: user.id }
    // Whoever comments follows the comments, and keeps the likes that they have chosen before.
    const hasLikes = body.type === 2 || campaigns.follows.get(ids.id)?.type === 2
    campaigns.follows.insert({ ...ids, type: hasLikes ? 2 : 1 })
  })
  api.delete(`${follows}/subscription`, following, ({ named: { campaign }, user }) => {
    campaigns.follows.remove(`${campaign.id}/${user.id}`)
  })

  // Taking part

  const keep = (campaign: StoredCampaign, person: Person, submit: Parameters<typeof keepSubmit>[3]) =>
    keepSubmit(server, campaign, person.id, submit)
  // One person's submissions of one kind. Quizzes and surveys take the first as theirs, since
  // their handlers update it instead of adding another.
  const submitsOf = (campaign: StoredCampaign, person: Person, kind: Submit['kind']) =>
    campaigns.submitsOf(campaign.id).filter((one) => one.personId === person.id && one.kind === kind)
  /** Whoever was still writing when the campaign ended is told so. */
  function checkRunning(campaign: StoredCampaign) {
    if (!campaigns.isRunning(campaign)) refuse(409, { error: 'UI_CAMPAIGN_OVER' })
  }

  const answering = takes({ correct: Flag }, needs({ id: 'join product' }))
  api.post('/dashboard/products/:id(\\d+)/campaigns/answers', answering, (request) => {
    const { user, body, named } = request
    checkRunning(named.product)
    const [own] = submitsOf(named.product, user, 'quiz')
    if (own?.isSettled) refuse(409, { error: 'UI_ALREADY_ANSWERED' }) // in another window
    const correct = Boolean(body.correct)
    // Faults add up over the attempts: wrong, wrong and right leave `faults` at 2 and `correct`
    // true. The points follow with the request below, which settles the quiz.
    const faults = (own?.faults ?? 0) + (correct ? 0 : 1)
    if (!own) keep(named.product, user, { kind: 'quiz', correct, faults })
    else campaigns.submits.update(own.id, { correct, faults })
  })

  const crediting = takes(Each(Figure, 'id', 'campaignId', 'userId', 'rowId', 'reward'))
  // Two uses share this address. With a campaign id, or with a type other than product, a manager
  // sets the points of a share or submission; otherwise people collect the points of their own
  // quiz.
  api.post('/dashboard/users/rewards/:type', crediting, (request) => {
    const { user, params, body, need } = request
    const { id, campaignId, userId, rowId } = body
    const points = Math.round(Number(body.reward))
    if (campaignId || (params as { type: string }).type !== 'product') {
      // A manager gives points for a submission.
      const campaign = need('manage campaign', campaignId)
      if (!Number.isFinite(points) || !userId) refuse(400)
      if (campaign.type === 'social') {
        const share = campaigns.shares.get(`${campaign.id}/${Number(userId)}`) ?? refuse(404)
        // Books the difference to the points of the share so far, so 15 before and 20 now add 5.
        // The new total is stored afterwards, because `rewardOf` has to see the old one.
        campaigns.addPoints(campaign, share.personId, points - campaigns.rewardOf(share, campaign))
        campaigns.shares.update(share.id, { reward: points })
        return { reward: points }
      }
      // A row id above `firstActivityId` is a submission's id raised by that number:
      // `firstActivityId` plus 12 means submission 12, while a plain 12 is used as it is.
      const submit = campaigns.submits.get(Number(rowId) > firstActivityId ? Number(rowId) - firstActivityId : rowId)
      // The rights were checked for the campaign alone, so the submission has to belong to it and
      // to match the person. One that isn't found fails the same comparison.
      if (submit?.campaignId !== campaign.id || !campaigns.isNamed(submit, Number(userId))) refuse(400)
      campaigns.addPoints(campaign, submit.personId, points - submit.reward)
      campaigns.submits.update(submit.id, { reward: points, status: 2, isCorrected: true })
      return { reward: points }
    }
    const campaign = need('join product', id)
    checkRunning(campaign)
    const quiz = submitsOf(campaign, user, 'quiz')[0] ?? refuse(409)
    // Asking again returns the points given the first time and books nothing, so a repeated
    // request doesn't pay twice.
    if (quiz.isSettled) return { reward: quiz.reward }
    // Sending exactly 0 gives the quiz up and closes it without points. Otherwise the last answer
    // has to be correct, and the points come from the campaign and not from the request.
    const isGivenUp = body.reward === 0
    if (!quiz.correct && !isGivenUp) refuse(403)
    const reward = isGivenUp ? 0 : Number(campaign.reward) || 0
    campaigns.addPoints(campaign, user.id, reward)
    campaigns.submits.update(quiz.id, { isSettled: true, reward })
    return { reward }
  })

  // Finds the addresses under which a campaign was already told of someone. `emails` has to be in
  // lower case, since just the stored side is converted here. A submission with addresses A and B
  // gives B if B was asked for, and A, its first, if nothing but the phone matches.
  const wasToldOf = (campaignId: number, emails: string[], phone?: string) =>
    campaigns.submitsOf(campaignId).flatMap((one) => {
      const known = [...(one.emails ?? []), one.application?.email ?? '']
      const matching = known.filter((email) => email && emails.includes(email.toLowerCase()))
      return matching.length ? matching : phone && one.phone === phone ? known.slice(0, 1) : []
    })
  const refusesMail = (email: string) => Boolean(campaigns.refusals.get(email.toLowerCase()))
  for (const [path, type, list] of [
    ['products/duplicates/submits', 'product', 'email'],
    ['products/duplicates/emails/submits', 'product', 'emails'],
    ['recruitings/duplicates/submits', 'recruiting', 'email'],
  ] as const)
    api.get<{ Querystring: { phone?: string } }>(
      `/dashboard/${path}/find`,
      needs({ 'query.campaignId': `read ${type}` }),
      (request) => {
        const emails = queryList(request, list).map((email) => addressIn(email).toLowerCase())
        // A single refused address stops the request. For a list of addresses it doesn't, as
        // sending them reports the refused ones by name.
        if (list === 'email' && emails.some(refusesMail)) refuse(403)
        return wasToldOf(request.named[type].id, emails, request.query.phone).map((email) => ({ email }))
      },
    )

  api.post('/dashboard/products/campaigns/submits', takes(lead), ({ user, body, named }) => {
    const campaign = named.product
    checkRunning(campaign)
    // Inputs are matched by position below, so the form must still be the one that the person
    // filled in.
    if (!areSameFields(campaign.form, body.form as CampaignFormInput[])) refuse(409, { error: 'UI_QUESTIONS_CHANGED' })
    const form = (campaign.form ?? []).map((input, index) => {
      // Hidden values come from the campaign, so that what was sent for them has no effect.
      const value = input.type.type === 'hidden' ? input.value : body.form?.[index]?.value
      return { label: input.label, value: String(value ?? '').trim(), type: input.type.type }
    })
    // Hidden inputs may be empty, the others not.
    if (!campaign.opportunity || !form.length || form.some(({ value, type }) => !value && type !== 'hidden'))
      refuse(400)
    const emails = form.filter(({ type }) => type === 'email').map(({ value }) => value)
    if (!emails.every(isEmail)) refuse(400)
    const phone = form.find(({ type }) => type === 'phone_number')?.value
    // The points are given once the opportunity is confirmed.
    keep(campaign, user, { kind: 'lead', form: form.map(({ label, value }) => ({ label, value })), emails, phone })
    return { totalRewards: 0 }
  })
  const mailing = takes({ id: Named('join product'), emails: List(Text) })
  api.post('/dashboard/products/campaigns/emails/submits', mailing, (request, reply) => {
    const { user, body } = request
    const campaign = request.named.product
    checkRunning(campaign)
    // Doubles are removed after the address is taken from its text. The comparison is exact, so
    // two spellings that differ in capitals both stay.
    const emails = [...new Set((body.emails ?? []).map(addressIn))]
    if (!campaign.email_opportunity || !emails.length) refuse(400)
    const emailsBlocked = emails.filter((email) => !isEmail(email))
    const emailsBlacklisted = emails.filter(refusesMail)
    const sent = emails.filter((email) => isEmail(email) && !refusesMail(email))
    // The request fails when no address is left. With one good address among five it succeeds and
    // reports the rest.
    if (!sent.length) return reply.code(400).send({ emailsBlacklisted, emailsBlocked })
    // Points count per address sent: three at 5 points give 15.
    const reward = sent.length * (Number(campaign.reward_by_opportunity) || 0)
    keep(campaign, user, { kind: 'emails', emails: sent, reward })
    return { totalRewards: reward, emailsBlacklisted, emailsBlocked }
  })
  const giving = takes({
    id: Named('join product'),
    ...Each(Text, 'email', 'firstname', 'lastname', 'city', 'postalCode'),
  })
  api.post('/dashboard/products/campaigns/coupons/submits', giving, ({ user, body, named, write }) => {
    const campaign = named.product
    checkRunning(campaign)
    const { firstname, lastname, city, postalCode } = body
    const email = addressIn(body.email)
    if (!campaign.has_coupon || !isEmail(email)) refuse(400)
    // Answers with an ordinary result that carries an error, instead of refusing, so `isKept` is
    // cleared by hand where the request has a `write`.
    const decline = (translate: string) => {
      if (write) write.isKept = false
      return { error: true, translate }
    }
    if (refusesMail(email)) return decline('QV_ACTIVITY_CAMPAIGN_RECRUITING_ACTION_BLACKLISTED')
    const given = campaigns.submitsOf(campaign.id).filter(({ kind }) => kind === 'coupon')
    // `max_coupons` is text. With `3`, the fourth request is declined; a missing value or `0`
    // means no limit.
    if (given.length >= (Number(campaign.max_coupons) || Infinity)) return decline('MAX_COUPONS_REACH')
    const reward = Number(campaign.reward_by_opportunity) || 0
    const known = { Email: email, Prénom: firstname, Nom: lastname, 'Code postal': postalCode, Ville: city }
    const form = Object.entries(known).flatMap(([label, value]) => (value ? [{ label, value }] : []))
    keep(campaign, user, { kind: 'coupon', emails: [email], form, reward })
    return { totalRewards: reward }
  })

  /** Pictures are stored as people have turned them. */
  const turnFiles = (sent: (SentFile & { rotate?: number | null })[] = [], person: Person) =>
    Promise.all(sent.map((file) => (file.rotate ? files.turn(file, file.rotate, person) : file)))

  api.post('/dashboard/recruitments/campaigns/submits', takes(application), async ({ user, body, named }) => {
    const { recruitmentCampaignId: _, files: sent, ...application } = body
    const campaign = named.recruiting
    // Turning pictures takes time, so whether the campaign runs is checked after it. Nothing is
    // awaited from there to the storing, so a second application for the same address meets the
    // first one in `wasToldOf`.
    const turned = await turnFiles(sent, user)
    checkRunning(campaign)
    const { first_name, last_name, phone, email, relation } = application
    if (!email || !isEmail(email) || ![first_name, last_name, phone, relation].every(Boolean)) refuse(400)
    if (refusesMail(email)) refuse(403, { error: 'QV_ACTIVITY_CAMPAIGN_RECRUITING_ACTION_BLACKLISTED' })
    if (wasToldOf(campaign.id, [email.toLowerCase()]).length)
      refuse(409, { error: 'QV_ACTIVITY_CAMPAIGN_RECRUITING_ACTION_ERROR' })
    const attachmentIds = files.take(turned, user, {})
    if (campaign.resume_required && !attachmentIds.length) refuse(400)
    const reward = Number(campaign.reward) || 0
    const given = { application: application as Submit['application'], attachmentIds, reward }
    consents.ask(keep(campaign, user, { kind: 'application', ...given }), campaign)
    return { totalRewards: reward }
  })

  api.post('/dashboard/surveys/campaigns/submits', takes(survey), async ({ user, body, named, query }) => {
    const campaign = named.survey
    if (campaign.is_event) refuse(403) // its presenter asks, once people have given the code
    const questions = (body.questions ?? []) as CampaignQuestion[]
    // Files stay grouped by question, so `turned[index]` belongs to `questions[index]`.
    const turned = await Promise.all(questions.map((question) => turnFiles(question.files, user)))
    // Nothing is waited for from here on: a manager could change the questions between the check and the storing.
    checkRunning(campaign)
    // The loop below pairs sent and stored questions by index and relies on this check.
    if (!areSameQuestions(campaign.questions, questions)) refuse(409, { error: 'UI_QUESTIONS_CHANGED' })
    const [own] = submitsOf(campaign, user, 'survey')
    const mayEdit = campaign.allow_to_edit_answers && own && campaigns.isOwn(own, user)
    if (own && !mayEdit) refuse(409, { error: 'UI_ALREADY_ANSWERED' })
    if (isTrue(body.answer_anonymously) && !campaign.anonymous) refuse(409, { error: 'UI_NO_LONGER_ANONYMOUS' })
    if (own) checkSeen(query, toAnswersState(own))
    const attachmentIds: number[] = []
    const answers: CampaignQuestion[] = []
    for (const [index, question] of (campaign.questions ?? []).entries()) {
      const { answer, otherIndexValue, remaining_points } = questions[index]
      // Files of the earlier submission count as kept, for whichever question they are sent.
      const ids = files.take(turned[index], user, { kept: own?.attachmentIds })
      attachmentIds.push(...ids)
      const kept = files
        .records(ids)
        .map((file) => ({ ...file, is_image: file.type.startsWith('image/') })) as CampaignAnswerFile[]
      // Puts the person's own words in place of the title of the open choice. `otherIndex` counts
      // from 1, so 3 changes the choice at position 2. The choice is copied for that, which leaves
      // the campaign's question as it was.
      const offered = question.answers?.map((one, position) =>
        otherIndexValue && position + 1 === question.otherIndex ? { ...one, title: otherIndexValue } : one,
      )
      // An answer of 0 or false is stored, since just null and undefined are left out.
      answers.push({
        ...question,
        ...(offered && { answers: offered }),
        ...(answer != null && { answer }),
        ...(kept.length > 0 && { files: kept }),
        otherIndexValue,
        remaining_points,
      })
    }
    // An edit that doesn't say keeps the earlier choice, and either counts only while the campaign
    // allows anonymous answers.
    const isAnonymous = Boolean(campaign.anonymous && isTrue(body.answer_anonymously ?? own?.isAnonymous))
    // Whoever hides their name later waits for others, as the first time.
    const isShown = Boolean(own?.isShown && own.isAnonymous && isAnonymous)
    const changes = { answers, attachmentIds, isAnonymous, isShown }
    const reward = Number(campaign.reward) || 0
    const kept = own
      ? campaigns.submits.update(own.id, changes)!
      : keep(campaign, user, { kind: 'survey', ...changes, reward })
    // Points belong to the first submission; an edit reports 0.
    return { ...campaigns.surveySubmit(kept, user), totalRewards: own ? 0 : reward }
  })
  api.get('/dashboard/surveys/:id(\\d+)/stats', needs({ id: 'read survey' }), ({ user, named }) => {
    const campaign = named.survey
    // With live feedback, people see the results once they have answered themselves; managers see
    // them in any case.
    const mayLook = campaign.live_feedback && submitsOf(campaign, user, 'survey').length
    if (!mayLook && !campaigns.mayManage(campaign, user)) refuse(403)
    return campaigns.statistics(campaign, user)
  })

  // The page that opens from shared links

  const networks: [RegExp, NetworkName][] = [
    [/facebook|fb\./, 'facebook'],
    [/twitter|\bt\.co|\bx\.com/, 'twitter'],
    [/linkedin|lnkd/, 'linkedin'],
  ]
  // Works for visitors too, so it checks by itself what may be shown: social and recruiting
  // campaigns that have left status 1, or at any status for somebody who may manage them. A job
  // offer that has ended gives a short notice instead of its content.
  pages.get<{ Params: { id: number; personId?: number } }>('/partage/:id(\\d+)/:personId?', (request, reply) => {
    const campaign = found(campaigns.all.get(request.params.id))
    if (!['social', 'recruiting'].includes(campaign.type)) refuse(404)
    const isManaged = request.sender && campaigns.mayManage(campaign, request.sender)
    if (campaigns.statusOf(campaign) === 1 && !isManaged) refuse(404)
    const sharer = server.people.all.get(request.params.personId)
    const from = String(request.headers.referer ?? '')
    // The first pattern that fits the referring address names the network; no address or an
    // unknown one counts as `autre`.
    const network = networks.find(([pattern]) => pattern.test(from))?.[1] ?? 'autre'
    // Counts a click just for a known sharer, while the campaign runs, and not when sharers open
    // their own link.
    if (sharer && sharer !== request.sender && isVisit(request) && campaigns.isRunning(campaign))
      campaigns.countClick(campaign, sharer.id, network)
    const { title, type, social_text, catchy_social_text, documentIds = [], coworkerPictureId } = campaign
    const isOffer = type === 'recruiting'
    if (isOffer && campaigns.statusOf(campaign) === 3)
      return sendPage(reply, title, html`<p>Cette offre n’est plus ouverte.</p>`)
    const notice = campaigns.protectionOf(type)?.mention_share
    const link = server.links.record(campaign.linkId)
    // A job's documents are shown along with its shared files; social campaigns keep theirs off
    // the page.
    const shared = files.records([...(campaign.socialMediaIds ?? []), ...(isOffer ? documentIds : [])])
    const author = campaign.show_author && server.people.all.get(campaign.ownerId)
    const logo = brands.get(Number(campaign.brand?.id))?.logoId
    const addressOf = (id?: number) => `/api/download/attachments/${id}/external.json`
    const content = html`<article>
      ${logo ? html`<img class="logo" src="${addressOf(logo)}" alt="" />` : ''}
      ${shared.map(({ id, name, type }) => {
        const address = addressOf(id)
        if (type.startsWith('image/')) return html`<img src="${address}" alt="${name}" />`
        if (type.startsWith('video/')) return html`<video src="${address}" controls></video>`
        return html`<p><a href="${address}">${name}</a></p>`
      })}
      ${social_text ? formatted(social_text) : html`<p>${catchy_social_text}</p>`}
      ${isOffer ? describeOffer(campaign, files.records(coworkerPictureId ? [coworkerPictureId] : [])[0]) : ''}
      ${
        link
          ? html`<a href="${link.url}">
                ${link.picture_url ? html`<img src="${link.picture_url}" alt="" />` : ''}
                <h2>${link.title || link.url}</h2>
              </a>
              <p>${link.description}</p>`
          : ''
      }
      ${author ? html`<p>${[author.full_name, author.job].filter(Boolean).join(', ')}</p>` : ''}
      ${notice ? html`<p><small>${notice}</small></p>` : ''}
    </article>`
    // The headers allow no scripts on the page. Pictures may come from any https address, because
    // a link's picture can lie on another site, while videos have to come from this server.
    return reply
      .headers({
        'content-type': 'text/html; charset=utf-8',
        'content-security-policy':
          "default-src 'none'; img-src 'self' data: https:; media-src 'self'; style-src 'unsafe-inline'",
      })
      .send(serverPage(campaign.social_title || title, content))
  })
})
