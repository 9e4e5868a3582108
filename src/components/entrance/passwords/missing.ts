import { findMissing } from '@/components/entrance/missing'
import { Password } from '@/core/user/password'

/** What the fields of `NewPassword` lack. */
export const findMissingOfPassword = (password: string, check: string) => ({
  new_password: findMissing(password) || (!Password.isValid(password, false) && 'PASSWORD_NOT_ENOUGH_STRONG'),
  new_password_check: password !== check && (findMissing(check) || 'UI_PASSWORDS_DIFFER'),
})
