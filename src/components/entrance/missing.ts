import { isEmail } from '@/core/addresses'
import { Password } from '@/core/user/password'

/** What the fields of the entrance lack: the keys of texts for `useFaults`. */
export const findMissing = (value: unknown) => !value && 'UI_FILL_IN'
export const findMissingOfEmail = (email: string) => findMissing(email) || (!isEmail(email) && 'LOGIN_NOT_VALID_EMAIL')
export const findMissingOfTerms = (isAccepted: boolean) => ({ terms: !isAccepted && 'UI_AGREE_FIRST' })

/** For the fields of `NewPassword`. */
export const findMissingOfPassword = (password: string, check: string) => ({
  new_password: findMissing(password) || (!Password.isValid(password, false) && 'PASSWORD_NOT_ENOUGH_STRONG'),
  new_password_check: password !== check && (findMissing(check) || 'UI_PASSWORDS_DIFFER'),
})
