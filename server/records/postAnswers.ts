import { nameLinks } from '../../src/presentation/html/nameLinks'
import { toFrenchDay } from '../dates'
import type { Cell } from '../exports'
import { toText } from '../html'
import type { People } from './people'

/** One answer of a custom form; a collection has one for each chosen value. */
export interface Answer {
  id: number
  inputId: number
  order: number
  text?: string | null
  qualification?: string | null
  number?: number | null
  date?: string | null
  address?: string | null
  latitude?: number | null
  longitude?: number | null
  recipientIds?: number[]
  attachmentIds?: number[]
}

declare const sealed: unique symbol
/**
 * The answers of a post as they are stored, some of which may be hidden. Readers get theirs from `posts.answersFor`,
 * whatever the list, filter or file is in which they appear.
 */
export interface StoredAnswers {
  readonly [sealed]: true
}
export const storeAnswers = (answers: Answer[]) => answers as unknown as StoredAnswers

/** All answers, for the server's own work, such as rules, moves and statistics. No reader may get anything of them. */
export const allAnswers = ({ answers }: { answers: StoredAnswers }) => answers as unknown as Answer[]

/** All the files of a post, also those of hidden answers. Readers get theirs from `posts.filesFor`. */
export const allFiles = (post: { answers: StoredAnswers; attachmentIds: number[] }) => [
  ...post.attachmentIds,
  ...allAnswers(post).flatMap(({ attachmentIds = [] }) => attachmentIds),
]

/** An answer in the words in which tables and texts show it. Of a date, people have chosen only the day. */
export const writeAnswer = (people: People, { recipientIds, number, date, address, text }: Partial<Answer>) =>
  recipientIds?.map((id) => people.ref(id).full_name).join(', ') ??
  number ??
  (date == null ? date : toFrenchDay(date)) ??
  address ??
  toText(text ?? '')

/** The same for files and fields, where nobody can press a link: they say where it leads. */
export const writeWithLinks = (people: People, answer: Partial<Answer>) =>
  writeAnswer(people, { ...answer, text: answer.text && nameLinks(answer.text) })

export const qualify = (words: Cell, qualification?: string | null) =>
  qualification ? `${words} (${qualification})` : words

/** The answers to one field in a cell of a file. Days and figures stay what they are, to filter and calculate with. */
export function writeCell(people: People, answers: Partial<Answer>[]): Cell {
  const cells = answers.map(
    (answer) => answer.date?.slice(0, 10) ?? qualify(writeWithLinks(people, answer), answer.qualification),
  )
  return cells.length === 1 ? cells[0] : cells.join(', ')
}
