import { reactive, toRaw } from 'vue'
import { noteChanges } from '@/core/changes'
import { Alert, isCancelled } from '@/core/alert/alert'
import { isConfirmed, tell } from '@/core/alert/questions'
import type { ConfirmOptions, Words } from '@/core/alert/records'
import { Connection } from '@/core/sending/connection'
import { Broadcast } from '@/core/dispatcher'
import { Http, isRefused, quietly, type ErrorBody } from '@/core/http'
import { runAll, wait } from '@/core/later'
import { loadPart } from '@/core/parts'
import { closed, isOutdated, isUnclear, setSubject } from '@/core/sending/outcomes'
import { readAnew } from '@/core/sending/readAnew'
import { getReason, isFinal, isGone, isThere, refuseAs } from '@/core/refusals'
import { isUnderWay, staysOnPage } from '@/core/router/moves'
import { Route } from '@/core/router/router'
import type { Values } from '@/core/translations/expressions'
import { t } from '@/core/translations/translate'
import { ofPerson, watchPerson } from '@/core/user/person'
import { getSending, sendFresh } from '@/core/sending/writes'
import { changed, readFirst, type Seen } from './decisions'
import { isSecondClick } from '@/core/page/doubleClicks'
import { readingTime } from '@/core/page/glance'
import { ignoreOlderAnswers, noteJustChanged, renewRecord } from './registry'

const loadRenewal = () => import('@/core/page/renewal')

export interface Action<Answer = unknown> {
  /** Asked first: whoever says no does nothing. While the action runs, nobody is asked again. */
  question?: ConfirmOptions | false
  /** For a decision: what it rests on (`see`, `services/decisions`). `send` gets it for the request's options. */
  seen?: Seen
  send: (seen?: string) => Promise<Answer>
  /** Applies what only the answer contains. There is none if a decision turns out to be there already. */
  settle?: (answer: Answer) => void
  /** The message after a success. */
  done?: Words | ((answer: Answer) => Words | null | undefined | false)
  /**
   * Key of the message after a failure that may pass; null when the screen shows it. Without it, the request layer shows
   * a general message. A refusal that stays is told in the server's words, or as what became of the record.
   */
  failed?: string | null | ((failure: ErrorBody) => string)
  /**
   * After a refusal that stays, the page still shows what is over: this loads it again, closes what has become pointless
   * or renews the list. Records of a registry are loaded again in any case.
   */
  refused?: (failure: ErrorBody) => unknown
  /** How long these messages stay, in ms, where they are the catalogue's. */
  duration?: number
  /** Each time writes to somebody, and its button stays: it counts again once one can have read that it is done. */
  isLetter?: boolean
  /** Only looks something up, or notes what somebody has read: nobody misses it. */
  isAside?: boolean
}

const running = ofPerson(reactive(new Map<object, string[]>()))

/** Whether an action of the person on this record is still being sent. */
export const isActing = (record: object, name: string) => running.get(toRaw(record))?.includes(name) ?? false

/** What is done, and takes no press while its button stays in sight. */
const held = reactive(new WeakMap<object, string>())
/**
 * A campaign that is launched is held until the page that this leads to is there; a form that closes with what it has sent,
 * for good.
 */
export function keepTaken(record: object, name: string, end?: Promise<unknown>) {
  const key = toRaw(record)
  held.set(key, name)
  void end?.then(() => held.delete(key))
}
/** Whether it is on its way, or done. */
export const isTaken = (record: object, name: string) => isActing(record, name) || held.get(toRaw(record)) === name

/** Tells how it ends when the form that has sent a record is gone, by that record: see `components/ui/editing/left`. */
export const heirs = new WeakMap<object, (isDone: unknown, failure?: ErrorBody) => void>()

/** Marks something as under way until `end`: from then on, the record takes what the server says of it. */
export function begin(record: object, name: string) {
  const key = toRaw(record)
  const isSame = watchPerson()
  running.set(key, [...(running.get(key) ?? []), name])
  let isOver = false
  function end() {
    if (isOver) return
    isOver = true
    // The next person may be doing the same by now.
    const others = (running.get(key) ?? []).filter((each) => each !== name || !isSame())
    if (others.length) return void running.set(key, others)
    running.delete(key)
    ignoreOlderAnswers(record)
  }
  return { isSame, end }
}

interface Course extends ReturnType<typeof begin> {
  /** Called before anything is told of a failure. */
  fail: (failure: unknown) => void
  /** Whether the person wants something else by now: then nothing is told. */
  isReplaced?: () => boolean
}

/** Sends it, and tells how it ends. Returns whether it is done. */
export async function carryOut<Answer>(
  record: object,
  name: string,
  { seen, send, settle, done, failed, refused, duration, isLetter, isAside }: Omit<Action<Answer>, 'question'>,
  { isSame, end, fail, isReplaced = () => false }: Course,
) {
  const key = toRaw(record)
  const screen = Route.name
  const about = [key, name]
  let refusal: ErrorBody | null = null
  let isLooking = false
  /** What others have done until it leaves counts. */
  async function decide({ seen, check }: Seen) {
    isLooking = true
    const isDone = await check()
    isLooking = false
    if (!isSame()) throw closed
    return isDone ? (undefined as Answer) : send(seen)
  }
  const isTold = () => failed !== undefined || heirs.has(key) || isReplaced()
  try {
    // A write waits for the line by itself (`core/sending/delivery`), but what `send` reads before it would fail.
    await Connection[isAside ? 'untilAnswered' : 'untilThere']()
    if (!isSame()) throw closed
    const answer = await quietly(seen ? readAnew(() => decide(seen)) : send(), isTold)
    if (!isSame()) return false
    end()
    if (!isAside) noteJustChanged(record)
    const wasUnderWay = isUnderWay()
    runAll([() => settle?.(answer)]) // whatever fails there, the server has done it
    if (isUnderWay() && !wasUnderWay) keepTaken(record, name, staysOnPage())
    else if (isLetter) keepTaken(record, name, wait(readingTime))
    const words = !isReplaced() && (typeof done === 'function' ? done(answer) : done)
    const heir = heirs.get(key)
    if (heir) heir(answer)
    else if (words) tell(words, duration, about)
    else Alert.dropToast(about)
    return true
  } catch (failure) {
    fail(failure)
    if (isCancelled(failure)) return false // the person was asked to confirm and said no, or has left
    if (failure instanceof Error) throw failure // a fault in the client's code
    if (isReplaced()) return false
    let body = failure as ErrorBody
    setSubject(body, about)
    // Only a decision can have been made by somebody else. A deletion is refused for other reasons.
    if (seen && body.kind !== 'deletion' && isThere(body)) body = refuseAs('REFUSED_DECIDED')
    if (isFinal(body)) refusal = body
    if (body.mayBeDone) void loadPart(loadRenewal).then(({ renewUnsure }) => renewUnsure(screen))
    const reason = getReason(body)
    const isUntold = reason === changed || isLooking
    const words = typeof failed === 'function' ? failed(body) : (failed || isUntold) && (reason ?? failed)
    if (body?.status === 401) return false // a lost session has its own message
    const heir = heirs.get(key)
    if (heir) heir(false, body)
    else if (words) tell(words, duration, about)
    return false
  } finally {
    end()
    if (refusal) {
      void renewRecord(record)
      refused?.(refusal)
    }
  }
}

/**
 * Does something with a record, once: a second press while it is under way, or while the page that it leads to is on its
 * way, does nothing. Without a line, it waits for one. Returns whether it is done. For what people may choose anew at
 * any time, such as a switch: `choose` (`./choices`).
 */
export async function act<Answer>(record: object, name: string, { question, ...action }: Action<Answer>) {
  const key = toRaw(record)
  if ((!action.isAside && isSecondClick(record, name)) || isTaken(record, name)) return false
  if (question && (!(await isConfirmed(question)) || isTaken(record, name))) return false
  let tellEnd = (_failure?: unknown) => {}
  const ended = new Promise((resolve) => (tellEnd = resolve))
  if (!action.isAside) Broadcast.dispatch('press:begun', { ended })
  const course = begin(record, name)
  try {
    return await carryOut(record, name, action, { ...course, fail: tellEnd })
  } finally {
    tellEnd()
    course.end()
    if (!running.has(key)) heirs.delete(key)
  }
}

/**
 * The server may have done what a proxy answers for with a page, or not in time, or whose answer got lost: then what is
 * stored tells, before anybody reads that it has failed.
 */
export async function orStored<Answer>(answer: Promise<Answer>, isStored: () => Promise<unknown>) {
  const isUnsure = (failure: ErrorBody) => isUnclear(failure) && !isOutdated(failure) && !isCancelled(failure)
  try {
    return await quietly(answer, isUnsure)
  } catch (failure) {
    if (!isUnsure(failure as ErrorBody)) throw failure
    await Connection.untilAnswered()
    if (await quietly(isStored()).catch(() => false)) {
      noteChanges(['everything'])
      return null
    }
    const end = { ...(failure as ErrorBody) } // nobody has told it yet
    runAll([() => Http.onFailure(end)])
    throw end
  }
}

/**
 * Some calls only invert a switch. If another person or window has already set it, they would set it back, so this
 * reads the switch first. A record without the member counts as off. What this page has just set needs no reading: a copy
 * of the server's database may not have it yet.
 */
export const setSwitch = <Holder extends object, Answer>(
  wanted: boolean,
  read: () => Promise<Holder | undefined>,
  name: keyof Holder,
  turnOver: () => Promise<Answer>,
) => {
  let { isKnown } = getSending()
  return readAnew(async () => {
    const holder = isKnown ? undefined : await readFirst(read)
    isKnown = false // once it has got lost on the way, others may have changed it
    if (!holder || Boolean(holder[name]) !== wanted)
      return orStored(sendFresh(turnOver), async () => Boolean((await read())?.[name]) === wanted)
    noteChanges(['everything']) // what is kept here is older than that change
  })
}

/**
 * Refuses what is about to leave, or says why it was refused, by words that only this client knows: no request tells them.
 * For an `act` or `choose` without `failed`.
 */
export function refuseAloud(key: string, values: Values = {}, field?: string) {
  tell([key, values], 5000)
  return refuseAs(t(key, values), field)
}

/** For whoever has what they want although the server refuses it, for example through another window. */
const unless = <Answer>(isFine: (failure: ErrorBody) => boolean, answer: Promise<Answer>) =>
  quietly(answer, isFine).catch((failure) => {
    if (!isFine(failure)) throw failure
    return null
  })

/** What the person may not see, or no longer exists, is nothing. */
export const ifReadable = <Answer>(answer: Promise<Answer>) => unless(isRefused, answer)
/** Deletes something. If it is already gone, that counts as a success. */
export const withdraw = (answer: Promise<unknown>) => unless(isGone, answer).then(() => null)
/** Adds something that one can have only once. If it is there already, that counts as a success. */
export const addOnce = <Answer>(answer: Promise<Answer>) => unless(isThere, answer)
