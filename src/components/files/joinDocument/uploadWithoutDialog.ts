/*
 * Carries an upload from the device's file dialog to the answer, through an optional confirmation,
 * resizing, sending and posters, with toasts as its only progress. Giving up, a change of person
 * and an upload that stores nothing all reject with the message 'closed'.
 */
import { Alert } from '@/core/alert/alert'
import { wait } from '@/core/later'
import { t } from '@/core/translations/translate'
import { watchPerson } from '@/core/user/person'
import { chooseFiles } from '@/presentation/images/chooseFiles'
import { getLocalAddress } from '@/presentation/images/localAddress'
import { isStored } from '@/services/files/uploads/toAttachment'
import { sendFile, tellProblems, toUploads } from '@/services/files/uploads/uploads'
import { toAnswer, type JoinedDocuments, type JoinOptions } from './options'
import { addMissingPoster } from './posters'
import { confirmUpload, resizePictures } from './preparation'
import { noticeUpload } from './uploadNotice'

/** Uploads files without a dialog. Several screens may do so at the same time. */
export async function uploadWithoutDialog(options: JoinOptions): Promise<JoinedDocuments> {
  const { accept, multiple, confirmDialog, confirmDialogTitle, resize, save } = options
  // Taken before the first wait, so that the check after the uploads covers the time spent
  // choosing and sending too.
  const isSame = watchPerson()
  const chosen = await chooseFiles({ accept: accept === '*' ? '' : accept, multiple })
  const isWanted = chosen.length > 0 && (!confirmDialog || (await confirmUpload(chosen, confirmDialogTitle)))
  if (!isWanted) throw { message: 'closed' }
  const files = toUploads(resize ? await resizePictures(chosen, resize) : chosen, options)
  // When every file is refused, sending, posters and the pause are skipped and the problems are
  // told at once.
  if (files.some(({ refusal }) => !refusal)) {
    await noticeUpload(Promise.all(files.map((file) => sendFile(file, save))))
    await Promise.all(files.filter(isStored).map((file) => addMissingPoster(file, getLocalAddress(file.native))))
    await wait(3000)
  }
  if (!isSame()) throw { message: 'closed' }
  const stored = files.filter(isStored)
  if (stored.length) Alert.showToast({ text: t('JOIN_DOCUMENT_FILE_UPLOAD_DONE_TOAST'), duration: 1500 })
  // Comes before the throw below, so that problems are told even when no file was stored.
  tellProblems(files)
  if (!stored.length) throw { message: 'closed' }
  return toAnswer(options, stored)
}
