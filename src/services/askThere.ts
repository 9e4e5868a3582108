import { Connection } from '@/core/connection'
import { quietly, type ErrorBody } from '@/core/http'

/** Asks what a press rests on once there is a line, and again if that was cut meanwhile. Without an answer, it rejects. */
export async function askThere<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  for (;;) {
    await Connection.untilThere()
    try {
      return await quietly(ask())
    } catch (failure) {
      if ((failure as ErrorBody).status || !(await Connection.check())) throw failure
    }
  }
}
