import { toChecksum } from '@/core/checksum'
import { TabStore } from '@/core/storage'
import { User } from '@/core/user/user'
import { toText } from '@/services/differences'

type Fields = Record<string, unknown>

const name = 'sent.values'
const mostKept = 300
/** `subject` names the record: a setting has no id, and other kinds have the same ones. */
const toKey = (subject: string, field: string, value: unknown) =>
  toChecksum([User.user?.id, subject, field, toText(value)])
const read = () => TabStore.get<string[]>(name) ?? []

/** These fields of a record are being sent. Whatever becomes of the answer, their writer has seen them. */
export function noteSent(subject: string, record: Fields, fields: string[]) {
  const marks = new Set([...read(), ...fields.map((field) => toKey(subject, field, record[field]))])
  TabStore.set(name, [...marks].slice(-mostKept))
}

/** Those of the fields that stand in the record as this person has sent them. */
export function findOwn(subject: string, record: Fields, fields: string[]) {
  const known = new Set(read())
  return fields.filter((field) => known.has(toKey(subject, field, record[field])))
}
