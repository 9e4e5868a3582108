/*
 * Fetches the file behind an address and hands it to the phone's own preview, with a toast
 * meanwhile.
 */
import { Alert } from '@/core/alert/alert'
import { tell } from '@/core/alert/questions'
import { Phone } from '@/core/device/phone'
import { findFile } from '@/core/page/openedFiles'
import { t } from '@/core/translations/translate'
import type { FileAttachment } from './records'

/** iPhones show a file once they have all of it. */
export async function preview(address: string, { name, type }: Partial<FileAttachment>) {
  Alert.showToast({ text: t('UI_FILE_OPENING'), duration: -1 })
  try {
    const url = await findFile(address)
    if (url) await Phone.previewFile({ url, name, type })
  } catch {
    tell('UI_FILE_NOT_OPENED')
  } finally {
    // Runs after success, failure or a missing URL alike, so the toast doesn't outlast the
    // attempt.
    Alert.hideToast()
  }
}
