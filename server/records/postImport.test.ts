/*
 * Runs the routes that update, import, export and move posts against one started server, and
 * checks what its records hold afterwards. The server starts once and is not reset between tests,
 * so what one test writes is still there for the next. For files, a helper uploads the lines as an
 * attachment and builds the form that ties fields to column letters. Results are mostly read
 * straight from the server's collections, which shows that a refusal or a dry run has left the
 * records alone. The moves at the end open workspaces of their own, so that they don't disturb the
 * posts of the earlier tests.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { xlsx } from '../exports'
import { startServer, type Visitor } from '../testing'
import { type Answer, allAnswers, storeAnswers } from './postAnswers'
import type { Post } from './posts'
import type { FormInput, Workspace } from './workspaces'

let started: Awaited<ReturnType<typeof startServer>>
let admin: Visitor
let works: Workspace
let inputs: FormInput[]
beforeAll(async () => {
  started = await startServer()
  admin = await started.visitor('admin@demo.test')
  const { workspaces } = started.server
  works = workspaces.all.find(({ name }) => name === 'Travaux et incidents')!
  inputs = workspaces.form(works.formId)!.workspace_form_inputs
})
afterAll(() => started.server.close())

/**
 * Text lines and the bytes of a workbook are uploaded under the same CSV name and type. A label
 * that isn't among the known inputs gives an undefined field, so pass the inputs of the form that
 * the workspace really has.
 */
async function createForm(lines: string[] | Uint8Array<ArrayBuffer>, columns: Record<string, string>, known = inputs) {
  const file = new FormData()
  file.append('file', new Blob([Array.isArray(lines) ? lines.join('\n') : lines], { type: 'text/csv' }), 'liste.csv')
  const { body: attachment } = await admin.post('/attachments', file)
  // The column is a letter, which the server turns into an index from zero: "B" gives 2 - 1 = 1,
  // the second cell of a line.
  const fields = Object.entries(columns).map(([label, column]) => {
    return { field: known.find((input) => input.label === label), column }
  })
  return { attachment, fields }
}
const postsHere = () => started.server.posts.all.filter(({ workspaceId }) => workspaceId === works.id)
/**
 * Gives undefined if the post has no answer to the field, but throws if the form has no field of
 * that label.
 */
const findText = (post: Post, label: string) =>
  allAnswers(post).find(({ inputId }) => inputId === inputs.find((input) => input.label === label)!.id)?.text

it('changes the posts whose numbers a file holds, once none is from elsewhere, and only what the file says', async () => {
  // This record is read again after each request, so the checks rely on updates showing in the
  // same object.
  const [post] = postsHere()
  const before = findText(post, 'Objet')
  // Picks a choice that differs from the stored one, since writing the same value again would
  // prove nothing.
  const other = findText(post, 'Nature') === 'Chauffage' ? 'Toiture' : 'Chauffage'
  const stranger = started.server.posts.all.find(({ workspaceId }) => workspaceId !== works.id)!
  const columns = { Objet: 'B', Nature: 'C' }
  const send = async (lines: string[], dryRun = false) => {
    const updateForm = await createForm(lines, columns)
    return admin.post('/workspaces/update/posts', { updateForm, dryRun, workspaceId: works.id })
  }
  const head = 'ID Actualités;Objet;Nature'
  // The cases follow the order of the server's checks: heading, then foreign posts, then cells.
  // The last one reports row 2 because the headings are row 1. Ids come back as strings, as they
  // stood in the cells.
  for (const [lines, refusal] of [
    [['Numéro;Objet;Nature', `${post.id};a;Toiture`], { message: 'NO_POST_ID_COLUMN' }],
    [[head, `${stranger.id};a;Toiture`], { message: 'POSTS_NOT_IN_WORKSPACE', postIds: [String(stranger.id)] }],
    [[head, `${post.id};a;Magie`], { message: 'VALUE_NOT_IN_CHOICES', row: 2, value: 'Magie', input: 'Nature' }],
  ] as const) {
    const answer = await send([...lines])
    // Only some members are compared, because a faulty cell is also sent in a list of errors
    // beside the members of the first fault.
    expect([answer.status, answer.body]).toEqual([403, expect.objectContaining(refusal)])
  }
  // The stored answer is changed in place, without a request. The cell sent next says the same
  // words without markup, so the server takes it as unchanged and must keep the picture.
  const object = allAnswers(post).find(({ text }) => text === before)!
  object.text = `<p>${before} : <strong>voir</strong> ${photo}</p>`
  await send([head, `${post.id};${before} : voir Ici :;`]) // as an export writes it
  expect(findText(post, 'Objet')).toContain(photo)
  object.text = before
  // The empty cell under Objet is skipped, so that answer has to survive while Nature changes.
  const lines = [head, `${post.id};;${other}`]
  // A dry run counts the line as a real run would, but returns before anything is written.
  expect((await send(lines, true)).body).toEqual({ total_updated_posts: 1 })
  expect(findText(post, 'Nature')).not.toBe(other)
  await send(lines)
  expect([findText(post, 'Objet'), findText(post, 'Nature')]).toEqual([before, other])
})

it('writes the days of a workbook into texts as people see them', async () => {
  const [post] = postsHere()
  const table = xlsx([
    ['ID Actualités', 'Objet'],
    [post.id, '2026-12-31'],
  ])
  // The field takes plain text, so the day must already be in words when the reader hands over the
  // cell.
  const updateForm = await createForm(new Uint8Array(table), { Objet: 'B' })
  await admin.post('/workspaces/update/posts', { updateForm, dryRun: false, workspaceId: works.id })
  expect(findText(post, 'Objet')).toBe('31/12/2026')
})

it('takes back what was exported, and changes only what somebody has corrected in it', async () => {
  const { people, posts, workspaces } = started.server
  const visits = workspaces.all.find(({ name }) => name === 'Visites de magasin')!
  const [{ id }] = posts.all.filter(({ workspaceId }) => workspaceId === visits.id)
  // The copy is needed because later updates may change the stored answers, and the expected value
  // must not change with them.
  const answersNow = () => structuredClone(allAnswers(posts.all.get(id)!))
  const before = answersNow()
  const [met] = before.flatMap(({ recipientIds = [] }) => recipientIds)
  // Two people now bear one name, so the name alone no longer says who was met. The stored person
  // can only survive if an unchanged cell is left alone instead of being looked up again.
  people.all.update(people.byName('external@demo.test')!.id, { full_name: people.ref(met).full_name })

  const [head, ...lines] = await admin.getTable(`/workspaces/${visits.id}/download`)
  const line = lines.find(([first]) => Number(first) === id)!
  const columnOf = (label: string) => head.indexOf(label)
  // Spreadsheets count days, so 46023 is 1 January 2026. An hour would add a decimal part and
  // break the pattern.
  expect(line[columnOf('Date de la visite')]).toMatch(/^\d{5}$/) // a day, without the time of writing
  const labels = ['Date de la visite', 'Personnes rencontrées', 'Rayons visités', 'Note sur 20', 'Prochaine étape']
  // Index 0 becomes "A" and 25 becomes "Z", so the labels have to be among the first 26 headings.
  const columns = Object.fromEntries(labels.map((label) => [label, String.fromCharCode(65 + columnOf(label))]))
  const send = async () => {
    // Quotes keep a semicolon or line break inside its cell, and quotes within a cell are doubled.
    // The line is read at each call, so corrections made to it later are sent too.
    const file = [head, line].map((cells) => cells.map((cell) => `"${cell.replaceAll('"', '""')}"`).join(';'))
    const updateForm = await createForm(file, columns, workspaces.form(visits.formId)!.workspace_form_inputs)
    return (await admin.post('/workspaces/update/posts', { updateForm, dryRun: false, workspaceId: visits.id })).body
  }
  // The count is of lines found, not of posts that differ, so it is 1 although nothing changes.
  expect(await send()).toEqual({ total_updated_posts: 1 })
  expect(answersNow()).toEqual(before)

  const judged = before.find(({ qualification }) => qualification)!
  judged.qualification = judged.qualification === 'Conforme' ? 'Exemplaire' : 'Conforme'
  // Without a global flag only the first brackets are replaced, so the first qualified answer must
  // be the one that comes first in this cell.
  line[columnOf('Rayons visités')] = line[columnOf('Rayons visités')].replace(/\([^()]*\)/, `(${judged.qualification})`)
  line[columnOf('Personnes rencontrées')] = 'Camille Roussel'
  before.find(({ recipientIds }) => recipientIds)!.recipientIds = [people.byName('employee@demo.test')!.id]
  await send()
  // Ids are compared as well. A corrected answer gets the id of its field times ten plus its
  // position, so it must land on the id it had before.
  expect(answersNow()).toEqual(before)
})

it('hands over the table of a data feed with the days that people have chosen', async () => {
  const [head, ...lines] = await admin.getTable(`/download/table/export/${works.id}.json?filters=created_at=1y`)
  const days = lines.map((line) => line[head.indexOf('Début des travaux')])
  // The length is checked too, since an empty table would otherwise pass with no wrong days.
  expect([days.length > 1, days.filter((day) => !/^\d{5}$/.test(day))]).toEqual([true, []])
})

it('schedules imported posts for the morning of a day to come', async () => {
  const importForm = { ...(await createForm(['Objet', 'Un', 'Deux'], { Objet: 'A' })), date: '2099-05-04' }
  // New posts are expected at the end of the collection, so those after the old count are the
  // imported ones.
  const count = postsHere().length
  const { body } = await admin.post(`/workspaces/${works.id}/customs/posts`, { importForm, dryRun: false })
  const added = postsHere().slice(count)
  expect([body.total_imported_posts, added.map(({ postdated_at }) => postdated_at)]).toEqual([
    2,
    ['2099-05-04 09:00:00', '2099-05-04 09:00:00'],
  ])
})

const link = '<a href="https://orival.test/plan">le plan</a>'
const rich = `<p>Tom &amp; Léa : <strong>voir</strong> ${link}</p>`
/**
 * The first test uses this too. That works because test bodies run only after the whole module has
 * been evaluated.
 */
const photo = '<p>Ici : <img src="/photo.png"></p>'
const mention = '<p>Vu par <span class="mention" data-id="4">@Léa Roy</span></p>'
const day = '2026-05-12 00:00:00'

it('leaves a post where its text would no longer be read, and keeps answers that no field asks for', async () => {
  const { posts, workspaces } = started.server
  // The field is a copy with another id, so an answer reaches it only through the mapping.
  const form = workspaces.forms.insert({ name: '', workspace_form_inputs: [{ ...inputs[0], id: 900_000 }] })
  const [plain, first, second] = [null, works.formId, form.id].map((formId) =>
    workspaces.all.insert({ ...works, id: undefined, formId }),
  )
  const move = async (from: Workspace, to: Workspace, inputMapping: object) =>
    (await admin.put(`/posts/move/from/${from.id}/to/${to.id}`, { inputMapping })).body
  const { id } = posts.add({ workspaceId: plain.id, userId: 1, content: rich })
  // The author would become an answer and hide the text, which is not mapped, so the post stays.
  // With an empty mapping there is no answer to hide it, and the post moves with its text.
  expect(await move(plain, second, { 900_000: 'author' })).toEqual([])
  expect(await move(plain, second, {})).toEqual([id])
  expect(posts.all.get(id)!.content).toBe(rich)

  const nature = inputs.find(({ label }) => label === 'Nature')!
  const answers = [nature, inputs[0]].map((input) => ({ id: input.id, inputId: input.id, order: 1, text: 'Toiture' }))
  const post = posts.add({ workspaceId: first.id, userId: 1, answers: storeAnswers(answers) })
  await move(first, second, { 900_000: inputs[0].id })
  // The answer to Nature is still stored but not shown, as this form has no such field. Moving
  // back makes it visible again.
  expect(posts.answersFor(post, null).map(({ inputId }) => inputId)).toEqual([900_000])
  await move(second, first, { [inputs[0].id]: 900_000 })
  expect(posts.answersFor(post, null).map(({ text }) => text)).toEqual(['Toiture', 'Toiture'])

  const alone = posts.add({ workspaceId: first.id, userId: 1, answers: storeAnswers(answers.slice(0, 1)) })
  // The workspace also holds the earlier post, so only this id is checked.
  expect(await move(first, second, {})).not.toContain(alone.id) // it would arrive empty
})

/**
 * Parts of this look like tags but are plain text. On the way to HTML only "&" and "<" are
 * escaped, so ">" stays as it is.
 */
const signs = 'Vis <M8> acier, si a<b et b>c'
/** A field of each kind; "plain" is a post without a form. Null: the post stays, as it is. */
it.each<[from: string, given: Partial<Answer>, to: string, moved: Partial<Answer> | null]>([
  ['plain', { text: rich }, 'long_text', { text: rich }],
  ['plain', { text: photo + mention }, 'long_text', { text: photo + mention }],
  ['plain', { text: rich }, 'text', { text: 'Tom & Léa : voir le plan (https://orival.test/plan)' }],
  ['plain', { text: '<p>Fuite</p><p>au 2<sup>e</sup></p>' }, 'text', { text: 'Fuite au 2e' }],
  ['plain', { text: photo }, 'text', null],
  ['plain', { text: mention }, 'text', null],
  ['plain', { text: '<p>Portes &amp; serrures</p>' }, 'select', { text: 'Portes & serrures' }],
  ['plain', { text: rich }, 'select', null],
  ['text', { text: signs }, 'long_text', { text: 'Vis &lt;M8> acier, si a&lt;b et b>c' }],
  ['long_text', { text: 'Vis &lt;M8&gt; acier, si a&lt;b et b&gt;c' }, 'text', { text: signs }],
  ['plain', { text: rich }, 'files', null],
  ['plain', { text: rich }, 'title', null],
  ['long_text', { text: rich }, 'long_text', { text: rich }],
  ['long_text', { text: '<p>Toit &lt; 3 m</p>' }, 'text', { text: 'Toit < 3 m' }],
  ['text', { text: 'Tom & Léa <lea@orival.test>' }, 'long_text', { text: 'Tom &amp; Léa &lt;lea@orival.test>' }],
  ['text', { text: '06 12' }, 'numeric', null],
  ['text', { text: '1 200,5' }, 'numeric', { number: 1200.5 }],
  ['text', { text: '1e999' }, 'numeric', null],
  ['text', { text: '12/05/2026' }, 'date', { date: day }],
  ['text', { text: 'vers le 12/05/2026' }, 'date', null],
  ['text', { text: '12/05/2026 14:30' }, 'date', null],
  ['date', { date: day }, 'text', { text: '12/05/2026' }],
  ['select', { text: 'Toit, murs' }, 'collection', { text: 'Toit, murs' }],
  ['select', { text: 'Peinture' }, 'select', null],
  ['collection', { text: 'Toit, murs', qualification: 'urgent' }, 'text', { text: 'Toit, murs (urgent)' }],
  ['collection', { text: 'Toit, murs', qualification: 'urgent' }, 'select', null],
  ['files', { attachmentIds: [1, 2] }, 'file', null],
  ['files', { attachmentIds: [1] }, 'file', { attachmentIds: [1] }],
  ['files', { attachmentIds: [1] }, 'text', null],
])('moves %s %j to %s only whole', async (from, given, to, expected) => {
  // Refusals arise at different steps: "06 12" and a day with an hour match the patterns of what a
  // type can't hold, "Toit, murs (urgent)" is no choice of a select, and two attachments don't fit
  // a single file.
  const { workspaces, posts } = started.server
  const open = (type: string) => {
    // One choice contains a comma, so it must be matched whole before a collection splits its
    // text.
    const field = { type, label: '', label_render: '', order: 1, values: ['Portes & serrures', 'Toit, murs'] }
    // Each form inserted raises the last id, so source and destination fields differ. With equal
    // ids the move would take the answer over without converting it.
    const id = (workspaces.forms.last + 1) * 1000
    const form =
      type !== 'plain' && workspaces.forms.insert({ name: '', workspace_form_inputs: [{ ...field, id } as FormInput] })
    return { id, workspaceId: workspaces.all.insert({ ...works, id: undefined, formId: form ? form.id : null }).id }
  }
  const [source, destination] = [open(from), open(to)]
  const isPlain = from === 'plain'
  // A plain post carries its text as content and has no answers; otherwise the given answer
  // belongs to the source's only field.
  const answers = isPlain ? [] : [{ ...given, id: 1, inputId: source.id, order: 1 }]
  const content = isPlain ? given.text! : ''
  const { id } = posts.add({ workspaceId: source.workspaceId, userId: 1, content, answers: storeAnswers(answers) })
  const path = `/posts/move/from/${source.workspaceId}/to/${destination.workspaceId}`
  const { body } = await admin.put(path, { inputMapping: { [destination.id]: isPlain ? 'content' : source.id } })
  expect(body).toEqual(expected ? [id] : [])
  const post = posts.all.get(id)!
  // Content that has become an answer is emptied, while a post that stays keeps it untouched.
  expect(post.content).toBe(expected ? '' : content)
  // The new id and order may be left out of the expected answer, but the number of answers must
  // match.
  expect(allAnswers(post)).toMatchObject(expected ? [{ ...expected, inputId: destination.id }] : answers)
})
