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

/** An answer in the words in which tables and files show it. */
export const writeAnswer = (people: People, { recipientIds, number, date, address, text }: Partial<Answer>) =>
  recipientIds?.map((id) => people.ref(id).full_name).join(', ') ?? number ?? date ?? address ?? toText(text ?? '')
