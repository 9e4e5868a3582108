import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import { isSuccessor, type Named } from './successor'

type Person = Pick<UserRef, 'id'> & Named

/** Who reads along, as drafts keep it: by account and name, as an account can go to another person. */
export const toReader = ({ id, first_name, last_name, full_name, name }: Person) =>
  `${id} ${first_name || last_name ? `${first_name ?? ''} ${last_name ?? ''}` : (full_name ?? name ?? '')}`

/** Drafts of earlier releases hold ids alone. */
function toPerson(reader: string | number) {
  const [id, ...names] = `${reader}`.split(' ')
  return { id: Number(id), name: names.join(' ').trim() }
}

/** Those who weren't among the `known`, or have got the account of one of them since: both by `toReader`. */
export function findNewcomers(readers: string[], known: string[]) {
  const before = new Map(known.map(toPerson).map((person) => [person.id, person]))
  return readers
    .map(toPerson)
    .filter((now) => !User.isMe(now.id) && (!before.has(now.id) || isSuccessor(now, before.get(now.id)!)))
}
