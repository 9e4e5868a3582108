import { beforeAll, expect, it } from 'vitest'
import { Translate } from '@/core/translations/translate'
import french from '@/translations/fr/catalogue.json'
import type { CampaignActivity } from './records'
import { getActivityDate, getModuleInitials, getOwnTexts, getRewardText, hasComments } from './texts'

beforeAll(() => {
  Translate.texts = french
})

const activity = (type: CampaignActivity['type'], submit: CampaignActivity['submit'], more = {}) =>
  ({ id: 1, type, created_at: '2026-01-01 08:00:00', submit, ...more }) as CampaignActivity

it('counts the clicks of every share, and the networks without the one that is none', () => {
  const networks = ['facebook', 'linkedin', 'autre'].map((name, index) => ({ name, clicks: ['3', '4', '1'][index] }))
  const [action, detail] = getOwnTexts(activity('social', { networks }))
  expect([action, detail]).toEqual([expect.stringContaining('sur 2 réseaux'), expect.stringContaining('8 clic(s)')])
})

it.each<[CampaignActivity['submit'], string]>([
  [
    { answers: [{ value: 'Lise' }, { value: 'Roy' }], email: 'a@b.c' },
    'Vous avez partagé cette opportunité avec Lise Roy',
  ],
  [{ email: 'a@b.c' }, 'Vous avez partagé cette opportunité avec a@b.c'],
  [{}, 'Merci pour votre participation'],
])('tells with whom an opportunity was shared: %o', (submit, detail) => {
  expect(getOwnTexts(activity('product', submit))[1]).toBe(detail)
})

it.each<[CampaignActivity, string]>([
  [activity('social', { rewards: 5 }), '5 points gagnés'],
  [activity('product', { rewards: 0, reward_by_opportunity: 50 }), '50 points en attente\u00a0!'],
  [activity('survey', { rewards: 0, reward_by_opportunity: 50 }), ''],
  [activity('product', { reward_by_opportunity: 50 }), ''],
])('tells what %o has brought', (given, text) => expect(getRewardText(given)).toBe(text))

it('knows the module, the date and whether there is something to discuss', () => {
  const row = { created_at: '2026-02-02 08:00:00' }
  expect(getModuleInitials(activity('recruiting_share', {}))).toBe('QT')
  expect(getActivityDate(activity('survey', { row, created_at: 'x' }))).toBe(row.created_at)
  expect(getActivityDate(activity('product', {}))).toBe('2026-01-01 08:00:00')
  const discussed = [
    activity('recruiting', {}),
    activity('product', { show_comment: true }),
    activity('product', {}),
    activity('recruiting', {}, { light: true }),
  ]
  expect(discussed.map(hasComments)).toEqual([true, true, false, false])
})
