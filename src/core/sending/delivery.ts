/**
 * How a write reaches the server, once: `Http` and `upload` send everything through `deliver` that somebody has pressed.
 *
 * It leaves as soon as there is a line. Without an answer, this finds out what has become of it, and what has never
 * arrived goes out again: with the same id, for its writer alone, and unless they have withdrawn it. Only the platform
 * itself can say that, to the writer's own session; until it does, the question stays open.
 *
 * What was joined with a stored record doesn't go out late: `sendFresh` (`./writes`).
 *
 * A server that knows no ids (`./writes`) can't tell, nor can one of several machines that isn't up to date. Nothing is sent
 * to it again but deletions, since what is gone stays gone, and files whose line was cut, which nobody sees before their
 * form. Where once more would double it, nobody is told that it has failed.
 */
import { parseRecords } from '@/core/answerShapes'
import { isBusy } from './busy'
import { Connection } from './connection'
import { Config } from '@/core/config/config'
import { Broadcast, type Begun } from '@/core/dispatcher'
import type { Answer, ErrorBody, Http, Method, Outcome } from '@/core/http'
import { runAll } from '@/core/later'
import { aboutLine, closed, isUnclear, isUnheard, mostRefusals, setSubject } from './outcomes'
import { readWhole, type WholeAnswer } from '@/core/start/answersAhead'
import { watchPerson } from '@/core/user/person'
import { askForRenewal } from '@/core/user/renewal'

type Server = typeof Http

interface Delivery {
  /** The id of the write. */
  write?: string
  /** Withdraws it: what hasn't left stays here, and what has never arrived isn't sent again. */
  signal?: AbortSignal
  /** Where nobody can tell whether it has been done, its sender has to look: `RequestOptions`. */
  doubles?: boolean | string
  /** Others may change what it rests on: it leaves at once, or its sender reads that anew. */
  isJoined?: boolean
  method?: Method
  /** What a decision rests on. Only servers that know ids compare it. */
  seen?: string
  isKept?: boolean
  /** Goes ahead of a form, which says itself whether it has left. */
  isAhead?: boolean
}

const whenWithdrawn = (signal?: AbortSignal) =>
  new Promise((resolve) => signal?.addEventListener('abort', resolve, { once: true }))

function findKind({ method, doubles }: Delivery): ErrorBody['kind'] {
  if (method === 'DELETE') return 'deletion'
  return !method || (method === 'POST' && doubles) ? undefined : 'change'
}

export function deliver<Data>(server: Server, attempt: () => Promise<Outcome<Data>>, delivery: Delivery) {
  const begun: Begun = { isWrite: true, write: delivery.write, ended: Promise.resolve() }
  const answer = attemptUntilKnown(server, attempt, delivery, begun).then((outcome) =>
    outcome.isOk ? outcome : { ...outcome, kind: findKind(delivery) },
  )
  begun.ended = answer.then(
    (outcome) => (outcome.isOk ? undefined : outcome),
    (failure) => failure,
  )
  if (!delivery.isKept && !delivery.isAhead) Broadcast.dispatch('press:begun', begun)
  return answer
}

async function attemptUntilKnown<Data>(
  server: Server,
  attempt: () => Promise<Outcome<Data>>,
  { write, signal, doubles, isJoined, method, seen, isAhead }: Delivery,
  begun: Begun,
): Promise<Outcome<Data>> {
  const isSame = watchPerson()
  const isDeletion = method === 'DELETE'
  const leavesAtOnce = isJoined || (isDeletion && seen && !write)
  let isLate = Connection.isCut
  for (let refusals = 0; ; isLate = true) {
    if (Connection.isCut && !signal?.aborted) await Connection.untilThere(whenWithdrawn(signal))
    if (!isSame() || signal?.aborted) throw closed
    if (leavesAtOnce && isLate)
      return { isOk: false, status: 0, data: null as Data, isOutdated: true, wasRefused: refusals > 0 }
    begun.hasLeft = true
    const outcome = await attempt()
    begun.hasLeft = outcome.isOk || (isUnclear(outcome) && !outcome.isUndone)
    if (outcome.isOk || !isUnclear(outcome) || !isSame()) return outcome
    const isCutFile = isAhead && !outcome.status
    const mayRepeat = outcome.isUndone || isCutFile || (isDeletion && isUnheard(outcome))
    const unsure = { ...outcome, mayBeDone: doubles === true ? 'UI_MAY_BE_DONE' : doubles || undefined }
    if (!write && !mayRepeat) return unsure
    const isCut = !outcome.status && (await Connection.check())
    const answer = write && !outcome.isUndone ? await findAnswer<Data>(server, write, true) : undefined
    if (answer) return { ...answer, isOk: true }
    if (answer === undefined && !mayRepeat) return unsure
    begun.hasLeft = false
    if (!isUnheard(outcome)) return outcome // the platform itself has failed, and would again
    if (!isCut && ++refusals >= mostRefusals) return outcome
  }
}

/** A proxy, or a server under maintenance, answers with a page of its own, often with status 200. */
const isPage = (text: string) => /^(?:\s|<!--(?:[^-]|-(?!->))*-->)*<(!doctype html|html|head|body)\b/i.test(text)

/** Whether the platform itself answers, and soon. Everybody may read the first address, but some have only the second. */
export async function isServing() {
  const ask = (path: string) => {
    const signal = AbortSignal.timeout(5000)
    return fetch(Config.apiUrl + path, { credentials: 'include', cache: 'no-store', signal }).then(readWhole)
  }
  try {
    const whole = await ask('/sso_configs').catch(() => null)
    if (whole?.isOk && !isPage(whole.text)) return true
    const who = await ask('/user/information')
    return who.isJson && (who.isOk || who.status === 401)
  } catch {
    return false
  }
}

/**
 * While a platform restarts, what stands before it answers in its place, often that nothing is there, or that nobody may
 * enter. A refusal, in whatever form, is the platform's own if it is there. A page with status 200 never is.
 */
export async function checkOwn({ isOk, text }: WholeAnswer) {
  if (isOk ? isPage(text) : !(await isServing())) throw { status: 502, data: null }
}

/**
 * What the platform says of a write, if it is the platform that has answered. Only whoever keeps answers says that it has
 * found none: any server has nothing at an address that it doesn't know.
 */
function readFate<Data>({ status, isOk, isJson, text }: WholeAnswer): { found?: Answer<Data> | null } | null {
  if (!isJson) return null
  if (status === 404) return /"found"\s*:\s*null/.test(text) ? { found: null } : {}
  const answer = isOk ? parseRecords(text) : null
  return answer?.found ? answer : null
}

/** Told once while somebody waits for the platform itself to answer. */
export function notHeardYet() {
  const failure = { status: 0, data: { message: 'UI_FATE_UNKNOWN' } }
  setSubject(failure, aboutLine)
  return failure
}

/**
 * What the server has answered to a write: null if that has never arrived, and undefined if it keeps no answers. Waits
 * until the platform itself has said so.
 */
export async function findAnswer<Data>(
  server: Server,
  write: string,
  isPressed = false,
): Promise<Answer<Data> | null | undefined> {
  const isSame = watchPerson()
  const ask = () => server.ask(`/writes/${write}`)
  for (let tries = 0; isSame(); tries++) {
    const whole = await ask()
      .then((answer) => (answer.status === 401 ? goOn(server, ask, answer) : answer))
      .catch(() => null)
    const fate = whole && readFate<Data>(whole)
    if (fate) return fate.found
    if (whole?.status === 401) runAll([() => server.onFailure({ status: 401, data: null })])
    else if (!tries) runAll([() => server.onFailure(notHeardYet())])
    await Connection.untilBack(tries, isPressed)
  }
  throw closed
}

/** Returns the status with which the platform says who is signed in after that: some renew for anybody, or for nobody. */
async function renew(server: Server) {
  try {
    await askForRenewal(server).catch((failure: ErrorBody) => {
      if (isUnheard(failure)) throw failure
    })
    return (await server.ask('/user/information')).status
  } catch (failure) {
    return (failure as Partial<ErrorBody>).status ?? 0
  }
}

let renewal: Promise<number> | null = null

/** One renewal of the session serves all that wait for it. */
const renewSession = (server: Server) => (renewal ??= renew(server).finally(() => (renewal = null)))

/**
 * A request was refused since its session has run out: sends it again in a renewed one. An address that refuses that, too,
 * is closed to this person, who stays signed in.
 */
export async function goOn<Refused extends { status: number }>(
  server: Server,
  ask: () => Promise<Refused>,
  refused: Refused,
): Promise<Refused> {
  const isSame = watchPerson()
  const status = await renewSession(server)
  if (status === 401 || !isSame()) return refused
  // Nobody knows yet whether the session goes on. Nothing has been done, and the same may succeed later.
  if (isUnclear({ status }) || isBusy({ status })) return { ...refused, status: status && 503, isUndone: true }
  const answer = await ask()
  return answer.status === 401 ? { ...answer, status: 403 } : answer
}
