import { Http, quietly } from '@/core/http'
import { runAll } from '@/core/later'
import { isOutdated, mostRefusals, type Outdated } from './outcomes'

/** By question, which names its record: what somebody has answered while that was joined, until it is over. */
const answers = new Map<string, unknown>()

/**
 * For a question in the midst of that: others may change the record while it stands. So whoever says yes has all of it done
 * again, and isn't asked the same once more.
 */
export async function askOnce<Answer>(question: string, ask: () => Promise<Answer>): Promise<Answer> {
  if (answers.has(question)) return answers.get(question) as Answer
  const answer = await ask()
  if (!answer) return answer
  throw { isOutdated: true, wasRefused: false, answered: [question, answer] } satisfies Outdated
}

/**
 * For what reads a record, joins somebody's changes with it and sends that by `sendFresh` (`./writes`): does all of it
 * again when the record has grown old on the way.
 */
export async function readAnew<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  const asked: string[] = []
  try {
    for (let refusals = 0; ;) {
      try {
        return await quietly(send(), isOutdated)
      } catch (failure) {
        if (!isOutdated(failure)) throw failure
        if (failure.answered) {
          answers.set(...failure.answered)
          asked.push(failure.answered[0])
        }
        if (!failure.wasRefused || ++refusals < mostRefusals) continue
        const end = { status: 0, data: null } // nobody around this does it all again
        runAll([() => Http.onFailure(end)])
        throw end
      }
    }
  } finally {
    for (const question of asked) answers.delete(question)
  }
}
