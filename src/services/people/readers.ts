import { toChecksum } from '@/core/checksum'
import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import { areOthers, toWords, type Named } from './successor'

type Person = Pick<UserRef, 'id'> & Named

/**
 * Who reads along, as drafts keep it: by account and name, as an account can go to another person. Drafts outlast a session,
 * so each word of a name leaves only two signs, which many names share: the next person at this computer learns none.
 */
export const toReader = (person: Person) =>
  [person.id, ...toWords(person).map((word) => toChecksum([Number(person.id), word]).slice(-2))].join(':')

/** Drafts of earlier releases hold ids, or ids and names. */
function readReader(reader: string | number) {
  const [id, ...words] = `${reader}`.split(':')
  return { id: Number.parseInt(id), words }
}

/** Those who weren't among the `known`, or have got the account of one of them since: all by `toReader`. */
export function findNewcomers(readers: string[], known: string[]) {
  const before = new Map(known.map(readReader).map(({ id, words }) => [id, words]))
  return readers.filter((reader) => {
    const { id, words } = readReader(reader)
    return !User.isMe(id) && (!before.has(id) || areOthers(words, before.get(id)!))
  })
}
