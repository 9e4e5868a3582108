import { refuse } from './requests'
import type { Settings } from './records/settings'

const counted = [
  { flag: 'PASSWORD_AT_LEAST_AN_UPPERCASE', count: 'PASSWORD_UPPERCASE_MIN_LENGTH', characters: /[A-Z]/g },
  { flag: 'PASSWORD_AT_LEAST_A_LOWERCASE', count: 'PASSWORD_LOWERCASE_MIN_LENGTH', characters: /[a-z]/g },
  { flag: 'PASSWORD_AT_LEAST_A_DIGIT', count: 'PASSWORD_DIGIT_MIN_LENGTH', characters: /\d/g },
  {
    flag: 'PASSWORD_AT_LEAST_A_SPECIAL_CHAR',
    count: 'PASSWORD_SPECIAL_CHAR_MIN_LENGTH',
    characters: /[!@#$%^&*()_+\-=[\]{};':"\\|,.<>/?]/g,
  },
]

/** Checks the administrators' rules. Without them, a password needs eight characters. */
function isStrongEnough(password: string, settings: Settings) {
  if (!settings.isOn('MANAGE_PASSWORD_RULES_FROM_ADMIN')) return password.length >= 8
  if (password.length < settings.json('PASSWORD_MIN_LENGTH', 8)) return false
  if (settings.isOn('PASSWORD_NO_THREE_FOLLOWING_SAME_CHAR') && /([a-z\d])\1\1/i.test(password)) return false
  return counted.every(
    ({ flag, count, characters }) =>
      !settings.isOn(flag) || (password.match(characters)?.length ?? 0) >= settings.json(count, 1),
  )
}

/** Whoever gets one that is too weak would have to change it at once. */
export function checkStrength(password: string, settings: Settings) {
  const error = 'PASSWORD_NOT_ENOUGH_STRONG'
  if (!isStrongEnough(password, settings)) refuse(400, { error, errors: { password: error } })
  return password
}

/** Checks the two fields of a form for a new password, and returns the password. */
export function checkNewPassword(password: unknown, confirmation: unknown, settings: Settings): string {
  if (typeof password !== 'string' || password !== confirmation)
    refuse(400, { error: 'LOGIN_RESET_PASSWORD_BAD_REQUEST' })
  return checkStrength(password, settings)
}
