import { Alert } from '@/core/alert/alert'
import { ask } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'

/** What a field says that takes e-mail addresses. */
export const addressHint = 'UI_ONE_E_MAIL_ADDRESS_LINE'

/** After a save: names the addresses that belong to nobody. A slip of the pen would go unnoticed. */
export function tellUnknown<Answer>(answer: Answer) {
  const { unknown_emails: unknown = [] } = Object(answer) as { unknown_emails?: string[] }
  if (unknown.length)
    void ask(Alert.showConfirm({ title: t('UI_NO_ACCOUNT_HAS_ADDRESSES'), text: unknown.join('\n'), isTyped: true }))
  return answer
}
