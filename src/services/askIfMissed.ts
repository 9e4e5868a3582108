import { Connection } from '@/core/sending/connection'
import { quietly, type ErrorBody } from '@/core/http'
import { closed } from '@/core/sending/outcomes'
import { watchPerson } from '@/core/user/person'
import { tellLost } from './findLost'

/**
 * Asks what a press rests on once there is a line, and again if that was cut meanwhile. Without an answer, it rejects, which
 * is told like any other failure. Once the session is over, nobody presses any more.
 */
export async function askThere<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  const isSame = watchPerson()
  for (;;) {
    await Connection.untilThere()
    if (!isSame()) throw closed
    try {
      return await quietly(ask(), ({ status }) => !status)
    } catch (failure) {
      if ((failure as ErrorBody).status !== 0 || !isSame()) throw failure
      if (!(await Connection.check())) throw tellLost(failure as ErrorBody)
    }
  }
}
