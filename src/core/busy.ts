/**
 * A busy server answers 429 or 503, and has done nothing: the same request may succeed later. `Http` repeats reads by
 * itself, a few times. A write is sent again when its writer presses again.
 */
import { Broadcast } from './dispatcher'
import { hasFirstScreen } from './firstScreen'
import type { RequestOptions } from './http'
import { createPlaces, wait } from './later'
import type { WholeAnswer } from './start/answersAhead'
import { watchPerson } from './user/person'

export const isBusy = (answer: { status?: number } | null | undefined) => [429, 503].includes(answer?.status ?? 0)

const longestPause = 30_000
/** A server that asks for more has a wrong clock, or is better asked too early than never. */
const longestRest = 3_600_000
/** Longer than this, nobody waits for a part of a screen: they hear when it is worth trying again. */
const longestWait = 120_000

/**
 * How long to wait, in milliseconds: what the server asks for (seconds or a date), and longer each time. Many windows
 * wait together, so that chance spreads them.
 */
export function getPause(retryAfter: string | null | undefined, repeats: number) {
  const asked = 1000 * Number(retryAfter || 0) || Date.parse(retryAfter ?? '') - Date.now() || 0
  const own = Math.min(1000 * 2 ** repeats, longestPause)
  return Math.min(Math.max(asked, own), longestRest) * (1 + Math.random() / 2)
}

let freeAt = 0
/** When the server is likely to have time again. */
export const getFreeTime = () => freeAt

/** A limiter lets a few in each time: whoever was refused first goes first. */
const inTurn = createPlaces(3)

/**
 * Asks again while the server is busy. What is asked for before there is a first screen waits for as long as it takes, also
 * writes: nobody could press anything.
 */
export async function askPatiently(
  ask: () => Promise<WholeAnswer>,
  method: string,
  { signal, isOptional }: RequestOptions,
) {
  const isSame = watchPerson()
  const isStart = !hasFirstScreen()
  const mostRepeats = isStart ? Infinity : method === 'GET' ? 4 : 0

  async function repeat(answer: WholeAnswer, repeats = 0): Promise<WholeAnswer> {
    if (!isBusy(answer)) return answer
    const pause = getPause(answer.retryAfter, repeats)
    const dueAt = (freeAt = Date.now() + pause)
    if (isOptional || repeats >= mostRepeats || (!isStart && pause > longestWait)) return answer
    Broadcast.dispatch('server:busy', pause)
    const askAgain = async () => {
      await wait(dueAt - Date.now())
      return signal?.aborted || !isSame() ? answer : repeat(await ask(), repeats + 1)
    }
    return repeats ? askAgain() : inTurn(askAgain)
  }
  return repeat(await ask())
}
