/**
 * Has it arrived? Only what is sent from a draft has to ask, since a draft outlives the page: `sendNew` sends something
 * new once, however often its writer presses, and `hasArrived` tells an opening form that its draft is none any more. All
 * other writes are settled by `Http` while their form waits. Most forms use both through their `Drafts`.
 */
import { Alert } from '@/core/alert/alert'
import { choice, isFirstChosen, tell } from '@/core/alert/questions'
import { toChecksum } from '@/core/checksum'
import { Http, quietly, type ErrorBody } from '@/core/http'
import { closed, isUnclear } from '@/core/sending/outcomes'
import { wait } from '@/core/later'
import { LastingStore } from '@/core/storage'
import { t } from '@/core/translations/translate'
import { knowsWriteIds, newWriteId, sendWith, type WriteId } from '@/core/sending/writes'
import { toText } from '@/services/differences'
import { findLost, tellLost } from '@/services/findLost'
import { alone } from './alone'
import type { Drafts, Pressed } from './drafts'
import { name, note, read, toKey, type Sent } from './unanswered'

/**
 * Looks for the record itself, on servers that don't keep their answers. One counts as arrived only if all that comes back
 * is as it was sent. Nothing there proves nothing: it may be stored, or shown, in a moment. Rejects while the line is cut.
 */
export interface Search<Answer> {
  after: number
  find: (sent: Sent) => Promise<Answer | null | undefined>
}

/** For such a search: while the line is cut, or once the session is over, nobody can tell. */
export const unlessCut =
  <Value>(value: Value) =>
  (failure: ErrorBody) => {
    if (failure.status && failure.status !== 401) return value
    throw failure
  }

/** With what `Drafts.press` tells of its draft in the browser. */
interface NewRecord<Answer> extends Partial<Pressed> {
  draft: string
  mark: string
  /** `writeId` goes into the record that is sent. With the id of an earlier version, it replaces that one. */
  send: (writeId: WriteId & { id?: number }) => Promise<Answer>
  /** The id in an answer, where a stored record can be replaced. */
  toId?: (answer: Answer) => number | undefined
  search?: Search<Answer>
  /** Nobody presses again: what may have arrived isn't sent once more. */
  isByItself?: boolean
}

interface Sending {
  mark: string
  answer: Promise<unknown>
  withdrawal: AbortController
  /** When it was pressed. */
  at: number
  /** The server has it. */
  isStored?: boolean
}
/** Of the page: what it has sent for each writer, and still waits for; and texts that have arrived. */
const running = new Map<string, Sending>()

/** What the server has made of a write: null if it has never arrived, and undefined where nothing proves that. */
export async function findArrived<Answer>({ $$write }: WriteId, find?: () => Promise<Answer | null | undefined>) {
  const answer = $$write && knowsWriteIds() ? await Http.findAnswer<Answer>($$write) : undefined
  if (answer !== undefined) return answer
  const data = await find?.()
  return data ? { data } : undefined
}

const findEarlier = <Answer>(sent: Sent, search?: Search<Answer>) =>
  findArrived<Answer>(sent, search && (() => search.find(sent)))

/** Another window, too, settles what it has sent by itself. One that is just closing lets go in a moment. */
const isOnItsWay = async (key: string) =>
  running.has(key) ||
  (await navigator.locks?.request(key, { signal: AbortSignal.timeout(1000) }, () => false).catch(() => true)) === true

/** Of the page: what somebody has pressed, also while nothing of it has left. */
const pressed = new Set<string>()
export async function whilePressed<Result>(draft: string, send: () => Promise<Result>) {
  const key = toKey(draft)
  pressed.add(key)
  return send().finally(() => pressed.delete(key))
}

/** Its draft is none: it was sent, and waits for the line or an answer. */
export const isPressed = async (draft: string) => pressed.has(toKey(draft)) || isOnItsWay(toKey(draft))

/** Of the page: what has left without an answer. It is looked for, and doesn't go out again by itself. */
const lost = new Set<string>()
export const isLost = (draft: string) => lost.has(toKey(draft))

/**
 * Whether a draft of that date has arrived, although its answer never came: then it is no draft. One that was changed
 * since, or is still on its way, is opened like any other, and waits when it is sent.
 */
export async function hasArrived<Answer>(draft: string, date?: string, search?: Search<Answer>) {
  const key = toKey(draft)
  const own = running.get(key)
  if (own?.isStored) return !(Date.parse(date ?? '') > own.at)
  const sent = read()[key]
  if (!sent || Date.parse(date ?? '') > sent.at || (await isOnItsWay(key))) return false
  return Boolean(await Promise.race([quietly(findEarlier(sent, search)).catch(() => null), wait(3000)]))
}

/** For `Drafts`: `begin` empties the form of a draft that is none. */
export async function dropArrived(drafts: Drafts<object>, id: number | string, begin: () => unknown) {
  const getDate = () => drafts.getDate(id)
  const date = getDate()
  if (!(await hasArrived(drafts.toSentName(id), date)) || getDate() !== date) return
  drafts.remove(id)
  begin()
  tell('UI_FIRST_ARRIVED')
}

/** An earlier version is there: whether the new one takes its place or comes beside it. Rejects when it is neither. */
async function askToReplace(id?: number) {
  const title = t('UI_FIRST_ARRIVED')
  const another = 'UI_SEND_ANOTHER'
  if (!id) return void (await Alert.showConfirm({ title, text: t('UI_SEND_CHANGED'), button: choice(another) }))
  const options = { title, text: t('UI_REPLACE_FIRST'), button: choice('UI_REPLACE'), cancelButtonLabel: t(another) }
  return (await isFirstChosen(options)) ? { id } : undefined
}

/** Finds out first what has become of an earlier press that has no answer yet, also one from a closed window. */
async function sendAlone<Answer>(
  key: string,
  { mark, send, toId, search, isThere, isChanged, isByItself }: NewRecord<Answer>,
  withdrawal: AbortController,
  earlierOfPage?: { id?: number },
) {
  const { signal } = withdrawal
  /** Whoever has gone on writing in another window is asked what becomes of this version. */
  const settle = () => isChanged?.() || note(key)
  if (isThere?.() === false) throw closed
  const earlier = read()[key]
  const arrived = earlier && (await findEarlier(earlier, search))
  if (arrived && earlier.mark === mark) {
    settle()
    return arrived.data
  }
  if (earlier && arrived === undefined && isByItself)
    throw { status: 0, data: null, mayBeDone: 'UI_MAY_BE_DONE' } satisfies ErrorBody
  const chosen = earlierOfPage ?? (earlier?.id ? { id: earlier.id } : undefined)
  const replaced = arrived ? await askToReplace(toId?.(arrived.data)) : chosen
  if (signal.aborted) throw closed
  // What hasn't arrived so far may still do so: under the same id it counts once.
  const writeId = arrived === null && earlier.mark === mark ? { $$write: earlier.$$write } : newWriteId()
  const sent: Sent = { ...writeId, ...replaced, mark, at: Date.now(), after: search?.after ?? 0 }
  note(key, sent)
  const stop = LastingStore.onChange(name, () => isThere?.() === false && withdrawal.abort()) // in another window
  const isLookedFor = ({ mayBeDone }: ErrorBody) => Boolean(search && mayBeDone)
  try {
    const answer = sendWith({ signal }, () => send({ ...writeId, ...replaced }))
    const stored = await quietly(answer, isLookedFor)
    settle()
    return stored
  } catch (failure) {
    if (signal.aborted) {
      note(key)
      throw closed
    }
    const isOpen = isUnclear(failure as ErrorBody)
    const isSearched = isOpen && !writeId.$$write && search
    if (isSearched) lost.add(key)
    const found = isSearched && (await findLost(failure as ErrorBody, () => search.find(sent)))
    if (found) {
      settle()
      return found
    }
    if (!isOpen) note(key)
    throw isLookedFor(failure as ErrorBody) ? tellLost(failure as ErrorBody) : failure
  } finally {
    lost.delete(key)
    stop()
  }
}

/** Its draft was deleted: what hasn't left stays here. Returns whether it is on its way all the same. */
export async function withdraw(draft: string) {
  const key = toKey(draft)
  running.get(key)?.withdrawal.abort()
  await wait(100)
  return isOnItsWay(key)
}

/**
 * Sends something new, once: one window at a time does so for a draft. If that was changed since an earlier press, the
 * writer chooses what becomes of both versions.
 */
export async function sendNew<Answer>(record: NewRecord<Answer>): Promise<Answer> {
  const { draft, mark, toId, isOneText, isChanged } = record
  const key = toKey(draft)
  const own = running.get(key) as { mark: string; answer: Promise<Answer> } | undefined
  const first = own && (await own.answer.then((data) => ({ data })).catch(() => null))
  if (first && own.mark === mark) return first.data
  const replaced = first ? await askToReplace(toId?.(first.data)) : undefined
  if (first) note(key) // they have decided about it
  const withdrawal = new AbortController()
  const answer = alone(key, () => sendAlone(key, record, withdrawal, replaced))
  const sending: Sending = { mark, withdrawal, answer, at: Date.now() }
  running.set(key, sending)
  try {
    const stored = await answer
    sending.isStored = isOneText && !isChanged?.()
    return stored
  } finally {
    if (running.get(key) === sending && !sending.isStored) running.delete(key)
  }
}

export interface SendOptions {
  /** `send` also takes records with an id. */
  isReplaceable?: boolean
  /** What its writer has chosen, where the body also holds what is drawn, counted or filled in anew each time. */
  chosen?: unknown
}

/** The same for a whole body. */
export const sendBody = <Body extends object, Answer>(
  pressed: Pick<Pressed, 'draft' | 'isChanged'>,
  body: Body,
  send: (body: Body & WriteId) => Promise<Answer>,
  { isReplaceable, chosen = body }: SendOptions = {},
) =>
  sendNew({
    ...pressed,
    mark: toChecksum(toText(chosen)),
    send: (writeId) => send({ ...body, ...writeId }),
    toId: (answer) => (isReplaceable ? (answer as { id?: number } | null)?.id : undefined),
  })
