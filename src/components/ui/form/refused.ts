import { reactive, toRaw } from 'vue'
import { toMark } from '@/core/checksum'
import type { ErrorBody } from '@/core/http'
import { getFieldReasons } from '@/core/refusals'
import { t } from '@/core/translations/translate'
import type { Faults } from './faults'
import { readMember } from './members'

interface Refused {
  name: string
  words: string
  /** Of the value that was refused. */
  mark: string
}

const known = reactive(new WeakMap<object, Refused[]>())

/** Keeps what the server says of single fields when it refuses a record. Wrap the call that sends it. */
export function noteRefused<Answer>(record: object, answer: Promise<Answer>) {
  known.delete(toRaw(record))
  return answer.catch((failure: ErrorBody) => {
    const reasons = Object.entries(getFieldReasons(failure))
    const toRefused = ([name, words]: string[]) => ({ name, words, mark: toMark(readMember(record, name)) })
    known.set(toRaw(record), reasons.map(toRefused))
    throw failure
  })
}

/** For the fields of its form: each one's fault shows until somebody changes it. */
export const getRefused = (record: object): Faults =>
  Object.fromEntries(
    (known.get(toRaw(record)) ?? [])
      .filter(({ name, mark }) => toMark(readMember(record, name)) === mark)
      .map(({ name, words }) => [name, t(words)]),
  )
