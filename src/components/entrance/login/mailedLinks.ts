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
export async function handleValidationToken(token: string) {
  clearAddress()
  if (await confirmAddress(token)) go(Config.getHomeStateName(), {}, { replace: true })
}

/** It counts whoever is signed in. Says how it went, and returns whether it has worked. */
export async function confirmAddress(token: string) {
  try {
    await Registration.validateEmployee(token)
    tell('LOGIN_VALIDATION_OK', 3000)
    return true
  } catch (failure) {
    const body = failure as ErrorBody
    tell(getSentWords(body) ?? refusals[body.status] ?? 'ERROR_UNEXPECTED_CAUGHT', 3500)
    return false
  }
}
