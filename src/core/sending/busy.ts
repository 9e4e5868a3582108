/**
 * A busy server answers 429 or 503, and has done nothing: the same request may succeed later. `Http` repeats reads by
 * itself, a few times (`./retry`). A write is sent again when its writer presses again.
 */
import { hasFirstScreen } from '@/core/firstScreen'
import type { RequestOptions } from '@/core/http'
import type { WholeAnswer } from '@/core/start/answersAhead'
import { watchPerson } from '@/core/user/person'

export const isBusy = (answer: { status?: number } | null | undefined) => [429, 503].includes(answer?.status ?? 0)

let freeAt = 0
/** When the server is likely to have time again. */
export const getFreeTime = () => freeAt
export const setFreeTime = (time: number) => (freeAt = time)

export interface Question {
  ask: () => Promise<WholeAnswer>
  method: string
  address: string
  options: RequestOptions
  /** Later ones have greater numbers. */
  number: number
  /** There was no screen yet: nobody could press anything, so this waits for as long as it takes, also with a write. */
  isStart: boolean
  isSame: () => boolean
}
type Retry = (question: Question, refusal: WholeAnswer) => Promise<WholeAnswer>

let retry: Retry = async (_question, refusal) => refusal
/** What asks again after a refusal. */
export const retryWith = (next: Retry) => (retry = next)
let count = 0

/** Asks again while the server is busy, unless somebody else has signed in since. */
export async function askWithRetries(
  ask: () => Promise<WholeAnswer>,
  method: string,
  address: string,
  options: RequestOptions,
) {
  const question = { ask, method, address, options, number: ++count, isStart: !hasFirstScreen(), isSame: watchPerson() }
  const answer = await ask()
  return isBusy(answer) ? retry(question, answer) : answer
}
