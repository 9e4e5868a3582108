/*
 * Checks the entries below a campaign's card by joining their texts in order and comparing the
 * result with French wording. A table varies a few members over one base campaign, and a second
 * test covers the statistics rows for people who may see them. The French texts are set once
 * before all tests and the last test replaces them, so a test that needs French has to stand
 * before it.
 */
import { beforeAll, expect, it } from 'vitest'
import { Translate } from '@/core/translations/translate'
import french from '@/translations/fr/catalogue.json'
import { getModuleWords } from './achievement/points'
import { getEntries } from './entries'
import { getInitials } from './kinds'
import type { Campaign } from './records'

beforeAll(() => {
  Translate.texts = french
})

/**
 * The members of a case are spread over these, so a case states just what differs and may override
 * the status or canParticipate.
 */
const open = { id: 1, title: '', status: 2, canParticipate: true } as const
const quiz = { questions: [{ title: '' }] }
const three = [1, 2, 3].map((id) => ({ id, sumClicks: 4 }))

// A case holds its name, its members and the expected texts. The first expects 20 points and not
// 50: without questions the product counts as answered, which drops the row for the reward, while
// the row for the opportunity shows because there is no quiz.
it.each<[string, Partial<Campaign>, string]>([
  [
    'without a quiz the opportunity comes at once',
    { type: 'product', questions: [], opportunity: true, reward: 50, reward_by_opportunity: 20 },
    '20 points à gagner ! | Faire profiter un proche',
  ],
  [
    'one that has ended promises nothing',
    { type: 'product', questions: [], opportunity: true, reward: 50, reward_by_opportunity: 20, status: 3 },
    '',
  ],
  [
    'an answered quiz that brought nothing',
    { type: 'product', ...quiz, user_already_answered: true, reward: 50, rewards: 0 },
    'Voir mes réponses',
  ],
  [
    'nothing to join',
    { type: 'survey', canParticipate: false, reward: 0 },
    'Vous ne pouvez pas répondre à cette campagne',
  ],
  [
    'ten answers are no crowd',
    {
      type: 'survey',
      submits_count: 10,
      user_already_answered: true,
      live_feedback: true,
      allow_to_edit_answers: true,
    },
    'Résultats | Voir et modifier mes réponses',
  ],
  ['eleven are', { type: 'survey', submits_count: 11, user_already_answered: true }, '11 réponses'],
  [
    'a live survey names its points even when there are none',
    { type: 'survey', is_event: true, reward: 0 },
    '0 points à gagner ! | Participer',
  ],
  ['a live survey that has ended invites nobody', { type: 'survey', is_event: true, status: 3, reward: 5 }, ''],
  [
    'a share waits for clicks',
    { type: 'social', user_already_answered: true, reward: 20, share_limit: 3, totalUserClicks: 2 },
    '20 points en attente ! | Partager',
  ],
  [
    'points are those that the server has given',
    { type: 'recruiting', user_already_answered: true, reward: 100, rewards: 50 },
    "50 points gagnés | Proposer une candidature | Partager l'offre",
  ],
  [
    'a podium needs more clicks than the limit',
    { type: 'social', users: three, totalPodiumClicks: 10, challengeLimit: 10 },
    'Partager',
  ],
  [
    'ten shares are told',
    {
      type: 'social',
      users: three,
      totalPodiumClicks: 11,
      challengeLimit: 10,
      networks: [{ name: 'facebook', shares: 10 }],
    },
    'Partager | Voir mon classement | 10 partages',
  ],
])('%s', (_name, members, texts) => {
  // False leaves out the rows about statistics. No-break spaces in the French texts become plain
  // ones, so the expected strings can be typed as usual.
  const entries = getEntries({ ...open, ...members } as Campaign, false)
  expect(
    entries
      .map(({ text }) => text)
      .join(' | ')
      .replaceAll('\u00a0', ' '),
  ).toBe(texts)
})

it('shows what a campaign has brought to those who may know, once somebody counts', () => {
  // The statistics row ends the list once its number is known. A recruiting campaign without
  // total_clicks has no such row, so its list ends with the link for sharing.
  const last = (members: Partial<Campaign>) => getEntries({ ...open, ...members } as Campaign, true).at(-1)!.text
  expect(last({ type: 'survey', submits: [] })).toBe('Aucune statistique')
  expect(last({ type: 'survey', submits: [{}] })).toBe('Voir les statistiques')
  expect(last({ type: 'recruiting' })).toBe("Partager l'offre")
})

// The pattern knows unaccented letters only: "Été" gives its "t", as both accented letters are
// dropped. A title without any such letter falls back to its first character.
it('takes the initials of plain letters', () => {
  expect(['Quorvel Spark', 'Products & Opportunities', 'Été serein', '产品'].map(getInitials)).toEqual([
    'QS',
    'PO',
    'ts',
    '产',
  ])
})

it('names a module in two words, without the sign between them', () => {
  Translate.texts = { QV_PRODUCT_TITLE: 'Produkte & Chancen' }
  expect(getModuleWords('product')).toEqual(['Produkte', 'Chancen'])
})
