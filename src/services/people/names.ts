import { t } from '@/core/translations/translate'
import type { UserRef } from '@/core/user/records'

/** For a sentence, which needs a subject also where somebody no longer exists. */
export function getNames(user?: Partial<UserRef> | null) {
  const { first_name: firstname, last_name: name } = user ?? {}
  return firstname || name ? { firstname, name } : { firstname: t('UI_SOMEBODY'), name: '' }
}
