import { beyondSwitches } from './beyondSwitches'
import { person } from './user/person'

/**
 * Members that only some servers take, with what each protects. Others refuse the whole request, so the client has to
 * protect the same by itself as well as it can, by reading the record again before it writes.
 */
export interface Beyond {
  /** Of a question, an answer or a field of a campaign: it is found again after others have moved, or have new words. */
  id?: number | string
  /** The last one that is known, of a list that others answer as a whole. */
  after?: number
  /** The setting or language that is new, among all that are sent: a colleague may have changed the others since. */
  changed?: string
  /** Ids of the files that somebody has taken away: any others stay, also those that a colleague has added since. */
  removed_files?: number[]
  /** Choices of a form that have other names now: what people have answered, and rules about it, follow. */
  renamedValues?: { inputId?: number; from: string; to: string }[]
}

export const takesBeyond = (member: keyof Beyond) => person.hasRole(beyondSwitches[member])

/** All such members go out through here: `{ languages, ...beyond({ changed }) }`. */
export const beyond = (members: Beyond): Beyond =>
  Object.fromEntries(Object.entries(members).filter(([name]) => takesBeyond(name as keyof Beyond)))
