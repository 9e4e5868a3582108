import { toRaw } from 'vue'
import { isActing } from '@/services/actions'
import type { FileAttachment } from '@/services/files/attachment/records'
import type { UploadedFile } from './records'
import { isStored, toAttachment } from './toAttachment'

/** A file of something being written: uploaded from this page, or stored before. */
export type JoinedFile = UploadedFile | FileAttachment

export const isUpload = (file: JoinedFile): file is UploadedFile => 'progress' in file
export const isWithServer = (file: JoinedFile) => !isUpload(file) || isStored(file)
export const hasFailed = (file: JoinedFile) => isUpload(file) && Boolean(file.refusal || file.errorMessage)

/** Why a file can't go along yet. */
export const findDelay = (file: JoinedFile) =>
  !isWithServer(file) && (hasFailed(file) ? 'JOIN_DOCUMENT_ERROR_TOAST' : 'JOIN_DOCUMENT_FILE_UPLOAD_IN_PROGRESS_TOAST')

/** Whether nothing more will happen to the file: it is stored, including a video's poster, or was refused. */
export const isSettled = (file: JoinedFile) =>
  !isUpload(file) || Boolean(file.refusal) || (isStored(file) && !isActing(file, 'poster'))

/** The local files that aren't uploaded yet, and would be lost by a reload. */
export const getWaiting = (files: JoinedFile[]) =>
  files.flatMap((file) => (isUpload(file) && !file.refusal && !isStored(file) ? [toRaw(file.native)] : []))

/** The files as the server expects them. One that is stored may have been renamed since it was uploaded. */
export const toAttachments = (files: JoinedFile[]): FileAttachment[] =>
  files.filter(isWithServer).map((file) => {
    const { native: _, ...attachment } = isUpload(file) ? toAttachment(file) : { ...file, custom_name: file.name }
    return attachment
  })
