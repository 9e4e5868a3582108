import { reactive, toRaw } from 'vue'
import { noteChanges } from '@/core/changes'
import { Alert, isCancelled } from '@/core/alert/alert'
import { isConfirmed, tell } from '@/core/alert/questions'
import type { ConfirmOptions, Words } from '@/core/alert/records'
import { Connection } from '@/core/sending/connection'
import { Broadcast } from '@/core/dispatcher'
import { isRefused, quietly, type ErrorBody } from '@/core/http'
import { runAll, wait } from '@/core/later'
import { loadPart } from '@/core/parts'
import { closed, setSubject } from '@/core/sending/outcomes'
import { readAnew } from '@/core/sending/readAnew'
import { getReason, isFinal, isGone, isThere, refuseAs } from '@/core/refusals'
import { isUnderWay, staysOnPage } from '@/core/router/moves'
import { Route } from '@/core/router/router'
import { ofPerson, watchPerson } from '@/core/user/person'
import { sendFresh } from '@/core/sending/writes'
import { changed, type Seen } from './decisions'
import { ignoreOlderAnswers, renewRecord } from './registry'

const loadRenewal = () => import('@/core/page/renewal')

export interface Action<Answer = unknown> {
  /** Asked first: whoever says no does nothing. While the action runs, nobody is asked again. */
  question?: ConfirmOptions | false
  /** Changes what the person sees before the server has answered. Returns a function that undoes it. */
  show?: () => () => void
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

/** What waits for the line and shows as done: the same press again takes it back. */
const waiting = new WeakMap<object, Record<string, () => void>>()

/** Settles once the line is there. Returns whether the action is still wanted. */
async function isWantedLater(key: object, name: string, isShown: boolean, isAside?: boolean) {
  if (!Connection.isCut) return true
  const own = waiting.get(key) ?? {}
  let isWanted = true
  const isTakenBack = new Promise<void>((resolve) => {
    if (isShown) own[name] = () => resolve(void (isWanted = false))
  })
  waiting.set(key, own)
  await Connection[isAside ? 'untilAnswered' : 'untilThere'](isTakenBack)
  delete own[name]
  return isWanted
}

/** Whether an action of the person on this record is still being sent. */
export const isActing = (record: object, name: string) => running.get(toRaw(record))?.includes(name) ?? false

/**
 * What is done while its button stays in sight, and takes no press for a while: a campaign that is launched, until the
 * page that this leads to is there.
 */
const held = new WeakMap<object, string>()
function holdUntil(end: Promise<unknown>, key: object, name: string) {
  held.set(key, name)
  void end.then(() => held.delete(key))
}

/** Tells how it ends when the form that has sent a record is gone, by that record: see `components/ui/editing/left`. */
export const heirs = new WeakMap<object, (isDone: unknown, failure?: ErrorBody) => void>()

/**
 * Runs an action on a record: the change shows at once and is undone if the request fails. Without a line, the action
 * waits for it. A second press while it runs, or while the page that it leads to is on its way, does nothing. Returns
 * whether the action succeeded.
 */
export async function act<Answer>(
  record: object,
  name: string,
  { question, show, seen, send, settle, done, failed, refused, duration, isLetter, isAside }: Action<Answer>,
) {
  const key = toRaw(record)
  const isHeld = () => held.get(key) === name
  if (question && !isActing(record, name) && !isHeld() && !(await isConfirmed(question))) return false
  if (isActing(record, name)) {
    waiting.get(key)?.[name]?.()
    return false
  }
  if (isHeld()) return false
  let tellEnd = (_failure?: unknown) => {}
  const ended = new Promise((resolve) => (tellEnd = resolve))
  if (!isAside) Broadcast.dispatch('press:begun', { ended })
  const screen = Route.name
  const about = [key, name]
  const isSame = watchPerson()
  running.set(key, [...(running.get(key) ?? []), name])
  let isOver = false
  /** From here on, the record takes what the server says of it. */
  function end() {
    if (isOver) return
    isOver = true
    // The next person may be doing the same by now.
    const others = (running.get(key) ?? []).filter((each) => each !== name || !isSame())
    if (others.length) return void running.set(key, others)
    running.delete(key)
    ignoreOlderAnswers(record)
  }
  let putBack: (() => void) | undefined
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
  const ask = <Value>(answer: Promise<Value>) => quietly(answer, () => failed !== undefined || heirs.has(key))
  try {
    if (show) ignoreOlderAnswers(record, true)
    putBack = show?.()
    if (!(await isWantedLater(key, name, Boolean(show), isAside)) || !isSame()) throw closed
    const answer = await ask(seen ? readAnew(() => decide(seen)) : send())
    if (!isSame()) return false
    end()
    const wasUnderWay = isUnderWay()
    runAll([() => settle?.(answer)]) // whatever fails there, the server has done it
    if (isUnderWay() && !wasUnderWay) holdUntil(staysOnPage(), key, name)
    else if (isLetter) holdUntil(wait(2000), key, name)
    const words = typeof done === 'function' ? done(answer) : done
    const heir = heirs.get(key)
    if (heir) heir(answer)
    else if (words) tell(words, duration, about)
    else Alert.dropToast(about)
    return true
  } catch (failure) {
    tellEnd(failure)
    putBack?.()
    if (isCancelled(failure)) return false // the person was asked to confirm and said no, or has left
    if (failure instanceof Error) throw failure // a fault in the client's code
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
    tellEnd()
    end()
    if (!running.has(key)) heirs.delete(key)
    if (refusal) {
      void renewRecord(record)
      refused?.(refusal)
    }
  }
}

/**
 * Some calls only invert a switch. If another person or window has already set it, they would set it back, so this
 * reads the switch first. A record without the member counts as off.
 */
export const setSwitch = <Holder extends object, Answer>(
  wanted: boolean,
  read: () => Promise<Holder | undefined>,
  name: keyof Holder,
  turnOver: () => Promise<Answer>,
) =>
  readAnew(async () => {
    const holder = await read()
    if (!holder || Boolean(holder[name]) !== wanted) return sendFresh(turnOver)
    noteChanges(['everything']) // what is kept here is older than that change
  })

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
