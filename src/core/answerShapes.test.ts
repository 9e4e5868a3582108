/*
 * Checks how answers are made true, first as raw JSON text and then record by record. The early
 * tests send text through parseRecords, which converts by member name and trims signs before
 * anything is parsed. The later ones read parsed data with the Place shape and compare it with two
 * fixtures, a full record and the one that blanks produce. Reading writes into the data it is
 * given, so fixtures are cloned wherever a read would alter them. What can't be read is followed
 * from the read through to the next save, and savedRecord is tried with servers that answer a save
 * in different ways.
 */
import { expect, test } from 'vitest'
import { setUpPlatform } from './config/setup'
import {
  count,
  curve,
  flag,
  id,
  list,
  listIfSent,
  mapById,
  maybe,
  needed,
  number,
  parseRecords,
  person,
  readAs,
  reading,
  readRecords,
  savedRecord,
  shape,
  text,
  type Shape,
} from './answerShapes'
import { toJson } from './http'
import { answerRequests } from './testing'
import { User } from './user/user'

// What stays is as telling as what changes. '007' starts with a zero and the transaction id has
// more than 15 digits, so neither would survive as a number. `isolated` lacks the capital or
// underscore after "is", and the 12 of `has_many` is more than a single 0 or 1. The quotes inside
// `content` are escaped in JSON, so the patterns don't match there.
test('ids come as numbers and switches as such, however the server writes them, and nothing else changes', () => {
  const answer = {
    id: '5',
    user: { id: 7, playerId: 'a-1', workspaceId: '12' },
    comments: [{ id: '9', workspace_id: '3', code: '75001', paid: '12' }],
    content: 'Voir "id":"5"',
    stored: '{"id":"5","user_id":"7"}',
    order_id: '007',
    transaction_id: '12345678901234567890',
    is_open: 1,
    hasAccess: '0',
    can_write: 'true',
    isolated: 1,
    has_many: 12,
  }
  const read = {
    ...answer,
    id: 5,
    user: { id: 7, playerId: 'a-1', workspaceId: 12 },
    comments: [{ id: 9, workspace_id: 3, code: '75001', paid: '12' }],
    is_open: true,
    hasAccess: false,
    can_write: true,
  }
  expect(parseRecords(JSON.stringify(answer))).toEqual(read)
  // Indented JSON puts a space after the colon, which the patterns have to allow for.
  expect(parseRecords(JSON.stringify(answer, null, 1))).toEqual(read)
  expect(readRecords([answer, undefined])).toEqual([read, null])
  expect(readRecords(undefined)).toBeUndefined()
})

test('no name reads as another, and texts keep their signs', () => {
  const program = 'Planning-janvier-\u202Excod.exe'
  // Writes the turning sign as an escape, while readRecords below meets it raw: JSON.stringify
  // leaves it as it is.
  const read = (record: object) => parseRecords(JSON.stringify(record).replaceAll('\u202E', '\\u202e'))
  const honest = { name: 'تقرير "2027" דוח.pdf', title: 'C:\\u202e', content: `<p>${program}</p>`, hard_name: program }
  const file = { ...honest, custom_name: program, resource: { label: program } }
  const tamed = 'Planning-janvier-xcod.exe'
  expect(read(file)).toEqual({ ...honest, custom_name: tamed, resource: { label: tamed } })
  expect(readRecords(file)).toEqual(read(file))
})

// The patterns allow at most 60 more letters in a name. Without that bound, each of the 200,000
// starts in one run would scan on to its end, and the time would grow with the square of the
// length.
test('a text that looks like the names of members for a megabyte holds up nobody', () => {
  const answer = { content: ['Color', '-color', '_is', 'Id'].map((name) => `"a${name.repeat(200_000)}`).join(' ') }
  expect(parseRecords(JSON.stringify(answer))).toEqual(answer)
})

const escape = (sign: string) => `\\u${sign.charCodeAt(0).toString(16).padStart(4, '0')}`

test.each(['\u0301', '\u0e33', '\u1bf3\u200d', '\u{1f3fb}', '\u{e0062}'])(
  'no letter carries hundreds of marks such as %j, and all letters stay',
  (mark) => {
    const answer = JSON.stringify({ name: `a${mark.repeat(300)}b ${mark}` })
    // Nine code points stay, not nine repeats: of the pair with a joiner, five marks and four
    // joiners.
    const read = { name: `a${[...mark.repeat(9)].slice(0, 9).join('')}b ${mark}` }
    for (const text of [answer, answer.replace(/[^ -~]/g, escape), answer.replaceAll('\u200d', '\\u200D')])
      expect(parseRecords(text)).toEqual(read)
  },
)

test('families, flags and all languages keep their signs, and a text about escapes stays one', () => {
  const answer = [
    '👩🏻‍❤️‍💋‍👨🏿👨‍👩‍👧‍👦🧑🏾‍🤝‍🧑🏼 🏴󠁧󠁢󠁥󠁮󠁧󠁿🏴󠁧󠁢󠁳󠁣󠁴󠁿🏴󠁧󠁢󠁷󠁬󠁳󠁿',
    'Tiếng Việt'.normalize('NFD'),
    'בְּרֵאשִׁ֖ית בָּרָ֣א',
    'بِسْمِ ٱللَّٰهِ',
    'क्‍ष राष्ट्रीय',
    'น้ำ ที่นี่',
    'ཧཱུྃ ཀྵྨླྺྼྻྃ',
    '\\u1bf3'.repeat(20),
    '"\\"/\n',
  ]
  const text = JSON.stringify(answer)
  expect(parseRecords(text)).toEqual(answer)
  expect(parseRecords(text.replace(/[^ -~]/g, escape))).toEqual(answer)
})

test('an answer with millions of marks on a letter can be read', () => {
  expect(parseRecords(JSON.stringify({ content: `a${'\u0301'.repeat(6_000_000)}` }))).toEqual({
    content: `a${'\u0301'.repeat(9)}`,
  })
})

test('whoever has no notification yet can receive one, though the server leaves empty lists out', async () => {
  setUpPlatform()
  answerRequests({ 'GET /user/information': { id: '7', username: 'lea' } })
  expect(await User.getUser()).toMatchObject({ id: 7, roles: [], notificationsData: [], unread_comments: [] })
})

interface Place {
  id: number
  name: string
  size?: number | null
  isOpen?: boolean
  visits: number
  host: { id: number; first_name?: string; employee?: { levels?: { index: number | string; name: string }[] } }
  guest?: { id: number } | null
  tags: string[]
  doors?: { id: number }[]
  prices: Record<string, number>
  parent?: Place | null
}
/**
 * `parent` reads through a function because `place` has no value yet while its own shape is being
 * built. It has no blank, so an absent parent stays absent.
 */
const place: Shape<Place> = shape({
  id,
  name: text,
  size: number,
  isOpen: flag,
  visits: count,
  host: person,
  guest: maybe(person),
  tags: list(text),
  doors: listIfSent(shape({ id })),
  prices: mapById(number),
  parent: { read: (value) => place.read(value) },
})
const plain = { id: 1, name: 'Lyon', visits: 2, host: { id: 3 }, tags: ['a'], prices: { 7: 5 } }
/**
 * What blanks make of a bare id. Size, isOpen, guest, doors and parent are missing because they
 * stay absent when they weren't sent.
 */
const empty = { id: 1, name: '', visits: 0, host: { id: 0 }, tags: [], prices: {} }

test.each([
  ['as it should be', plain, plain],
  ['without its empty members', { id: 1 }, empty],
  [
    'with nothing in them',
    { ...empty, host: null, tags: null, guest: null, doors: null },
    { ...empty, guest: null, doors: [] },
  ],
  ['numbers and switches as texts', { ...plain, size: '12.5', isOpen: '0' }, { ...plain, size: 12.5, isOpen: false }],
  ['switches as numbers', { ...plain, isOpen: 1, name: 2024 }, { ...plain, isOpen: true, name: '2024' }],
  [
    'lists with gaps in a person',
    { ...plain, host: { id: 3, employee: { levels: { 0: { name: 'Lyon' }, 2: { name: 'Est' } } } } },
    { ...plain, host: { id: 3, employee: { levels: [{ name: 'Lyon' }, { name: 'Est' }] } } },
  ],
  [
    'lists with gaps',
    { ...plain, tags: { 0: 'a', 2: 'b' }, doors: [null, { id: 4 }, {}] },
    { ...plain, tags: ['a', 'b'], doors: [{ id: 4 }], $$unread: { doors: [{}] } },
  ],
  [
    'rows under names',
    { ...plain, tags: { first: 'a' }, doors: { north: { id: 4 }, south: { id: 5 } } },
    { ...plain, tags: [], doors: [{ id: 4 }, { id: 5 }], $$unread: { tags: { first: 'a' } } },
  ],
  ['empty records as lists', { ...plain, prices: [], parent: [] }, { ...plain, prices: {}, parent: null }],
  [
    'what makes no sense',
    { ...plain, size: 'large', tags: 'a', parent: 'ok' },
    { ...plain, size: null, tags: [], parent: null, $$unread: { size: 'large', tags: 'a', parent: 'ok' } },
  ],
])('a record arrives %s', (_, sent, expected) => {
  // The rows share the nested objects of `plain`, and reading works in place, so without a clone
  // one row could change the next.
  expect(readAs(place, structuredClone(sent))).toEqual(expected)
})

test('a record that cannot be read is left out of its list, and fails alone', () => {
  const trips = list(shape<{ to: Place }>({ to: needed(place) }))
  expect(readAs(trips, [{ to: null }, 'ok', { to: plain }, { to: { name: 'Nowhere' } }])).toEqual([{ to: plain }])
  for (const answer of [null, 'ok', [], {}]) expect(() => readAs(place, answer)).toThrow()
  expect(() => readAs(trips, 'ok')).toThrow()
  const heard: Place[] = []
  for (const event of [undefined, {}, { id: 5 }]) reading(place, (sent) => heard.push(sent))(event)
  expect(heard).toEqual([{ ...empty, id: 5 }])
})

// `list` would leave the gap out and move the 6 from the third place to the second.
test('the points of a curve keep their days when one of them is missing', () => {
  expect(readAs(curve(count), [4, null, '6', {}])).toEqual([4, 0, 6, 0])
})

test('what could not be read comes back with the next save, beside what was changed', () => {
  const sent = {
    ...plain,
    size: 'large',
    tags: ['a', {}, 'b'],
    doors: [{ name: 'north' }],
    prices: { 7: 5, 8: 'free' },
  }
  const read = readAs(place, structuredClone(sent))
  expect(read).toMatchObject({ size: null, tags: ['a', 'b'], doors: [] })
  const saved = JSON.parse(toJson({ place: { ...read, size: 5, tags: ['b'], doors: [], prices: { 9: 1 } } })!)
  // Own entries come first and the unread ones after them, hence ['b', {}]. The new size wins over
  // 'large', the emptied doors get their unread row back, and price 7 stays deleted because it had
  // been readable.
  expect(saved).toEqual({ place: { ...sent, size: 5, tags: ['b', {}], prices: { 8: 'free', 9: 1 } } })
})

// Null counts as nothing sent, so { 7: null } is an empty map, whereas 'free' is a value that
// would be lost unnoticed. `needed` keeps the blank of its list: absent doors are no failure,
// unreadable ones are.
test('a list of which nothing can be read fails, and so does the record that needs it', () => {
  const doors = list(shape<{ id: number }>({ id }))
  expect(readAs(mapById(number), { 7: null })).toEqual({})
  expect(() => readAs(mapById(number), { 7: 'free' })).toThrow()
  const house = shape<{ doors: { id: number }[] }>({ doors: needed(doors) })
  for (const sent of [[], {}, [null]]) expect(readAs(house, { doors: sent })).toEqual({ doors: [] })
  expect(readAs(house, {})).toEqual({ doors: [] })
  expect(() => readAs(doors, [{}])).toThrow()
  expect(() => readAs(house, { doors: [{}] })).toThrow()
})

// In the first answer name and size both equal the former ones, so 'Paris' and 3 are put back and
// the new visits stay. In the second, one changed member differs from before, which is enough to
// take the answer as it is, without the size.
test('a save that is answered with the former record has stored what was changed', async () => {
  const sent = { ...plain, name: 'Paris', size: 3 }
  const save = (answer: object) => savedRecord<object>(Promise.resolve(answer), sent, place as Shape<object>, plain)
  expect(await save({ ...plain, visits: 9 })).toEqual({ ...sent, visits: 9 })
  expect(await save({ ...plain, name: 'PARIS' })).toEqual({ ...plain, name: 'PARIS' })
})

// savedRecord copies `shown` before it waits. Compared with the updated object, size would seem to
// be the change, 1 against 2, and the answer's 2 would be overwritten with the old 1.
test('what others change in a record while a save is on its way comes with the answer', async () => {
  const shown = { ...plain, size: 1 }
  const saved = savedRecord<object>(
    Promise.resolve({ ...plain, name: 'Paris', size: 2 }),
    { ...shown, name: 'Paris' },
    place as Shape<object>,
    shown,
  )
  Object.assign(shown, { name: 'Paris', size: 2 }) // the live channel was quicker
  expect(await saved).toEqual({ ...plain, name: 'Paris', size: 2 })
})

// An id alone doesn't make an answer a record: another member that was sent must come back with
// the same type. Otherwise the sent record is used, and the shape turns its null tags into a list.
test.each([['ok'], [null], [{}], [{ id: 1 }], [{ id: 1, name: 'Paris', tags: { 1: 'b' } }]])(
  'a save that is answered with %j has stored a whole record',
  async (answer) => {
    const isRecord = Boolean(answer && typeof answer === 'object' && 'name' in answer)
    const saved = await savedRecord<unknown>(Promise.resolve(answer), { ...plain, tags: null }, place)
    expect(saved).toEqual(isRecord ? { ...empty, name: 'Paris', tags: ['b'] } : { ...plain, tags: [] })
  },
)
