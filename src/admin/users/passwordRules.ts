import { t } from '@/core/translations/translate'
import { Password } from '@/core/user/password'

/** What somebody's new password has to meet, in one line: else its owner would have to change it right after signing in. */
export function describePasswordRules() {
  const [mandatory, level] = [Password.getMandatoryRules(), Password.getMinimumPasswordLevel()]
  const join = (rules: { description: string }[]) => rules.map(({ description }) => description).join(', ')
  if (level <= mandatory.length) return join(mandatory)
  return `${t('PASSWORD_ADVICE', { minimumPasswordLevel: level })} ${join(Password.getEnabledRules())}`
}
