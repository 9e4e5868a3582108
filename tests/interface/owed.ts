import { answers } from './answers'
import { events, topics } from './events'
import { records } from './records'
import { sent } from './requests'

type Members = Record<string, unknown>
/**
 * Returns of a value only what the interface names, as a copy. What stands behind "+" is named for servers that know ids
 * of writes.
 */
type Take = (value: unknown, knowsWriteIds?: boolean) => unknown

export const isObject = (value: unknown): value is Members => typeof value === 'object' && value !== null
const whole: Take = (value) => value

const known: Record<string, string> = { ...records, ...sent }
const toWords = (form: string) => (form.match(/\w+|\W/g) ?? []).filter((word) => word.trim())
export const readForm = (form: string) => read(toWords(form))
const readers = Object.fromEntries(
  Object.entries(known).map(([name, members]) => {
    let take: Take | undefined // not before all records are known
    return [name, (...sent: Parameters<Take>) => (take ??= readForm(`{${members}}`))(...sent)]
  }),
)

/** Takes one form from the beginning of these words. */
function read(words: string[]): Take {
  const word = words.shift()!
  const take = word === '{' ? readMembers(words) : word === '<' ? readRows(words) : (readers[word] ?? whole)
  if (words[0] !== '?') return take
  words.shift()
  return (value, knowsWriteIds) => (isUnset(value) ? null : take(value, knowsWriteIds))
}

/** Nobody has chosen a look, or written a text, so that there is no record. */
const isUnset = (value: unknown) => isObject(value) && !String(value.styling ?? value.value ?? '')

function readMembers(words: string[]): Take {
  const members: [string, Take, boolean][] = []
  while (words[0] !== '}') {
    const isMore = words[0] === '+' && Boolean(words.shift())
    const name = words.shift()!
    if (name in known) {
      words.unshift(...toWords(known[name]))
      continue
    }
    const isPlain = !':{<'.includes(words[0])
    if (words[0] === ':') words.shift()
    members.push([name, isPlain ? whole : read(words), isMore])
  }
  words.shift()
  return (value, knowsWriteIds) => {
    const takeRecord = (record: Members) =>
      Object.fromEntries(
        members.flatMap(([name, take, isMore]) =>
          name in record && (knowsWriteIds || !isMore) ? [[name, take(record[name], knowsWriteIds)]] : [],
        ),
      )
    if (Array.isArray(value)) return value.map((entry) => (isObject(entry) ? takeRecord(entry) : entry))
    return isObject(value) ? takeRecord(value) : value
  }
}

function readRows(words: string[]): Take {
  const isNamed = words.shift() === 'name'
  words.shift()
  const take = read(words)
  words.shift()
  return (value, knowsWriteIds) =>
    isObject(value) &&
    Object.fromEntries(Object.entries(value).map(([id, row]) => [isNamed ? `row_${id}` : id, take(row, knowsWriteIds)]))
}

/** Ids are numbers. */
const toPattern = (name: string) =>
  new RegExp(`^${name.replace(/:[a-zA-Z]+/g, (parameter) => (/id$/i.test(parameter) ? '\\d+' : '[^/]+'))}$`)

/** Fixed names come before those with parameters. */
export function findIn<Form>(forms: Record<string, string>, readOne: (form: string) => Form) {
  const entries = Object.entries(forms)
    .sort(([one], [other]) => one.split(':').length - other.split(':').length)
    .map(([name, form]) => ({ pattern: toPattern(name), form: readOne(form) }))
  return (name: string) => entries.find(({ pattern }) => pattern.test(name))?.form
}
const findAnswer = findIn(answers, readForm)
const findEvent = findIn(events, readForm)
const findTopic = findIn(topics, readForm)

/** A read that isn't named is this server's own, and a write is only known to have worked. */
export const takeAnswer = (method: string, path: string, answer: unknown, knowsWriteIds?: boolean) =>
  (findAnswer(`${method} ${path}`) ?? (method === 'GET' ? whole : () => 'ok'))(answer, knowsWriteIds)

/** Returns nothing for an event that only this server sends. */
export function takeEvent(event: string, payload: unknown) {
  if (event !== 'notification') return findEvent(event)?.(payload)
  const { topic, notification } = payload as { topic: string; notification: unknown }
  const take = findTopic(topic)
  return take && { topic, notification: take(notification) }
}
