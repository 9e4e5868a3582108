import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { describe, expect, it } from 'vitest'
import englishPlatform from '../../server/demo/texts/english.json'
import germanPlatform from '../../server/demo/texts/german.json'
import fromFrench from '../../src/core/translations/fromFrench/en'
import { type Catalogue, findFaults } from './check'

const folder = join(import.meta.dirname, '../../src/translations')
const sources = new Map(
  readdirSync(folder).map((file) => [file.replace('.json', ''), readFileSync(join(folder, file), 'utf8')]),
)
const catalogues = new Map([...sources].map(([code, source]) => [code, JSON.parse(source) as Catalogue]))
const french = catalogues.get('fr')!

describe.each([...catalogues])('the catalogue %s', (code, catalogue) => {
  it('holds the right keys, and texts that the screens can use', () => {
    expect(findFaults(code, catalogue, french)).toEqual([])
  })

  it('is sorted, one text a line', () => {
    const sorted = Object.fromEntries(Object.entries(catalogue).sort(([a], [b]) => (a < b ? -1 : 1)))
    expect(sources.get(code)).toBe(`${JSON.stringify(sorted, null, 1)}\n`)
  })
})

it.each([
  ['en', englishPlatform],
  ['dech', germanPlatform],
])('the texts that the demo platform adds in %s fit their places too', (code, texts) => {
  expect(Object.keys(texts).filter((key) => key in catalogues.get(code)!)).toEqual([])
  expect(findFaults('fr', { ...french, ...texts }, french)).toEqual([])
})

it('the French texts that the code shows have words in the other languages', () => {
  const sources = join(folder, '..')
  const files = readdirSync(sources, { recursive: true, encoding: 'utf8' }).filter(
    (file) => /\.(ts|vue)$/.test(file) && !/\.test\.|gallery/i.test(file),
  )
  const names = [
    'Build #',
    'Commit #',
    'DateTime DB',
    'DateTime PHP',
    'Env. Symfony',
    'Job ID',
    'Loadavg',
    'MeiliSearch',
  ]
  const known = new Set([...names, ...Object.keys(fromFrench)])
  const shown = files.flatMap((file) => {
    const calls = readFileSync(join(sources, file), 'utf8').matchAll(/\bt(?:Html)?\(\s*(["'])((?:\\.|(?!\1).)+)\1/g)
    return [...calls].map(([, , text]) => text.replace(/\\(.)/g, '$1'))
  })
  expect(shown.filter((text) => /[^A-Z\d_]/.test(text) && !known.has(text))).toEqual([])
})

describe('the check of a catalogue', () => {
  const english = catalogues.get('en')!
  const statusChange = 'GUY_HAS_BEEN_UPDATED_POST_STATUS'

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
    const { [key]: _text, ...others } = english
    const changed = text === undefined ? others : { ...others, [key]: text }
    expect(findFaults('en', changed, french)).toEqual(faults.map((fault) => `${key}: ${fault}`))
  })

  it('knows how the other languages differ', () => {
    const name = 'SHARE_DOCUMENT_RESOURCE_IMPORT_FORMAT'
    const faultsOf = (code: string, texts: Catalogue) =>
      findFaults(code, texts, french).filter((fault) => !fault.endsWith(': missing'))
    expect(faultsOf('pt', { WEEK_NUMBER: 'Semana {{ weekNumber }}', POST_READ_COMMENT_ACTION: 'Comentários' })).toEqual(
      [],
    )
    expect(faultsOf('es', { [name]: french[name].replace('<b>fn</b>', '<b>nf</b>') })).toEqual([
      `${name}: has changed codes`,
    ])
    expect(faultsOf('de', { SCHEDULED_POSTS: 'Geplante Beiträge' })).toEqual(['SCHEDULED_POSTS: unknown key'])
  })
})
