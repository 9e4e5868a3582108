/*
 * Checks how texts are loaded, laid over each other, switched and filled, and how numbers, plurals
 * and punctuation follow the language. Requests are answered by answerRequests(), whose list also
 * shows how often the server was asked. The tests share one Translate object, so its language,
 * texts and completeness pass from one test to the next and their order matters.
 */
import { beforeEach, expect, test } from 'vitest'
import dayjs from 'dayjs'
import { computed } from 'vue'
import '@/core/moments'
import { clearCaches } from '@/core/cache'
import { Config } from '@/core/config/config'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests, refuse } from '@/core/testing'
import german from '@/translations/de/client.json'
import spanish from '@/translations/es/client.json'
import { I18n } from './catalogues'
import { fill } from './expressions'
import { figureFormat, percentFormat, typedFormat } from './figures'
import { byNumber } from './plural'
import { forOneOrMore, punctuate } from './punctuation'
import { t, tHtml, Translate } from './translate'

// Resetting I18n makes a test ask for custom translations anew, so that requests can be counted
// from zero. Translate itself keeps its state.
beforeEach(() => {
  setUpPlatform()
  I18n.resetCache()
})

// Case doesn't matter, but a region isn't cut off: "en-US" gives French, not English.
test.each([
  ['nl', 'nl-be'],
  ['NL-BE', 'nl-be'],
  ['de', 'de'],
  ['dech', 'dech'],
  ['en-US', 'fr'],
  ['', 'fr'],
])('the asked language "%s" is %s', (asked, code) => {
  expect(I18n.resolveLanguage(asked)).toBe(code)
})

test('the browser decides unless it speaks the language of the build', () => {
  // "fr-FR" contains the build's "fr", so the plain "fr" is used; an empty browser language gives
  // the build's as well.
  expect(['fr-FR', 'it', ''].map((language) => Translate.getPreferredLanguage(language))).toEqual(['fr', 'it', 'fr'])
})

test('French, the language, the build and the platform are laid over each other', async () => {
  // The three keys tell the layers apart: DISABLE is changed by the build, ENABLE by the build and
  // then the platform, and LOGIN_CONNECTION in French alone, which must not replace the English
  // text.
  I18n.override = { fr: { LOGIN_CONNECTION: 'build fr' }, en: { DISABLE: 'build', ENABLE: 'build' } }
  const custom = JSON.stringify({ en: { ENABLE: 'platform' } })
  const requests = answerRequests({ 'GET /custom_translations': custom })
  const english = await I18n.loadTranslations({ key: 'en' })
  expect(english).toMatchObject({ DISABLE: 'build', ENABLE: 'platform', LOGIN_CONNECTION: 'Sign in' })

  const french = await I18n.loadTranslations({ withCustomTranslations: false })
  // French lies beneath English, so no French key may be absent from the English result.
  expect(Object.keys(french).filter((key) => !(key in english))).toEqual([])
  const plain = await I18n.loadTranslations({ key: 'en', withCustomTranslations: false })
  // Three loads but one request: the two without custom translations don't ask the server.
  expect([plain.ENABLE, requests.length]).toEqual(['build', 1])
})

// The server sends the custom translations as JSON within a text, so a record counts as a wrong
// answer too.
test.each([
  ['an error', refuse(500)],
  ['a record instead of text', { en: {} }],
  ['nothing', null],
])('the client speaks without custom translations: %s', async (_, answer) => {
  answerRequests({ 'GET /custom_translations': answer })
  expect(await I18n.loadTranslations({ key: 'en' })).toHaveProperty('DISABLE')
})

test('a language that cannot be loaded leaves the current one in place', async () => {
  answerRequests({ 'GET /custom_translations': '{}' })
  Config.overrideCurrentPlatform({ language: 'xx' })
  // use() passes the error on only while no language is set. A test placed before this one must
  // therefore not switch the language.
  await expect(Translate.use('klingon')).rejects.toThrow()
  const texts = JSON.stringify({ en: { BOOTSTRAP_FAILED_ACTION: 'Refresh the page' } })
  document.body.innerHTML = `<script type="application/json" id="start-texts">${texts}</script>`
  // This fills the texts but leaves the language empty. The English entry is found because the
  // test's browser speaks English.
  Translate.useStartTexts()
  expect(t('BOOTSTRAP_FAILED_ACTION')).toBe('Refresh the page')
  await Translate.use('en')
  // The same failure is now swallowed, as English is there to stay with.
  await Translate.use('klingon')
  expect(Translate.language).toBe('en')
})

test('each language brings its own names of controls and its punctuation', async () => {
  answerRequests({ 'GET /custom_translations': '{}' })
  await Translate.use('en')
  expect([t('UI_CLOSE'), punctuate('Open', ':', 'plan.pdf')]).toEqual(['Close', 'Open: plan.pdf'])
  // use() has set the date library to "en-gb" too, which puts the day before the month.
  expect(dayjs('2027-01-06').format('LL')).toBe('6 January 2027')
  await Translate.use('cs')
  // The code "cs" stands for Chinese here: a wide colon without a space after it, and no "(s)" for
  // the plural.
  expect([t('UI_CLOSE'), punctuate('打开', ':', 'plan.pdf'), forOneOrMore('职位')]).toEqual([
    '关闭',
    '打开：plan.pdf',
    '职位',
  ])
  await Translate.use('fr')
  expect([t('UI_CLOSE'), punctuate('Trouvé', '!'), forOneOrMore('Poste')]).toEqual([
    'Fermer',
    'Trouvé\u00a0!',
    'Poste(s)',
  ])
})

test('the first page begins with the texts that it may ask for; all others follow, in each language', async () => {
  const requests = answerRequests({ 'GET /custom_translations': '{}' })
  const read = () => t('UI_PHP_EXTENSIONS')
  // A computed value is kept until something it has read changes. A missing text makes hasText()
  // read isComplete, so complete() has this one computed again although the texts remain the same
  // object.
  const shown = computed(read)
  await Translate.use('es')
  expect([shown.value, t('POST_DELETE')]).toEqual(['UI_PHP_EXTENSIONS', 'Eliminar la publicación'])
  clearCaches() // somebody's session begins
  await Translate.complete()
  // Still one request: the custom translations outlast clearCaches() and serve both loads.
  expect([shown.value, requests.length]).toEqual([spanish.UI_PHP_EXTENSIONS, 1])
  await Translate.use('dech')
  expect(read()).toBe(german.UI_PHP_EXTENSIONS)
  await Translate.use('fr')
  expect(read()).toBe('Extensions PHP')
})

// Portugal leaves four figures ungrouped and counts 0 as plural, which needs the tag "pt-PT":
// plain "pt" follows Brazil.
test.each([
  ['dech', '4’946', 'other'],
  ['de', '4.946', 'other'],
  ['pt', '4946', 'other'],
  ['fr', '4 946', 'one'],
])('%s writes %s, and counts nothing as %s, as its region does', async (language, written, nothing) => {
  answerRequests({ 'GET /custom_translations': '{}' })
  await Translate.use(language)
  // The blank between thousands is a special one and the Swiss apostrophe may be straight or
  // curly, so both are evened out first.
  expect(figureFormat(4946).replace(/\s/g, ' ').replace("'", '’')).toBe(written)
  expect(byNumber(0, 'one', 'other')).toBe(nothing)
})

test('Swiss texts are spelt as in Switzerland', async () => {
  answerRequests({ 'GET /custom_translations': '{}' })
  const texts = Object.entries(await I18n.loadTranslations({ key: 'dech' }))
  // Goes through the whole catalogue, so a German text with ß or „…“ that lacks a Swiss version
  // fails here.
  expect(texts.filter(([, text]) => /[ß„“]/.test(text))).toEqual([])
  expect(texts.find(([key]) => key === 'UI_CLOSE')).toEqual(['UI_CLOSE', 'Schliessen'])
})

test('texts are filled through their expressions, and values bring no markup of their own', () => {
  Translate.texts = {
    PLAIN: "{{ user.name }}{{ missing }} le {{ date | date: 'dd/MM/yyyy à HH:mm' }}, {{ status | uppercase }}",
    BOLD: '<b>{{ name }}</b>',
    BROKEN: null as unknown as string,
  }
  const date = new Date(2024, 2, 5, 9, 7)
  // "$&" would repeat the match if it were used as a replacement pattern; it must arrive as typed.
  // The missing value leaves nothing behind.
  expect(t('PLAIN', { user: { name: '$& <i>' }, date, status: 'lu' })).toBe('$& <i> le 05/03/2024 à 09:07, LU')
  expect(tHtml('BOLD', { name: '<img src=x>' })).toBe('<b>&lt;img src=x&gt;</b>')
  // A null text falls back to its key, and "toString" isn't taken from the object's prototype.
  expect([t('BROKEN'), t('toString')]).toEqual(['BROKEN', 'toString'])
})

test('numbers are written as the language does, and what people have typed keeps its digits', () => {
  // Numbers go by the page's language, not by Translate.language, so setting it here is enough.
  document.documentElement.lang = 'fr'
  const plain = (text: string) => text.replace(/\s/g, ' ')
  expect(['42.00', 12345.678, '', null, 'N/A'].map((value) => plain(figureFormat(value)))).toEqual([
    ...['42', '12 345,68', '', '', 'N/A'],
  ])
  expect(plain(percentFormat(200 / 3))).toBe('66,67 %')
  const typed = ['42.00', '2026', 12345.678, '007', '1.50', '12345678901234567890', null]
  // "007" and a number of twenty digits, too large to be held exactly, stay as typed. The others
  // lose idle zeros and get a comma, but no sign between thousands.
  expect(typed.map(typedFormat)).toEqual(['42', '2026', '12345,678', '007', '1,5', '12345678901234567890', ''])
  // String alone would give "12345", so the grouping comes from fill().
  expect(plain(fill('{{ count }} participants', { count: 12345 }, String))).toBe('12 345 participants')
})
