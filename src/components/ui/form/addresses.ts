import { readAddress } from '@/components/ui/controls/findByName'
import { Alert } from '@/core/alert/alert'
import { ask } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'

/** What a field says that takes e-mail addresses. */
export const addressHint = 'UI_ONE_E_MAIL_ADDRESS_LINE'

const isAddress = (word: string) => word.includes('@')

/**
 * A list as mail programs and tables copy it, with each address on a line of its own. Names before an address go, as do
 * the other columns of a table.
 */
export const toAddressLines = (text: string) =>
  text
    .split(/[\r\n;]/)
    .flatMap((entry) => {
      const words = entry.split(/[\s,<>"]/).filter(Boolean)
      const found = words.filter(isAddress).map(readAddress)
      const isRow = found.length && entry.includes('\t')
      return isRow ? found : [...found, words.slice(words.findLastIndex(isAddress) + 1).join(' ')]
    })
    .filter(Boolean)
    .join('\n')

/** For a field that takes one address a line. As typed text, it can be taken back. */
export function pasteAddresses(event: ClipboardEvent) {
  const text = event.clipboardData?.getData('text/plain')
  if (!text?.includes('@')) return
  event.preventDefault()
  const end = text.endsWith('\n') ? '\n' : ''
  document.execCommand('insertText', false, toAddressLines(text) + end)
}

/** After a save: names the addresses that belong to nobody. A slip of the pen would go unnoticed. */
export function tellUnknown<Answer>(answer: Answer) {
  const { unknown_emails: unknown = [] } = Object(answer) as { unknown_emails?: string[] }
  if (unknown.length)
    void ask(Alert.showConfirm({ title: t('UI_NO_ACCOUNT_HAS_ADDRESSES'), text: unknown.join('\n'), isTyped: true }))
  return answer
}
