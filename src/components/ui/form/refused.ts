import { reactive, toRaw } from 'vue'
import { toChecksum } from '@/core/checksum'
import type { ErrorBody } from '@/core/http'
import { readAnew } from '@/core/sending/readAnew'
import { getFieldReasons, getReason } from '@/core/refusals'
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

/** Servers may name a field as it was sent, within the member that held the record: "tip.description". */
function toOwnName(record: object, name: string): string {
  const [first, ...rest] = name.split('.')
  return first in record || !rest.length ? name : toOwnName(record, rest.join('.'))
}

const join = (...names: string[]) => names.filter(Boolean).join('.')
const getLengths = (value: unknown, name = ''): [string, number][] => {
  if (typeof value === 'string') return [[name, value.length]]
  return Object.entries(Object(value)).flatMap(([key, inner]) => getLengths(inner, join(name, key)))
}

/** A record that is too large is refused as a whole, often before the server reads it: its longest text is the reason. */
function getReasons(record: object, failure: ErrorBody) {
  const reasons = Object.entries(getFieldReasons(failure))
  if (reasons.length || failure.status !== 413) return reasons
  const [longest] = getLengths(toRaw(record)).sort(([, one], [, other]) => other - one)
  return longest ? [[longest[0], getReason(failure)!]] : []
}

/**
 * How a form leaves, within `act`. It keeps what the server says of single fields when that refuses the record, and runs
 * `send` again when the stored record that it has read and joined has grown old on the way (`sendFresh`, `core/sending/writes`).
 */
export function sendForm<Answer>(record: object, send: () => Promise<Answer>) {
  known.delete(toRaw(record))
  return readAnew(send).catch((failure: ErrorBody) => {
    const toRefused = ([sentName, words]: string[]) => {
      const name = toOwnName(record, sentName)
      return { name, words, mark: toChecksum(readMember(record, name)) }
    }
    known.set(toRaw(record), getReasons(record, failure).map(toRefused))
    throw failure
  })
}

/** For the fields of its form: each one's fault shows until somebody changes it. */
export const getRefused = (record: object): Faults =>
  Object.fromEntries(
    (known.get(toRaw(record)) ?? [])
      .filter(({ name, mark }) => toChecksum(readMember(record, name)) === mark)
      .map(({ name, words }) => [name, t(words)]),
  )
