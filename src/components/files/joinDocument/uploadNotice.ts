import { Alert } from '@/core/alert/alert'
import { t } from '@/core/translations/translate'

let uploads = 0

/** Says that files are on their way, where no screen shows it. There is one notice for all of them. */
export async function noticeUpload<Answer>(upload: Promise<Answer>) {
  if (!uploads++) Alert.showToast({ text: t('JOIN_DOCUMENT_FILE_UPLOAD_IN_PROGRESS_TOAST'), duration: -1 })
  try {
    return await upload
  } finally {
    if (!--uploads) Alert.hideToast()
  }
}
