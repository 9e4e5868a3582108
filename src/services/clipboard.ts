import { withoutKeys } from '@/core/addressKeys'
import { Alert } from '@/core/alert/alert'
import { ask, tell } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'

/** Pages that aren't secure to the browser, such as those in the application for iPhones, can only copy a selection. */
function copySelected(text: string) {
  const focused = document.activeElement
  const field = Object.assign(document.createElement('textarea'), { value: text, readOnly: true })
  Object.assign(field.style, { position: 'fixed', top: '0', opacity: '0', fontSize: '16px' })
  document.body.append(field)
  field.select()
  field.setSelectionRange(0, text.length) // iPhones may select nothing before
  const isCopied = document.execCommand('copy')
  field.remove()
  if (focused instanceof HTMLElement) focused.focus({ preventScroll: true })
  if (!isCopied) throw new Error('The browser copies nothing')
}

/** Copies a text and says so. Where the browser doesn't allow that, people get the text to copy it themselves. */
export async function copyText(wanted: string, done: string) {
  const text = withoutKeys(wanted)
  try {
    if (navigator.clipboard) await navigator.clipboard.writeText(text)
    else copySelected(text)
    tell(done, 3500)
  } catch {
    await ask(Alert.showConfirm({ title: t('UI_COPY_YOURSELF'), text, isTyped: true }))
  }
}
