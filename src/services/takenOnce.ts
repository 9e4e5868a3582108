import { isCancelled } from '@/core/alert/alert'
import { quietly, type ErrorBody } from '@/core/http'
import { isOutdated, isUnclear } from '@/core/sending/outcomes'
import { findLost } from './findLost'

/**
 * For what the server takes only once, such as a moderator's yes. Where the answer is lost, this looks whether it has
 * arrived: whoever pressed again would read that a colleague was quicker.
 */
export async function takenOnce(answer: Promise<unknown>, isDone: () => Promise<boolean>) {
  try {
    return await quietly(answer, isUnclear)
  } catch (failure) {
    const isLost = isUnclear(failure as ErrorBody) && !isCancelled(failure) && !isOutdated(failure)
    if (isLost && (await findLost(failure as ErrorBody, isDone))) return null
    throw failure
  }
}
