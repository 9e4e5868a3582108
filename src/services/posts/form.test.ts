/*
 * Follows a form from its defaults to the answers shown with a post. `presetForm` and `fillForm`
 * write into the fields' `value`, and `isApplicable`, `isFilled` and `findMissingAnswers` then
 * judge these values, while the functions for stored posts work on answer rows instead. The small
 * builders below make fields, answers and forms with just the properties a case needs.
 */
import { expect, test } from 'vitest'
import { User } from '@/core/user/user'
import type { WorkspaceForm, WorkspaceFormInput } from '@/services/workspaces/records'
import { arrangeAnswers, getExcerptAnswers, getPageAnswers, groupCollections, hasAttachments } from './answers'
import { fillForm, findMissingAnswers, isFilled } from '@/services/composer/answers'
import { getFormPages, isApplicable, presetForm } from './form'
import type { Post, WorkspaceFormInputValue } from './records'

/**
 * Fields and answers share this counter, so no two have the same id, and a field created later
 * also has a higher `order`. It starts at 1, which leaves 0 free as the id of no field.
 */
let lastId = 0
const field = (type: string, changes: object = {}) =>
  ({ id: ++lastId, order: lastId, type, label: '', ...changes }) as WorkspaceFormInput
const answer = (input: WorkspaceFormInput, changes: object = {}) =>
  ({ id: ++lastId, order: input.order, workspace_form_input: input, ...changes }) as WorkspaceFormInputValue
/**
 * Each entry of the result stands for something that keeps the form from being sent, so one truthy
 * entry is enough.
 */
const isFormComplete = (inputs: WorkspaceFormInput[], hasConsent: boolean) =>
  !Object.values(findMissingAnswers(inputs, hasConsent)).some(Boolean)
const formOf = (...inputs: WorkspaceFormInput[]) => ({ id: 1, workspace_form_inputs: inputs }) as WorkspaceForm

test('fields start with their default, dates with the present, and take the answers of a stored post', () => {
  const [text, date, number, cities, file] = [
    field('text', { default: '' }),
    field('date'),
    field('numeric', { default: 0 }),
    field('collection'),
    field('file'),
  ]
  const form = formOf(text, date, number, cities, file)
  presetForm(form)
  // An empty text counts as no default and becomes null, but 0 is a real default and stays.
  expect(form.workspace_form_inputs.map(({ value }) => value)).toEqual([null, expect.any(Date), 0, null, null])

  const rows = ['Lyon', 'Nice'].map((city) => answer(cities, { text: city }))
  const pdf = { id: 3, hard_name: 'a.pdf' }
  // The last row belongs to a field outside this form and must not disturb the others.
  fillForm(form, {
    workspace_form_input_values: [
      ...rows,
      answer(text, { text: 'Salut' }),
      answer(file, { attachment: pdf }),
      answer(field('text')),
    ],
  })
  expect([text.value, file.value]).toEqual(['Salut', { attachments: [pdf] }])
  expect([number.value, date.value]).toEqual([null, null]) // left empty by the writer
  expect(cities.value).toMatchObject([{ value: 'Lyon' }, { value: 'Nice' }])
})

test.each([
  ['radio', 'Lyon', 'Lyon'],
  ['collection', 'Lyon', [{ value: 'Lyon', qualification: null }]],
  ['position', 'Lyon', { address: 'Lyon', lat: null, lng: null }],
  ['recipients', 'Lyon', null],
])('a default of a %s field is an answer that its control can show', (type, preset, value) => {
  // Kinds without an entry in `presets`, such as radio, take the default as it is. Recipients
  // can't be made from a text, so their default is dropped.
  const form = formOf(field(type, { default: preset }))
  presetForm(form)
  expect(form.workspace_form_inputs[0].value).toEqual(value)
})

test('a post that is older than its data feed’s form keeps its text and its files as answers', () => {
  const [title, text, files] = [field('title'), field('long_text'), field('files')]
  const picture = { id: 3 }
  fillForm(formOf(title, text, files), { content: '<p>Salut</p>', attachments: [picture] })
  expect([title.value, text.value, files.value]).toEqual([null, '<p>Salut</p>', { attachments: [picture] }])
  // Without a long text or a field for several files, the content loses its markup, with a space
  // between paragraphs, and only the first file fits.
  const [line, photo] = [field('text'), field('file')]
  const attachments = [picture, { id: 4 }]
  fillForm(formOf(line, photo), { content: '<p>Rue <b>A</b></p><p>Café &amp; thé</p>', attachments })
  expect([line.value, photo.value]).toEqual(['Rue A Café & thé', { attachments: [picture] }])
  // The file left over is marked on the very object that was passed in.
  expect(attachments[1]).toMatchObject({ thumbnail: true })
})

test('whoever may not see a hidden answer isn’t asked for it', () => {
  const [line, phone] = [field('text'), field('text', { hidden: true, require: true })]
  const stored = { workspace_form_input_values: [answer(line, { text: 'Marché' })] }
  const getAsked = (post: object) => {
    // A new form for each call, since `fillForm` takes fields out of the form it gets.
    const form = formOf(line, phone)
    fillForm(form, { ...stored, ...post })
    return form.workspace_form_inputs
  }
  User.user = { id: 1 } as typeof User.user
  expect(getAsked({ user: { id: 1 } })).toEqual([line, phone])
  // The writer is asked for the hidden phone number even without an answer; another reader isn't,
  // unless the stored answers include it, as below.
  expect(getAsked({ user: { id: 2 } })).toEqual([line])
  // Some servers leave it to the client what shows.
  const all = [...stored.workspace_form_input_values, answer(phone, { text: '06' })]
  expect(getAsked({ user: { id: 2 }, workspace_form_input_values: all })).toEqual([line, phone])
})

test('a field of an unknown kind keeps its answer, and nobody has to fill it in', () => {
  const [stars, text] = [field('stars', { require: true }), field('text')]
  const form = formOf(stars, text)
  fillForm(form, { workspace_form_input_values: [answer(stars, { number: 4 }), answer(text, { text: 'Salut' })] })
  expect(stars.value).toBe(4)
  stars.value = null
  // The filled text field matters here: a form with no answer at all would count as incomplete
  // anyway.
  expect(isFormComplete([stars, text], false)).toBe(true)
})

test('rows of a collection become one answer each, behind the others until they are put in order', () => {
  const [cities, text, colors] = [field('collection'), field('text'), field('collection', { hidden: true })]
  // The two rows for `cities` are apart, so grouping has to go by field and not by neighbours.
  const rows = [
    answer(cities, { text: 'Lyon', qualification: 'siège' }),
    answer(colors, { text: 'Vert' }),
    answer(text, { text: 'Salut' }),
    answer(cities, { text: 'Nice' }),
  ]
  const grouped = groupCollections(rows)
  expect(grouped.map(({ workspace_form_input }) => workspace_form_input)).toEqual([text, cities, colors])
  expect(grouped[1].values).toMatchObject([{ text: 'Lyon', qualification: 'siège' }, { text: 'Nice' }])
  // Grouping again changes nothing, so answers that are already grouped may be passed in.
  expect(groupCollections(grouped)).toEqual(grouped)
  // `cities` was created first and has the lowest `order`, so arranging moves it ahead of the
  // text. The excerpt keeps the grouped order and leaves out the hidden `colors`.
  expect(arrangeAnswers(rows)[0]).toEqual(grouped[1])
  expect(getExcerptAnswers(rows, 5)).toEqual(grouped.slice(0, 2))
})

test('only a form that begins with a page field has pages', () => {
  const [first, text, second, place] = [field('page'), field('text'), field('page'), field('position')]
  const answers = [answer(text), answer(place)]
  // The fields are passed out of order; the pages come out right because `getFormPages` sorts by
  // `order` first.
  const pages = getFormPages(formOf(second, place, first, text))
  expect(pages.map(({ start, inputs }) => [start, ...inputs])).toEqual([
    [first, text],
    [second, place],
  ])
  // The answer to the position field is left out of its page, yet a form with a single page, as
  // below, gives back all its answers.
  expect(pages.map((page) => getPageAnswers(page, answers))).toEqual([[answers[0]], []])
  const [single, ...others] = getFormPages(formOf(text, second, place))
  expect([getPageAnswers(single, answers), others]).toEqual([answers, []])
})

// Options are compared whole: neither "Lyon 2" nor "Pari" matches "Paris|Lyon". In a collection,
// one matching entry is enough.
test.each([
  ['select', 'Lyon', true],
  ['select', 'Lyon 2', false],
  ['radio', null, false],
  ['collection', [{ value: 'Nice' }, { value: 'Paris' }], true],
  ['collection', [{ value: 'Pari' }], false],
])('a %s of %j lets a field for "Paris|Lyon" apply: %s', (type, value, expected) => {
  const controller = field(type, { value })
  const input = field('text', { require: true, input_condition: { id: controller.id }, value_condition: 'Paris|Lyon' })
  const next = field('text', { input_condition: { id: input.id }, value_condition: 'oui' })
  const inputs = [controller, input, next]
  expect(isApplicable(input, inputs)).toBe(expected)
  // `input` is required and empty, so it holds the form back exactly when it applies.
  expect(isFormComplete([field('text', { value: 'a' }), ...inputs], false)).toBe(!expected)
  input.value = 'oui'
  // The answer "oui" alone doesn't wake `next`: the field that holds it must apply too.
  expect(isApplicable(next, inputs)).toBe(expected)
})

test('fields that depend on each other never apply', () => {
  const one = field('select', { value: 'a', value_condition: 'a' })
  const other = field('select', { value: 'a', value_condition: 'a', input_condition: { id: one.id } })
  one.input_condition = { id: other.id }
  // `one` finds its match in `other`, and the search goes on without `one`. `other` then looks for
  // `one`, no longer finds it, and the answer is false.
  expect(isApplicable(one, [one, other])).toBe(false)
})

// Zero is an answer, an empty text is not. A position needs its address, as coordinates alone
// don't count, and files may come from shared resources only.
test.each([
  ['numeric', 0, true],
  ['text', '', false],
  ['position', { address: '', lat: 1 }, false],
  ['position', 'Lyon', true],
  ['files', { attachments: [], sharedResources: [{}] }, true],
  ['recipients', [], false],
])('a %s field with %j is filled: %s', (type, value, expected) => {
  expect(isFilled(field(type, { value }))).toBe(expected)
})

// The limit includes its last character and ignores markup: "dix lettre" has 10 and passes, "onze
// lettre" has 11. The second email field depends on id 0, which no field has, so it never applies
// and isn't asked for.
test.each([
  ['long_text', { value: '<p>dix lettre</p>', has_limited_character_count: true, limited_character_count: 10 }, true],
  ['long_text', { value: '<p>onze lettre</p>', has_limited_character_count: true, limited_character_count: 10 }, false],
  ['collection', { value: [{ value: 'a', qualification: '' }], has_qualified_values: true }, false],
  ['email', { opportunity_mode: true }, false],
  ['email', { opportunity_mode: true, input_condition: { id: 0 } }, true],
  ['title', { require: true }, true],
  ['date', { require: true }, false],
])('a %s field %j lets the post be sent: %s', (type, changes, expected) => {
  expect(isFormComplete([field('text', { value: 'a' }), field(type, changes)], false)).toBe(expected)
})

test('a form without an answer is not sent', () => {
  // Neither the title nor the consent counts as an answer.
  expect(isFormComplete([field('text'), field('title', { value: 'Titre' }), field('separator')], true)).toBe(false)
})

test.each([
  ['files', { attachments: [{}] }, true],
  ['file', { attachment: {} }, false],
  ['file', { attachment: { hard_name: 'a' } }, true],
  ['text', { attachment: { hard_name: 'a' } }, false],
])('an answer to a %s field with %j has files: %s', (type, changes, expected) => {
  // The post has no attachments of its own, so the result rests on the answer alone: a file needs
  // its `hard_name`, and its field must be one for files.
  const post = { attachments: [], workspace_form_input_values: [answer(field(type), changes)] } as unknown as Post
  expect(hasAttachments(post)).toBe(expected)
})
