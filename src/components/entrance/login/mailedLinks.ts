import { tell } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import type { ErrorBody } from '@/core/http'
import { getSentWords } from '@/core/refusals'
import { clearAddress, go } from '@/core/router/router'
import { Registration } from '@/services/people/registration'

const refusals: Record<number, string> = {
  400: 'LOGIN_VALIDATION_INVALID',
  403: 'LOGIN_VALIDATION_NOT_ENABLED',
  404: 'LOGIN_VALIDATION_NOT_FOUND',
  409: 'UI_ALREADY_VALIDATED',
}

/** The link of a registration's mail proves that the address is the visitor's own. */
export async function handleValidationToken(token?: string) {
  if (!token) return
  clearAddress()
  try {
    await Registration.validateEmployee(token)
  } catch (failure) {
    const body = failure as ErrorBody
    const reason = getSentWords(body) ?? refusals[body.status] ?? 'ERROR_UNEXPECTED_CAUGHT'
    return tell(reason, 3500)
  }
  go(Config.getHomeStateName(), {}, { replace: true })
  tell('LOGIN_VALIDATION_OK', 3000)
}

export function handleUserToken(user_token?: string) {
  if (user_token) go('magic-redirect', { user_token }, { replace: true })
}
