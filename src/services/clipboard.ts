import { withoutKeys } from '@/core/addressKeys'
import { Alert } from '@/core/alert/alert'
import { ask, tell } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'

/** Copies a text and says so. Where the browser doesn't allow that, people get the text to copy it themselves. */
export async function copyText(wanted: string, done: string) {
  const text = withoutKeys(wanted)
  try {
    await navigator.clipboard.writeText(text)
    tell(done, 3500)
  } catch {
    await ask(Alert.showConfirm({ title: t('UI_COPY_YOURSELF'), text, isTyped: true }))
  }
}
