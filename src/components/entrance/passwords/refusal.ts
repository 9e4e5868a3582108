import type { ErrorBody } from '@/core/http'
import { t } from '@/core/translations/translate'

const words = ['PROFILE_WRONG_PASSWORD', 'OLD_PASSWORD_IS_NOT_SAME_AS_ACTUAL']

/** What to say at the field of the current password, when that is what was wrong. */
export function findRefusal({ data }: ErrorBody) {
  const error = data && typeof data === 'object' ? data.error : null
  return error && words.includes(error) ? t(error) : ''
}
