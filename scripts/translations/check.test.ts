/*
 * Holds the texts in `src/translations` against the rules of `findFaults`, against the French
 * texts and against the keys that the code asks for. The folders are listed once, when the module
 * loads, and each gets cases of its own, so a new language is checked as soon as its folder is
 * there. French is the measure for the others. Further cases try `findAsked` and `findFaults`
 * themselves on small inputs with known results.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { describe, expect, it } from 'vitest'
import englishPlatform from '../../server/demo/texts/english.json'
import germanPlatform from '../../server/demo/texts/german.json'
import { type Catalogue, findFaults } from './check'
import { findAsked } from './places'
import unshown from './unshown.json'

const sources = join(import.meta.dirname, '../../src')
const folder = join(sources, 'translations')
const codes = readdirSync(folder)
const read = (file: string) => readFileSync(join(folder, file), 'utf8')
const parse = (file: string) => JSON.parse(read(file)) as Catalogue
/**
 * Each folder must hold a `catalogue.json`: without it, reading throws here, before a single test
 * has run.
 */
const catalogues = new Map(codes.map((code) => [code, parse(`${code}/catalogue.json`)]))
const french = catalogues.get('fr')!

/**
 * Keys are ordered by their character codes, not by the rules of a language, so `Z` comes before
 * `a`. The indentation of one blank and the newline at the end count too, since the files are
 * compared as text.
 */
const sorted = (texts: Catalogue) =>
  `${JSON.stringify(Object.fromEntries(Object.entries(texts).sort(([a], [b]) => (a < b ? -1 : 1))), null, 1)}\n`

describe.each([...catalogues])('the catalogue %s', (code, catalogue) => {
  it('holds the right keys, and texts that the screens can use', () => {
    expect(findFaults(code, catalogue, french)).toEqual([])
  })
})

it.each([
  ['en', englishPlatform],
  ['dech', germanPlatform],
])('the texts that the demo platform adds in %s fit their places too', (code, texts) => {
  // The demo may add texts to a catalogue but not replace one that is there.
  expect(Object.keys(texts).filter((key) => key in catalogues.get(code)!)).toEqual([])
  // Laid over the French catalogue so that no key is missing, and checked under its code because
  // that leaves out the comparison with French.
  expect(findFaults('fr', { ...french, ...texts }, french)).toEqual([])
})

const clientTexts = parse('fr/client.json')

it.each(codes)('the texts of %s are sorted, one a line', (code) => {
  for (const file of readdirSync(join(folder, code)))
    expect(read(`${code}/${file}`)).toBe(sorted(parse(`${code}/${file}`)))
})

it.each(codes)('the client has all its own texts in %s, with the same values', (code) => {
  // Swiss German starts from the German file, and its own texts, spread last, win over it.
  const own = { ...(code === 'dech' && parse('de/client.json')), ...parse(`${code}/client.json`) }
  // Sorting lets a translation use the values in another order. They are compared as written,
  // blanks included: `{{a}}` and `{{ a }}` differ.
  const getValues = (text = '') => (text.match(/\{\{[^{}]*\}\}/g) ?? []).toSorted().join()
  const isCompared = (key: string) => !(key in french) // else they are words for what a catalogue leaves to French
  const faults = Object.keys({ ...clientTexts, ...own })
    .filter(isCompared)
    .flatMap((key) => {
      if (!(key in own)) return [`${key}: missing`]
      if (!(key in clientTexts)) return [`${key}: unknown in French`]
      const [values, expected] = [getValues(own[key]), getValues(clientTexts[key])]
      return values === expected ? [] : [`${key}: has ${values || 'no values'} instead of ${expected || 'none'}`]
    })
  expect(faults).toEqual([])
})

/** Words that slip into new texts, though the language's card in `docs/` has others for the same thing or person. */
const slips: Record<string, RegExp> = {
  de: /data feed|manager|\b(du|dein\w*|euch)\b/i,
  es: /data feed|\b(levels?|tags?|gestores|vosotros)\b/i,
  it: /data feed|\b(levels?|gestori|aggiunga|apra|chieda|faccia|indichi|inserisca|scelga|scriva|selezioni|verifichi|vuole)\b/i,
  pt: /data feed|\b(levels?|gestores)\b|\bvocê/i,
  'nl-be': /\b(abonnees?|levels?|je|jij|jouw|jullie)\b/i,
  bu: /data feed|[^.:!?] (Ви|Вас|Ваш\p{L}{0,2})(?!\p{L})/u,
  cs: /数据源|撰稿人|层级|类别|账户|[à-ž]/i,
}

// The expressions have no `g` flag, with which `test` would remember its position from one text to
// the next. The one for `bu` lets the capital forms pass after a full stop, colon, exclamation or
// question mark, where a sentence may begin.
it.each(Object.entries(slips))('the texts of %s keep to its words', (code, slip) => {
  const texts = Object.entries(parse(`${code}/client.json`))
  expect(texts.filter(([, text]) => slip.test(text))).toEqual([])
})

describe('the texts that the code asks for', () => {
  // Tests and galleries are left out, so a key that only they mention doesn't count as asked for.
  const readCode = (folder: string) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((file) => /\.(ts|vue)$/.test(file) && !/\.test\.|gallery/i.test(file))
      .map((file) => readFileSync(join(folder, file), 'utf8'))
  const client = readCode(sources)

  it('all exist', () => {
    // Names of technical things, and a text that only platforms have.
    const isNameOnly =
      /^(LOGIN_WITH_SSO_TIPS|Build #|Commit #|DateTime (DB|PHP)|Env\. Symfony|Job ID|Loadavg|MeiliSearch)$/
    // Finds only keys that stand in quotes right after `t(` or `tHtml(`. The backreference ends a
    // key at the kind of quote that opened it, so `"l'heure"` is read whole. Keys put together in
    // templates are not looked at here.
    const asked = [...client.join('\n').matchAll(/\bt(?:Html)?\(\s*(["'])((?:\\.|(?!\1).)+)\1/g)].map(
      ([, , key]) => key,
    )
    const missing = asked.filter((key) => !(key in french || key in clientTexts || isNameOnly.test(key)))
    expect(missing).toEqual([])
  })

  it('are all that the client has of its own', () => {
    const isAsked = findAsked([...client, ...readCode(join(sources, '../server'))]) // the server sends the keys of its refusals
    expect(Object.keys(clientTexts).filter((key) => !isAsked(key))).toEqual([])
  })

  it('are all that platforms may reword, except those that are listed with a reason', () => {
    // Unlike the test above, this one leaves the server out: what matters is whether the client
    // shows a text.
    const isAsked = findAsked(client)
    const listed = Object.values(unshown).flat()
    const faults = Object.keys(french).flatMap((key) => {
      // Equal answers are the fault: twice true is a key that is shown although it is listed,
      // twice false one that is neither shown nor listed.
      if (isAsked(key) !== listed.includes(key)) return []
      return `${key}: ${isAsked(key) ? 'is shown, though the list says it is not' : 'nothing shows it'}`
    })
    // The second list keeps the exceptions up to date: a key that French no longer has must leave
    // them.
    expect([faults, listed.filter((key) => !(key in french))]).toEqual([[], []])
  })
})

// A gap in a template asks only for words that occur in the same code: `draft` makes
// `STATUS_DRAFT_TEXT` asked for, while `STATUS_SENT_TEXT` is not.
it.each([
  ["t('POST_DELETE')", 'POST_DELETE', true],
  ["t('POST_DELETE')", 'POST_DELETE_DONE', false],
  ['const title = 1', 'TITLE', false],
  ["t('Bonne nouvelle')", 'Bonne nouvelle', true],
  ["type Kind = 'draft'; t(`STATUS_${kind.toUpperCase()}_TEXT`)", 'STATUS_DRAFT_TEXT', true],
  ["type Kind = 'draft'; t(`STATUS_${kind.toUpperCase()}_TEXT`)", 'STATUS_SENT_TEXT', false],
  ["ask('ROLE_ADMIN'); t(`${name}_LABEL`)", 'ROLE_ADMIN_LABEL', true],
  ["ask('ROLE_ADMIN'); t(`${name}_LABEL`)", 'ROLE_API_LABEL', false],
])('%s asks for %s: %s', (code, key, isAsked) => {
  expect(Boolean(findAsked([code])(key))).toBe(isAsked)
})

describe('the check of a catalogue', () => {
  const english = catalogues.get('en')!
  const statusChange = 'GUY_HAS_BEEN_UPDATED_POST_STATUS'

  // Each case gives a key, its new text (`undefined` takes the key out) and the faults in the
  // order in which they are found.
  it.each<[string, string | undefined, string[]]>([
    ['POST_DELETE', undefined, ['missing']],
    ['POST_DELETED_BY_NOBODY', 'Deleted', ['unknown key']],
    ['POST_DELETE', '', ['is empty']],
    ['POST_DELETE', french.POST_DELETE, ['is still French']],
    ['TAGS', 'Labels', ['must equal the French text']],
    ['TOP_AMBASSADOR_SUBTITLE_STEP_2', 'Done', ['must be empty', 'must equal the French text']],
    ['WEEK_NUMBER', '{{tag}}, {{weekNumber}}', ['unknown parameter {{ tag }}', 'lacks the parameter {{ tagName }}']],
    ['WEEK_NUMBER', '{{ tagName }}, {{ weekNumber }', ['lacks the parameter {{ weekNumber }}', 'has a stray brace']],
    [
      statusChange,
      english[statusChange].replace("'at'", 'at'),
      [
        'unknown parameter {{ date | date: dd MM yyyy a HH mm }}',
        'lacks the parameter {{ date | date: dd MM yyyy HH mm }}',
      ],
    ],
    ['POST_DATE_LIGHT_HOURS_FORMAT', 'DD/MM/YY at HH:mm', ['must hold the date fields DD MM YY HH mm']],
    ['POST_DELETE', 'Delete <i>the post', ['unknown tag <i>', 'has an open tag']],
    [
      'INVALID_EMAIL_RESET_PASSWORD',
      'Go to {{ recovery_url }}',
      ['lacks the tag <a href="{{ recovery_url }}" target="_blank">'],
    ],
    ['POST_DELETE', 'Delete\nthe post', ['has a line break']],
    ['ADMIN_FORBIDDEN_WORDS_FOR_POST_UPDATE', 'hello, thank you', ['must have 2 line(s)']],
  ])('finds what is wrong with %s: %j', (key, text, faults) => {
    // The rest of the English catalogue stays as it is, so each fault comes from the one changed
    // text.
    const { [key]: _text, ...others } = english
    const changed = text === undefined ? others : { ...others, [key]: text }
    expect(findFaults('en', changed, french)).toEqual(faults.map((fault) => `${key}: ${fault}`))
  })

  it('knows how the other languages differ', () => {
    const name = 'SHARE_DOCUMENT_RESOURCE_IMPORT_FORMAT'
    // The catalogues below hold only a text or two, so the many missing keys are filtered out.
    const faultsOf = (code: string, texts: Catalogue) =>
      findFaults(code, texts, french).filter((fault) => !fault.endsWith(': missing'))
    // Portuguese may leave out `tagName`, which is a fault in English.
    expect(faultsOf('pt', { WEEK_NUMBER: 'Semana {{ weekNumber }}', POST_READ_COMMENT_ACTION: 'Comentários' })).toEqual(
      [],
    )
    // `fn` stands outside braces, so it must stay as it is in French.
    expect(faultsOf('es', { [name]: french[name].replace('<b>fn</b>', '<b>nf</b>') })).toEqual([
      `${name}: has changed codes`,
    ])
    expect(faultsOf('de', { SCHEDULED_POSTS: 'Geplante Beiträge' })).toEqual(['SCHEDULED_POSTS: unknown key'])
  })
})
