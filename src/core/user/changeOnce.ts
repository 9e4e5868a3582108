import { toChecksum } from '@/core/checksum'
import type { ErrorBody } from '@/core/http'
import { isUnclear } from '@/core/sending/outcomes'

/** What servers say of a link that has been used, and of a password that is the current one no more. */
const spent = [
  'LOGIN_RESET_PASSWORD_BAD_REQUEST',
  'PROFILE_WRONG_PASSWORD',
  'OLD_PASSWORD_IS_NOT_SAME_AS_ACTUAL',
  'NEW_PASSWORD_HAS_BEEN_ALREADY_USED',
]

/** Of the page: what proved who they are in a try that had no answer. */
let unanswered = ''

/**
 * `proof` is good for one new password: a link, or the password before. Refused after a try without an answer, it has
 * probably served, and the new password holds.
 */
export async function changeOnce<Answer>(proof: unknown, answer: Promise<Answer>) {
  const mark = toChecksum(proof)
  try {
    return await answer
  } catch (failure) {
    const body = failure as ErrorBody
    const { error } = Object(body.data) as { error?: string }
    if (unanswered === mark && spent.includes(error ?? ''))
      Object.assign(body, { data: null, mayBeDone: 'UI_PASSWORD_MAY_BE_CHANGED' })
    if (isUnclear(body)) unanswered = mark
    throw body
  }
}
