/*
 * Follows a campaign through its form: created blank or opened from a stored record, searched for
 * problems, changed, and turned into the body that is sent. Most tests lay a few members over a
 * blank campaign, so each row shows only what matters to it. The signed-in user and the reward
 * settings are shared state that the helpers read by themselves, which is why both are reset
 * before each test. Several helpers change the records they are given, so within a test the order
 * of the calls counts.
 */
import { beforeEach, expect, test } from 'vitest'
import { Config } from '@/core/config/config'
import type { UserRecord } from '@/core/user/records'
import { Translate } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import type { Campaign, CampaignQuestion, CampaignType } from '@/services/campaigns/records'
import type { Level } from '@/services/people/organisation/records'
import { getFirstTarget, hasPermissionToTarget, nameStores, restrict, type Offered } from './audience'
import { createCampaign } from './blank'
import { getListOf, toCampaignBody } from './body'
import { openCampaign } from './openCampaign'
import { findProblems } from './problems'
import {
  addOther,
  dropVainCondition,
  followAnswers,
  followQuestions,
  keepLegends,
  keepLiveQuestions,
} from './questions'
import type { CampaignModel, TargetCode } from './records'
import { onChangeNoPoints } from './rewards'

/**
 * The one level matters: without any, `hasPermissionToTarget` refuses code 4 to everybody.
 */
const offered = {
  workspaces: [
    { id: 4, name: 'Alpha' },
    { id: 9, name: 'Beta' },
  ],
  levels: [{ id: 7, name: 'Nantes', index: 2, users: '12' }],
  levelConfigs: [],
  organizationalUnits: [],
} as unknown as Offered

/**
 * Replaces the whole user, so nothing from an earlier restriction remains. The role must be the
 * one that `campaignKinds` names as manager of the kind tested, otherwise the restriction has no
 * effect.
 */
const restrictTo = (role: string, code: string, more: Partial<UserRecord> = {}) =>
  (User.user = { id: 1, campaign_restricted_targets: { [role]: code }, ...more } as unknown as UserRecord)
// A user without restrictions counts as code 0, which every audience allows.
beforeEach(() => {
  User.user = { id: 1 } as UserRecord
  Config.rewards_management = undefined
})

/**
 * No stores are passed here, so typed store names aren't compared with any list.
 */
const texts = (model: Partial<CampaignModel> & { type: CampaignType }, isDraft = false) =>
  findProblems({ ...createCampaign(model.type), ...model }, isDraft).map(({ text }) => text)
const written = { title: 'A', text: '<p>B</p>', reward: 5 }
const ended = { hasSchedule: true, endDate: '2020-03-02 08:00:00' }
const expiry = { ...ended, closingDate: '2020-03-09 08:00:00' }
const quiz = { questions: [{ title: 'Q', correct: 0, answers: [{ title: 'A' }] }] }

test.each<[string, Partial<CampaignModel> & { type: CampaignType }, string]>([
  ['nothing', { type: 'social' }, 'NO_TITLE NO_TEXT NO_NETWORKS UI_NOTHING_TO_SHARE NO_REWARD'],
  [
    'one untitled question',
    { type: 'survey', ...written, questions: [{ title: 'A' }, { title: ' ' }] },
    'NO_QUESTIONS',
  ],
  ['neither quiz nor opportunity', { type: 'product', ...written, noQuizz: true }, 'MUST_HAVE_QUIZZ_OR_OPPORTINUTY'],
  [
    'an opportunity without form or points',
    { type: 'product', ...written, ...quiz, hasOpportunity: true, opportunity: true, form: [] },
    'NO_OPPORTUNITY_QUESTIONS NO_REWARD_OPPORTUNITY',
  ],
  ['points that are taken away', { type: 'survey', ...written, ...quiz, reward: -20 }, 'NO_REWARD'],
  ['no points at all', { type: 'survey', ...written, ...quiz, reward: 0, noPoints: true }, ''],
  [
    'a start without an end',
    { type: 'survey', ...written, ...quiz, hasSchedule: true, startDate: 'x' },
    'NO_VALID_DATES',
  ],
  [
    'a running one needs its end only',
    { type: 'survey', ...written, ...quiz, status: 2, hasSchedule: true, endDate: 'x' },
    '',
  ],
  [
    'a closed mission, which keeps its start',
    { type: 'mission', ...written, steps: [{ title: 'A' }], levelsWritten: ['A'], status: 3, ...expiry },
    '',
  ],
  ['an end that has passed', { type: 'survey', ...written, ...quiz, status: 2, ...ended }, 'UI_END_PASSED'],
  [
    'points that are fixed since people have taken part',
    { id: 1, type: 'recruiting', ...written, jobDescription: 'A', reward: null, submits_count: 1 },
    '',
  ],
  ['a coupon of an e-mail that is no longer sent', { type: 'product', ...written, ...quiz, has_coupon: true }, ''],
  ['a segment without values', { type: 'survey', ...written, ...quiz, target: '4' }, 'UI_CAMPAIGN_FOR_NOBODY'],
  ['user groups, but none', { type: 'survey', ...written, ...quiz, target: '5' }, 'UI_CAMPAIGN_FOR_NOBODY'],
  ['a switch of another kind', { type: 'survey', ...written, ...quiz, hasDistinguishReward: true }, ''],
  [
    'a mission for nobody',
    { type: 'mission', ...written, steps: [{ title: 'A' }] },
    'UI_MISSION_FOR_NOBODY NO_VALID_DATES UI_MISSION_NEEDS_EXPIRY',
  ],
])('%s', (_, model, expected) => {
  // Joining the texts checks their order too. The prefix goes only at the start of a word:
  // `CAMPAIGN_NO_TITLE` becomes `NO_TITLE`, but `UI_CAMPAIGN_FOR_NOBODY` stays whole, as an
  // underscore is no word boundary.
  expect(
    texts(model)
      .join(' ')
      .replace(/\bCAMPAIGN_/g, ''),
  ).toBe(expected)
})

test('a mission without dates expires never; a draft that has lost its dates is asked for them', () => {
  // The record has no dates at all, so only the status decides. For a running mission, even the
  // stored `true` for automatic validation is turned off.
  const open = (status: number) =>
    openCampaign({ id: 1, type: 'mission', status, autoValidationAfterExpiredDate: true } as Campaign, offered)
  expect(open(2)).toMatchObject({ hasSchedule: false, autoValidationAfterExpiredDate: false })
  expect(open(1)).toMatchObject({ hasSchedule: true, autoValidationAfterExpiredDate: true })
})

test('a quiz whose right answer is deleted has none, until one is chosen', () => {
  const question: CampaignQuestion = { title: 'Q', correct: 1, answers: [{ title: 'A' }, { title: 'B' }] }
  // The callback gives the new index for an old one, or null for an answer that is gone. Here 0
  // stays 0 and 1 is deleted, so `correct`, which was 1, points to nothing. The question itself is
  // changed, and the product below uses it. A draft may be saved like that.
  followAnswers([question], 0, (old) => (old ? null : 0))
  const product = { type: 'product' as const, ...written, questions: [question] }
  expect([texts(product), texts(product, true)]).toEqual([['UI_QUIZ_WITHOUT_ANSWER'], []])
})

// A picture can stand for the words of a radio answer, but not where points are divided. A range
// needs both ends, and they may be text or numbers: from '0' to 3 is fine, from 5 to '5' leaves no
// choice.
test.each<[string, Partial<CampaignQuestion>, string[]]>([
  ['checkbox', { answers: [{ title: 'A' }, { title: ' ' }] }, ['UI_ANSWERS_NEED_WORDS']],
  ['radio', { answers: [{ title: '', document: { id: 1 } as never }] }, []],
  ['division', { answers: [{ title: '', document: { id: 1 } as never }], points: 5 }, ['UI_ANSWERS_NEED_WORDS']],
  ['division', { answers: [{ title: 'A' }] }, ['UI_SHARING_NEEDS_POINTS']],
  ['free_text', {}, ['UI_ONLY_EXPLANATIONS']],
  ['text', { answers: [{ title: '' }] }, []],
  ['range', { answers: [{ title: '', min: 5, max: '5' }] }, ['UI_RANGE_NEEDS_ROOM']],
  ['range', { answers: [{ title: '', min: '0', max: 3 }] }, []],
  ['range', { answers: [{ title: '', max: 3 }] }, ['UI_RANGE_NEEDS_ROOM']],
  ['text', { conditional: true }, ['UI_CONDITION_NEEDS_ANSWER']],
])('whoever launches a survey has given people something to answer with: %s %j', (type, more, faults) => {
  const questions = [{ title: 'Q', type: { type }, ...more }] as CampaignQuestion[]
  const survey = { type: 'survey' as const, ...written, questions }
  // The same survey three times: launched, it has the faults; as a draft, it has none; and once
  // three people have taken part, its questions are no longer held against it.
  expect([texts(survey), texts(survey, true), texts({ ...survey, id: 1, submits_count: 3 })]).toEqual([faults, [], []])
})

// Blank entries are skipped, and case, accents and extra spaces don't count. The name must be
// whole, though: 'Nantes' alone isn't 'Orival Nantes'. Addresses are separated by commas, so two
// with only a space between them are one wrong entry. Without `email_opportunity`, they aren't
// checked.
test.each<[Partial<CampaignModel>, string[]]>([
  [{ levelsWritten: ['Orival Lile', '', ' orival  evry', 'Nantes'] }, ['Orival Lile, Nantes']],
  [{ levelsWritten: [' orival evry', ''] }, []],
  [{ type: 'product', email_opportunity: true, emails_cc: 'Jo Roy <jo@demo.test>, li@demo.test, ' }, []],
  [
    { type: 'product', email_opportunity: true, emails_bcc: 'jo@demo.test li@demo.test, Li' },
    ['jo@demo.test li@demo.test, Li'],
  ],
  [{ type: 'product', emails_bcc: 'Li' }, []],
])('names typed stores that nobody has, and addresses that are none: %j', (model, named) => {
  // The question mark tells these two texts from the other problems of a nearly empty campaign,
  // which the filter below drops.
  Translate.texts = { UI_NO_STORE_NAMED_X: '? {{ names }}', UI_NOT_ADDRESS_X: '? {{ names }}' }
  const stores = [{ name: 'Orival Évry' }, { name: 'Orival Nantes' }] as Level[]
  const campaign = { ...createCampaign(model.type ?? 'mission'), ...model }
  const texts = findProblems(campaign, false, stores).map(({ text }) => text)
  expect(texts.filter((text) => text.startsWith('?'))).toEqual(named.map((names) => `? ${names}`))
})

test('stores that somebody has typed are sent by their own names', () => {
  const stores = [{ name: 'Orival\u00a0Évry' }, { name: 'Orival Nantes' }] as Level[]
  // The first name comes back with its no-break space, exactly as the store has it. The empty line
  // stays too, so the lines keep their places.
  expect(nameStores([' orival  evry', 'ORIVAL NANTES', ''], stores)).toEqual(['Orival\u00a0Évry', 'Orival Nantes', ''])
})

test('a draft asks for no dates', () => {
  // `createCampaign` switches the schedule on for missions, so a launch would ask for dates here.
  const mission = { type: 'mission' as const, ...written, steps: [{ title: 'A' }], levelsWritten: ['', 'Nantes'] }
  expect(texts(mission, true)).toEqual([])
})

test('sends what the form knows and keeps the rest, files apart, and leaves the form as it is', () => {
  const stored = {
    id: 3,
    type: 'survey',
    title: 'A',
    reward: 0,
    startDate: '2026-05-04 14:37:00',
    notificationText: 'Hé',
    documents: [{ id: 8 }, { id: 9 }],
    comments: [{}],
    likes: [{}],
    unknown: 'kept',
    target: 3,
    workspaces_target_selected: ['9', 5],
    questions: [{ title: 'Q' }],
  } as unknown as Campaign
  const model = openCampaign(stored, offered)
  // A stored reward of 0 is read as `noPoints`, and a start date as a schedule. The code 3 becomes
  // text, and '9' finds the workspace 9 although one is text and the other a number. Nothing
  // offered has the id 5, so it is left out of the field.
  expect(model).toMatchObject({ noPoints: true, hasSchedule: true, target: '3', workspaces_target: [{ id: 9 }] })
  // Removes the stored file 8, keeps 9 and adds one without an id. The body must then list 9 under
  // `documents` and only the new one under `attachments`.
  model.attachments = [...model.attachments!.slice(1), { name: 'b', type: 'x', hard_name: 'new' }]
  const before = JSON.stringify(model)
  const body = toCampaignBody(model, 'save') as unknown as Record<string, unknown>
  expect(body).toMatchObject({
    documents: [{ id: 9 }],
    attachments: [{ hard_name: 'new' }],
    startDate: '2026-05-04 14:37:00',
    notificationText: 'Hé',
    unknown: 'kept',
  })
  // Looks for the names themselves, as a member that is present but undefined would pass a
  // comparison of values.
  expect(['comments', 'likes', 'hasSchedule', 'noPoints'].filter((name) => name in body)).toEqual([])
  // The model has no status, which counts as a draft, so saving it as one drops the dates.
  expect(toCampaignBody(model, 'draft')).toMatchObject({ startDate: null, endDate: null })
  // A colleague has launched it while somebody saw a draft.
  expect(toCampaignBody({ ...model, status: 2 }, 'draft')).toMatchObject({ startDate: '2026-05-04 14:37:00' })
  expect(JSON.stringify(model)).toBe(before)
})

// The dates lie so far off that the clock doesn't matter. A start that has passed means running
// even without a status.
test.each<[Partial<Campaign>, string]>([
  [{ status: 2 }, 'running'],
  [{ status: 3, closingDate: '2999-01-01 00:00:00' }, 'closed'],
  [{ startDate: '2999-01-01 00:00:00' }, 'coming'],
  [{ startDate: '2001-01-01 00:00:00' }, 'running'],
  [{ startDate: null }, 'draft'],
])('%j is found again among those that are %s', (campaign, list) => expect(getListOf(campaign)).toBe(list))

test('managers aim at whom they may', () => {
  const allowed = (type: CampaignType) =>
    (['0', '1', '2', '3', '4', '5'] as TargetCode[])
      .filter((code) => hasPermissionToTarget(code, type, offered.levels))
      .join('')
  expect([allowed('social'), getFirstTarget('social', offered.levels)]).toEqual(['012345', '1'])
  restrictTo('ROLE_RS', '1')
  // Code 1 is allowed for every audience whose entry in `allowedFor` contains a 1: that leaves out
  // 0 and 2.
  expect(allowed('social')).toBe('1345')
  restrictTo('ROLE_RS', '3', { campaign_restricted_workspaces: { ROLE_RS: ['9'] } })
  // Code 3 allows workspaces only. As 1 is then refused, the first target falls back to the
  // manager's own code.
  expect([allowed('social'), getFirstTarget('social', offered.levels)]).toEqual(['3', '3'])
  const fresh = createCampaign('social')
  expect(restrict(fresh, offered).workspaces.map(({ id }) => id)).toEqual([9])
  // A choice of others beyond that can't be changed, so everything is offered for display.
  const foreign = { ...fresh, id: 1, workspaces_target_selected: [4] }
  expect(restrict(foreign, offered).workspaces).toHaveLength(2)
  // Missions get 4 before any permission is looked at, even where there are no levels.
  expect(getFirstTarget('mission', [])).toBe('4')
})

test('the platform proposes points, and fixes them where it wants', () => {
  Config.rewards_management = {
    product: { reward: 50, reward_by_opportunity: 200, force_default_values: true },
    survey: { reward_by_opportunity: 200 },
  }
  expect(createCampaign('product')).toMatchObject({
    reward: 50,
    reward_by_opportunity: 200,
    forceDefaultRewardValues: true,
  })
  const survey = createCampaign('survey')
  // Points for an opportunity are configured for surveys too, but aren't taken over, and the
  // missing `reward` leaves the field empty rather than 0.
  expect([survey.reward, survey.reward_by_opportunity]).toEqual([null, undefined])
  // `noPoints` is set first, because `onChangeNoPoints` reacts to a switch that has already
  // changed.
  Object.assign(survey, { noPoints: true, hasDistinguishReward: true })
  onChangeNoPoints(survey)
  expect(survey).toMatchObject({ reward: 0, reward_message: '', hasDistinguishReward: false })
})

test('"other" stays last, and conditions stay on their question and answer', () => {
  const of = (type: string, title: string, more = {}) => ({ title, type: { type }, ...more }) as CampaignQuestion
  const [a, b, c] = [{ title: 'A' }, { title: 'B' }, { title: 'C' }]
  const first = of('radio', '1', { answers: [a, b] })
  const last = of('text', '2', { conditional: true, conditionQuestionIndex: 0, conditionValueIndex: 1 })
  addOther(first)
  // `otherIndex` counts from 1: "other" is the third answer, at index 2. The condition's indexes
  // count from 0.
  expect(first.otherIndex).toBe(3)
  // The callback is given indexes from 0. "Other" moves from 2 to 3 and, with the removal below,
  // back to 2, so `otherIndex` ends at 3 again. The condition's answer goes from 1 to 1 and then
  // to 0.
  followAnswers([first, last], 0, (old) => [0, 1, 3][old]) // an answer was inserted before "other"
  followAnswers([first, last], 0, (old) => (old ? old - 1 : null)) // the first answer was removed
  expect([first.otherIndex, last.conditionValueIndex]).toEqual([3, 0])

  const file = of('file', '0')
  const live = keepLiveQuestions([
    file,
    { ...first, answers: [{ ...c, document: { id: 1 } as never }] },
    { ...last, conditionQuestionIndex: 1 },
  ])
  // The file question is dropped, so the one after it moves from 1 to 0, and the condition that
  // points to it has to follow.
  expect(live.map(({ title, conditionQuestionIndex }) => [title, conditionQuestionIndex])).toEqual([
    ['1', undefined],
    ['2', 0],
  ])
  expect(live[0].answers).toEqual([c])
  // The list is already in its new order when the callback tells where each question went. The
  // condition would now point from question 0 to question 1, which is asked later, so both indexes
  // are cleared. `conditional` stays on, and a new choice can be made.
  followQuestions([last, first], (old) => 1 - old) // the question now comes after its condition
  expect(last).toMatchObject({ conditional: true, conditionQuestionIndex: null, conditionValueIndex: null })
})

test('what explains a question stays when its first answer moves, and no question waits for an answer in vain', () => {
  const [first, second] = [{ title: 'A', explanations: 'Une seule fois' }, { title: 'B' }]
  keepLegends(first, second)
  expect([first, second]).toEqual([{ title: 'A' }, { title: 'B', explanations: 'Une seule fois' }])

  const waiting = { title: '2', conditional: true, conditionQuestionIndex: 0, conditionValueIndex: 1 }
  const after = (type: 'radio' | 'text', more = {}) =>
    dropVainCondition({ ...waiting, ...more }, [{ title: '1', type: { type } }]).conditionQuestionIndex
  // Only a question with answers to choose from can be waited for, and only if one of them is
  // chosen. A text question, or no chosen answer, clears the condition.
  expect([after('radio'), after('text'), after('radio', { conditionValueIndex: null })]).toEqual([0, null, null])
  expect(after('radio', { conditional: false })).toBeNull()

  const questions = [
    { title: '1', type: { type: 'radio' } },
    { ...waiting, conditionValueIndex: null },
  ]
  const survey = { ...createCampaign('survey'), questions: questions as CampaignQuestion[] }
  const conditionIn = (saving: 'draft' | 'launch') =>
    toCampaignBody(survey, saving).questions![1].conditionQuestionIndex
  // While it is a draft, the half-made condition is sent as it stands, so that work on it can go
  // on. At launch it is cleared, as no answer could ever fulfil it.
  expect([conditionIn('draft'), conditionIn('launch')]).toEqual([0, null])
})
