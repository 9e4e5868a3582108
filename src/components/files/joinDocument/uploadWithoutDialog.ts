import { Alert } from '@/core/alert/alert'
import { wait } from '@/core/later'
import { t } from '@/core/translations/translate'
import { watchPerson } from '@/core/user/person'
import { chooseFiles } from '@/presentation/images/chooseFiles'
import { getLocalAddress } from '@/presentation/images/localAddress'
import type { UploadedFile } from '@/services/files/uploads/records'
import { isStored } from '@/services/files/uploads/toAttachment'
import { sendFile, tellProblems, toUploads } from '@/services/files/uploads/uploads'
import { toAnswer, type JoinedDocuments, type JoinOptions } from './options'
import { addMissingPoster } from './posters'
import { confirmUpload, resizePictures } from './preparation'

let sendings = 0

/** There is one notice for all running uploads. */
async function sendWithNotice(files: UploadedFile[], save?: boolean) {
  if (!sendings++) Alert.showToast({ text: t('JOIN_DOCUMENT_FILE_UPLOAD_IN_PROGRESS_TOAST'), duration: -1 })
  await Promise.all(files.map((file) => sendFile(file, save)))
  if (!--sendings) Alert.hideToast()
}

/** Uploads files without a dialog. Several screens may do so at the same time. */
export async function uploadWithoutDialog(options: JoinOptions): Promise<JoinedDocuments> {
  const { accept, multiple, confirmDialog, confirmDialogTitle, resize, save } = options
  const isSame = watchPerson()
  const chosen = await chooseFiles({ accept: accept === '*' ? '' : accept, multiple })
  const isWanted = chosen.length > 0 && (!confirmDialog || (await confirmUpload(chosen, confirmDialogTitle)))
  if (!isWanted) throw { message: 'closed' }
  const files = toUploads(resize ? await resizePictures(chosen, resize) : chosen, options)
  if (files.some(({ refusal }) => !refusal)) {
    await sendWithNotice(files, save)
    await Promise.all(files.filter(isStored).map((file) => addMissingPoster(file, getLocalAddress(file.native))))
    await wait(3000)
  }
  if (!isSame()) throw { message: 'closed' }
  const stored = files.filter(isStored)
  if (stored.length) Alert.showToast({ text: t('JOIN_DOCUMENT_FILE_UPLOAD_DONE_TOAST'), duration: 1500 })
  tellProblems(files)
  if (!stored.length) throw { message: 'closed' }
  return toAnswer(options, stored)
}
