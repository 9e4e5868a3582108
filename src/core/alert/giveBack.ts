import type { ErrorBody } from '@/core/http'
import { getReason } from '@/core/refusals'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import { Alert } from './alert'
import { ask, tell } from './questions'

/** What was written can't be sent any more: says why, and shows the words to be copied. */
export async function giveBack(failure: ErrorBody, words = '') {
  const reason = getReason(failure) ?? 'ERROR_UNEXPECTED_CAUGHT'
  if (!words.trim()) return tell(reason, 3500)
  const text = punctuate(t('UI_UNSENT_WORDS'), ':', `\n\n${words}`)
  await ask(Alert.showConfirm({ title: t(reason), text, isTyped: true }))
}
