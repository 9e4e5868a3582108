import { toRaw } from 'vue'
import { isActing } from '@/services/actions'
import type { FileAttachment } from '@/services/files/attachment/records'
import type { UploadedFile } from './records'
import { isStored, toAttachment } from './toAttachment'

/** A file that goes with something being written: added on this page, or stored before. */
export type JoinedFile = UploadedFile | FileAttachment

export const isUpload = (file: JoinedFile): file is UploadedFile => 'progress' in file
export const isWithServer = (file: JoinedFile) => !isUpload(file) || isStored(file)
export const hasFailed = (file: JoinedFile) => isUpload(file) && Boolean(file.refusal || file.errorMessage)

/** Whether the upload is over: the file has arrived, a video with its poster, or was refused for good. */
export const isSettled = (file: JoinedFile) =>
  !isUpload(file) || Boolean(file.refusal) || (isStored(file) && !isActing(file, 'poster'))

/** Files that a reload would lose, as they have not reached the server. */
export const getWaiting = (files: JoinedFile[]) =>
  files.flatMap((file) => (isUpload(file) && !file.refusal && !isStored(file) ? [toRaw(file.native)] : []))

/** As the server wants them. */
export const toAttachments = (files: JoinedFile[]): FileAttachment[] =>
  files.filter(isWithServer).map((file) => {
    const { native: _, ...attachment } = isUpload(file) ? toAttachment(file) : file
    return attachment
  })
