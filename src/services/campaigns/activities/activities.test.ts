/*
 * Checks the sentences, dates, ranks and rewards shown for campaign activities against the real
 * translation files. The tests share the global `Translate`, which is filled with French texts
 * before the first one, so a test that changes it has to put it back.
 */
import { beforeAll, expect, it } from 'vitest'
import { Translate } from '@/core/translations/translate'
import { getRankSuffix } from '@/services/campaigns/achievement/points'
import englishTexts from '@/translations/en/client.json'
import english from '@/translations/en/catalogue.json'
import french from '@/translations/fr/catalogue.json'
import frenchTexts from '@/translations/fr/client.json'
import type { CampaignActivity } from './records'
import { getCandidate, getSummary } from './review'
import { getActivityDate, getModuleInitials, getOwnTexts, getRewardText, hasComments } from './texts'

beforeAll(() => {
  // Where both files hold the same key, the client text wins, because it is spread last.
  Translate.texts = { ...french, ...frenchTexts }
})

/**
 * `more` is spread last, so it can replace the default date. The cast lets a test give only the
 * members it is about.
 */
const activity = (type: CampaignActivity['type'], submit: CampaignActivity['submit'], more = {}) =>
  ({ id: 1, type, created_at: '2026-01-01 08:00:00', submit, ...more }) as CampaignActivity

it('counts the clicks of every share, and the networks without the one that is none', () => {
  // Clicks are texts on purpose: 3 + 4 + 1 must give 8, not "341". "autre" adds its click but
  // isn't counted as a network, hence 2 networks out of 3 entries.
  const networks = ['facebook', 'linkedin', 'autre'].map((name, index) => ({ name, clicks: ['3', '4', '1'][index] }))
  const [action, detail] = getOwnTexts(activity('social', { networks }))
  expect([action, detail]).toEqual([expect.stringContaining('sur 2 réseaux'), expect.stringContaining('8 clic(s)')])
  // Takes entries from the end: 1 leaves only "autre", so no network is mentioned; 2 adds
  // "linkedin", so one is.
  const tell = (count: number) => getOwnTexts(activity('social', { networks: networks.slice(-count) }))[0]
  expect([tell(1), tell(2)]).toEqual(['Vous avez partagé le lien', 'Vous avez partagé le lien sur un réseau social'])
})

/**
 * The texts have a no-break space before the exclamation mark; an ordinary space would make the
 * comparison fail.
 */
const [opportunity, quiz] = [
  'Vous avez généré une opportunité\u00a0!',
  'Vous avez répondu correctement au questionnaire\u00a0!',
]
// The first case has both answers and an email: the joined answers win. `show_comment` alone is
// enough to make an opportunity, while an empty submission counts as a quiz.
it.each<[CampaignActivity['submit'], string, string]>([
  [
    { answers: [{ value: 'Lise' }, { value: 'Roy' }], email: 'a@b.c' },
    opportunity,
    'Vous avez partagé cette opportunité avec Lise Roy',
  ],
  [{ email: 'a@b.c' }, opportunity, 'Vous avez partagé cette opportunité avec a@b.c'],
  [{ email: 'ANONYMIZED_TEXT' }, opportunity, 'Vous avez partagé cette opportunité avec Contenu anonymisé'],
  [{ show_comment: true }, opportunity, 'Merci pour votre participation'],
  [{}, quiz, 'Merci pour votre participation'],
])('tells an opportunity, and with whom it was shared, from a quiz: %o', (submit, ...texts) => {
  expect(getOwnTexts(activity('product', submit))).toEqual(texts)
})

it('shows what people have typed as it stands, and words for what the server has made anonymous', () => {
  const nobody = { first_name: 'ANONYMIZED_NAME', last_name: 'ANONYMIZED_NAME' }
  const tell = (names: object) => {
    // The city is typed as "OTHER", which is also a translation key, to prove that typed text
    // isn't translated. Names are given both directly and in `row`.
    const given = activity('recruiting', { ...names, hasAuthorization: true, row: { ...names, city: 'OTHER' } })
    // Places 0 and 7 are the first name and the city, so a change in the order of the candidate's
    // entries has to be followed here.
    return [getSummary(given), getOwnTexts(given)[1], getCandidate(given)[0].value, getCandidate(given)[7].value]
  }
  expect(tell({ first_name: 'Narcisse' })).toEqual([
    expect.stringMatching(/^Candidature de Narcisse\s+,/),
    'Nous avons reçu la candidature de Narcisse',
    'Narcisse',
    'OTHER',
  ])
  // Both names hold the marker, yet its translation is expected only once.
  expect(tell(nobody).slice(0, 3)).toEqual([
    expect.stringMatching(/^Candidature de Nom anonymisé\s+,/),
    'Nous avons reçu la candidature de Nom anonymisé',
    'Nom anonymisé',
  ])
  // As long as the candidate hasn't agreed, no sentence waits for a name.
  expect(tell({}).slice(0, 2)).toEqual([expect.stringMatching(/^Candidature proposée par/), ''])
})

it('ends ranks as the language does', () => {
  // 11, 12, 13 and 111 end in 1, 2 or 3 but take "th" in English: 111 % 100 is 11, whose tens
  // digit is 1, so the last digit is ignored. 21 goes by its 1 and becomes "21st", but stays
  // "21ème" in French.
  const ranks = [1, 2, 3, 4, 11, 12, 13, 21, 22, 23, 111]
  const write = () => ranks.map((rank) => rank + getRankSuffix(rank)).join(' ')
  expect(write()).toBe('1er 2ème 3ème 4ème 11ème 12ème 13ème 21ème 22ème 23ème 111ème')
  // Kept so that the tests after this one find the French texts again.
  const before = [Translate.texts, Translate.language] as const
  Object.assign(Translate, { texts: { ...english, ...englishTexts }, language: 'en' })
  expect(write()).toBe('1st 2nd 3rd 4th 11th 12th 13th 21st 22nd 23rd 111th')
  Object.assign(Translate, { texts: before[0], language: before[1] })
})

// Pending points need a product whose `rewards` is 0: with `rewards` absent, or for a survey, the
// text is empty.
it.each<[CampaignActivity, string]>([
  [activity('social', { rewards: 5 }), '5 points gagnés'],
  [activity('product', { rewards: 0, reward_by_opportunity: 50 }), '50 points en attente\u00a0!'],
  [activity('survey', { rewards: 0, reward_by_opportunity: 50 }), ''],
  [activity('product', { reward_by_opportunity: 50 }), ''],
])('tells what %o has brought', (given, text) => expect(getRewardText(given)).toBe(text))

it('knows the module, the date and whether there is something to discuss', () => {
  const row = { created_at: '2026-02-02 08:00:00' }
  expect(getModuleInitials(activity('recruiting_share', {}))).toBe('QT')
  // The date of the row wins over that of the activity, which is only used when there is no row.
  expect(getActivityDate(activity('survey', { row, created_at: 'x' }))).toBe(row.created_at)
  expect(getActivityDate(activity('product', {}))).toBe('2026-01-01 08:00:00')
  const discussed = [
    activity('recruiting', {}),
    activity('product', { show_comment: true }),
    activity('product', {}),
    activity('recruiting', {}, { light: true }),
  ]
  // Recruiting can be discussed unless the activity is `light`; a product needs `show_comment`.
  expect(discussed.map(hasComments)).toEqual([true, true, false, false])
})
