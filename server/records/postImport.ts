import type { Static } from 'typebox'
import { simplify } from '../../src/core/simplify'
import { refuse } from '../answers'
import { Fields, Figure, Flag, List, Text } from '../bodies'
import { File } from '../forms'
import type { Server } from '../server'
import { readDay, readFigure, readSpreadsheet } from '../spreadsheets'
import type { Person } from './people'
import { PostNews } from './postNews'
import { type Answer, allAnswers, storeAnswers, writeCell } from './postAnswers'
import type { FormInput, Workspace } from './workspaces'

/** The form that says which column answers which field. */
export const importForm = Fields({
  attachment: File,
  fields: List(Fields({ field: Fields({ id: Figure }), column: Text })),
  date: Text,
  sendNotifications: Flag,
})
type SentImport = NonNullable<Static<typeof importForm>>

/** `message` is the key of a text, and the other members are its values. */
interface CellFault {
  row: number
  value: string
  input: string
  message: 'VALUE_NOT_IN_CHOICES'
}

const split = (text: string) => text.split(/[;,|]/).map((part) => part.trim())

/** The choice that a cell names. A spreadsheet may write it with another apostrophe or blank than the form. */
function findChoice(choices: string[] = [], text = '') {
  const alike = choices.filter((choice) => simplify(choice) === simplify(text))
  return choices.includes(text) ? text : alike.length === 1 ? alike[0] : undefined
}

/** Reads the text of a cell as the answer to a field. Returns null if it isn't valid. */
export function readAnswer({ people }: Server, input: FormInput, text: string): Partial<Answer>[] | null {
  const find = (value: string) => findChoice(input.values, value)
  switch (input.type) {
    case 'select':
    case 'radio': {
      const choice = find(text)
      return choice === undefined ? null : [{ text: choice }]
    }
    case 'collection': {
      const values = (find(text) ? [text] : split(text).filter(Boolean)).map((value) => {
        const [, choice, named] = /^(.*) \(([^()]*)\)$/.exec(value) ?? []
        const qualification = find(value) ? undefined : findChoice(input.qualifications, named)
        return qualification ? { text: find(choice) ?? choice, qualification } : { text: find(value) ?? value }
      })
      return input.has_dynamic_values || values.every((value) => find(value.text)) ? values : null
    }
    case 'recipients': {
      const found = split(text).map((name) => people.byAnyName(name)?.id)
      return found.includes(undefined) ? null : [{ recipientIds: found as number[] }]
    }
    case 'numeric': {
      const number = readFigure(text)
      return number === null ? null : [{ number }]
    }
    case 'date': {
      const day = readDay(text)
      return day ? [{ date: `${day} 00:00:00` }] : null
    }
    case 'text':
    case 'long_text':
      return [{ text }]
    default:
      return []
  }
}

export const placeAnswers = ({ id, order }: FormInput, answers: Partial<Answer>[]) =>
  answers.map((answer, index): Answer => ({ ...answer, id: id * 10 + index, inputId: id, order }))

/** The index of a column: "AB" is the 28th. */
const toIndex = (column: string) =>
  [...column.toUpperCase()].reduce((sum, letter) => sum * 26 + letter.charCodeAt(0) - 64, 0) - 1

interface Row {
  row: number
  cells: string[]
  /** By field. Fields with an empty cell are missing. */
  answers: Map<FormInput, Answer[]>
}

/** What an export says of the answers to a field, on one line. */
function toLine({ people }: Server, answers: Partial<Answer>[], hasQualifications = true) {
  const plain = answers.map((answer) => ({ ...answer, qualification: undefined }))
  return toOneLine(String(writeCell(people, hasQualifications ? answers : plain) ?? ''))
}
const toOneLine = (text: string) => text.replace(/\s+/g, ' ').trim()

/**
 * Reads the lines below the headings, and collects all cells that aren't valid answers. A cell that still says what an
 * export says of the stored answers leaves them as they are, with pictures, links and people of one name.
 */
function readRows(
  server: Server,
  { attachment, fields = [] }: SentImport,
  workspace: Workspace,
  person: Person,
  findStored: (cells: string[]) => Answer[] = () => [],
) {
  const inputs = server.workspaces.form(workspace.formId)?.workspace_form_inputs ?? refuse(400)
  const [head, ...lines] = readSpreadsheet(server.files.readUpload(attachment, person), { writesDates: true })
  if (!head) refuse(403, { message: 'Ce fichier n’est pas un tableau, ou il est vide.', row: 1 })
  const columns = fields.map(({ field, column }) => {
    const input = inputs.find(({ id }) => id === field?.id)
    return input && column ? { input, index: toIndex(column) } : refuse(400)
  })
  const faults: CellFault[] = []
  const rows = lines.map((cells, line): Row => {
    const answers = new Map<FormInput, Answer[]>()
    const stored = findStored(cells)
    for (const { input, index } of columns) {
      const text = (cells[index] ?? '').trim()
      const before = stored.filter(({ inputId }) => inputId === input.id)
      if (!text || toLine(server, before) === toOneLine(text)) continue
      const read = readAnswer(server, input, text)
      // Whoever names no qualifications doesn't take them away.
      const hasQualifications = read?.some(({ qualification }) => qualification)
      if (!read) faults.push({ row: line + 2, value: text, input: input.label, message: 'VALUE_NOT_IN_CHOICES' })
      else if (read.length && toLine(server, before, hasQualifications) !== toLine(server, read))
        answers.set(input, placeAnswers(input, read))
    }
    return { row: line + 2, cells, answers }
  })
  return { head, rows: rows.filter(({ cells }) => cells.some((cell) => cell.trim())), faults }
}

/** Older clients only show the first fault, so its members are also sent separately. */
const refuseFaults = (faults: CellFault[]) => faults.length && refuse(403, { ...faults[0], errors: faults })

const morning = '09:00:00'

/** Creates a post for each line and returns their number. A dry run only counts them. */
export function importPosts(
  server: Server,
  workspace: Workspace,
  sent: SentImport,
  { person, isDry }: { person: Person; isDry: boolean },
) {
  const { posts, workspaces, now } = server
  const { rows, faults } = readRows(server, sent, workspace, person)
  refuseFaults(faults)
  const filled = rows.filter(({ answers }) => answers.size)
  if (isDry) return filled.length

  const news = new PostNews(server)
  const day = sent.date ? readDay(sent.date.slice(0, 10), 'YYYY-MM-DD') : null
  const isToCome = Boolean(day) && `${day} ${morning}` > now()
  const date = day && day !== now().slice(0, 10) ? `${day} ${morning}` : now()
  const statusId = workspaces.statusesOf(workspace.id).find((status) => status.default)?.id ?? null
  for (const { answers } of filled) {
    const post = posts.add({
      workspaceId: workspace.id,
      userId: person.id,
      statusId,
      created_at: date,
      answers: storeAnswers([...answers.values()].flat()),
      ...(isToCome && { postdated_at: date, announced: false }),
    })
    if (sent.sendNotifications && !isToCome) news.tellRecipients(post)
  }
  if (!isToCome) news.refresh(workspace, person)
  return filled.length
}

const isPostId = (head: string[]) => /^id actualités$/i.test((head[0] ?? '').trim())

/** Changes the posts whose ids are in the first column. Empty cells change nothing. */
export function updatePosts(
  server: Server,
  workspace: Workspace,
  sent: SentImport,
  { person, isDry }: { person: Person; isDry: boolean },
) {
  const { posts } = server
  const findPost = ([id]: string[]) => posts.all.get(Number(id))
  const { head, rows, faults } = readRows(server, sent, workspace, person, (cells) => {
    const post = findPost(cells)
    return post ? allAnswers(post) : []
  })
  if (!isPostId(head)) refuse(403, { message: 'NO_POST_ID_COLUMN' })
  const isHere = (id: string) => {
    const post = posts.all.get(Number(id))
    return post?.workspaceId === workspace.id && !posts.isGone(post)
  }
  const strangers = rows.map(({ cells }) => cells[0].trim()).filter((id) => !isHere(id))
  if (strangers.length) refuse(403, { message: 'POSTS_NOT_IN_WORKSPACE', postIds: strangers })
  refuseFaults(faults)
  if (isDry) return rows.length

  const news = new PostNews(server)
  for (const { cells, answers } of rows) {
    const post = findPost(cells)!
    const changed = new Set([...answers.keys()].map(({ id }) => id))
    const kept = allAnswers(post).filter(({ inputId }) => !changed.has(inputId))
    const all = [...kept, ...[...answers.values()].flat()]
    posts.all.update(post.id, { answers: storeAnswers(all.sort((one, other) => one.order - other.order)) })
    if (sent.sendNotifications) news.tellRecipients(post)
    news.changed(post, person)
  }
  return rows.length
}
