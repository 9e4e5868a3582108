import { isBusy, setFreeTime, type Question } from './busy'
import { wait } from '@/core/later'
import { limitConcurrency } from '@/core/concurrency'
import type { WholeAnswer } from '@/core/start/answersAhead'
import { tellBusy } from '@/core/page/busyNotice'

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

/** "/posts/5" is busy whenever "/posts/6" is. */
const toKind = (address: string) => address.replace(/\?.*|\/\d+/g, '')
/** What is waited for, by its kind. */
const waiting: string[] = []
/** The latest question of each kind that people ask by typing. */
const latest = new Map<string, number>()

/** One or two may be busy by themselves, and hold up nothing else. When more refuse, there is a limiter before them. */
const isLimited = () => new Set(waiting).size > 2
/** A limiter lets a few in each time: whoever it refuses again keeps the place, and the others don't ask in vain. */
const inTurn = limitConcurrency(3)

/** Asks again after a refusal, for as long as somebody wants to know. */
export async function retry(question: Question, refusal: WholeAnswer) {
  const { ask, method, address, number, isStart, isSame } = question
  const { signal, isOptional, isTyped } = question.options
  const kind = toKind(address)
  if (isTyped) latest.set(kind, Math.max(number, latest.get(kind) ?? 0))
  const isWanted = () => !signal?.aborted && isSame() && !(isTyped && number < latest.get(kind)!)
  const isAborted = new Promise<void>((resolve) => signal?.addEventListener('abort', () => resolve()))
  const mostRepeats = isStart ? Infinity : method === 'GET' ? 4 : 0
  let answer = refusal
  let repeats = 0

  /** Returns whether to ask again, once it is time. */
  async function rest() {
    if (!isBusy(answer) || !isWanted()) return false
    const pause = getPause(answer.retryAfter, repeats)
    setFreeTime(Date.now() + pause)
    if (isOptional || repeats >= mostRepeats || (!isStart && pause > longestWait)) return false
    void tellBusy(pause)
    await Promise.race([wait(pause), isAborted])
    return isWanted()
  }
  async function askAgain() {
    if (!isWanted()) return
    repeats++
    answer = await ask()
  }
  async function askOn() {
    while (await rest())
      if (!isLimited()) await askAgain()
      else
        await inTurn(async () => {
          do await askAgain()
          while (isLimited() && (await rest()))
        })
  }

  waiting.push(kind)
  await Promise.race([askOn(), isAborted]).finally(() => waiting.splice(waiting.indexOf(kind), 1))
  return answer
}
