import { toRaw } from 'vue'
import { isActing } from '@/services/actions'
import type { FileAttachment } from '@/services/files/attachment/records'
import type { UploadedFile } from '@/services/files/uploads/records'
import { isStored, toAttachment } from '@/services/files/uploads/uploads'

/** One that was added here, perhaps still on its way; or one that an earlier page or the comment had already. */
export type DraftFile = UploadedFile | FileAttachment

export const isUpload = (file: DraftFile): file is UploadedFile => 'progress' in file
export const isWithServer = (file: DraftFile) => !isUpload(file) || isStored(file)

/** Whether the upload is over: the file has arrived, a video with its poster, or was refused for good. */
export const isSettled = (file: DraftFile) =>
  !isUpload(file) || Boolean(file.refusal) || (isStored(file) && !isActing(file, 'poster'))

/** Files that a reload would lose, as they have not reached the server. */
export const getWaiting = (files: DraftFile[]) =>
  files.flatMap((file) => (isUpload(file) && !file.refusal && !isStored(file) ? [toRaw(file.native)] : []))

/** As the server wants them. */
export const toAttachments = (files: DraftFile[]) =>
  files.filter(isWithServer).map((file) => {
    const { native: _, ...attachment } = isUpload(file) ? toAttachment(file) : file
    return attachment
  })
