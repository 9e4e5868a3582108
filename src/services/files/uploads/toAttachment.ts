/*
 * Tells whether a chosen file has a place in storage, and reduces its upload record to the
 * attachment that is sent, without progress or errors.
 */
import type { FileAttachment } from '@/services/files/attachment/records'
import type { UploadedFile } from './records'

export const isStored = (file: UploadedFile) => Boolean(file.hard_name)

/** The file as posts, comments and messages store it. */
export function toAttachment(file: UploadedFile): FileAttachment {
  const { hard_name, type, native, poster, thumbnail, read_only = false } = file
  // An emptied custom name falls back as well.
  const name = file.custom_name || file.name
  return {
    custom_name: name,
    name,
    hard_name,
    type,
    native,
    read_only,
    ...(poster && { poster }),
    ...(thumbnail !== undefined && { thumbnail }),
  }
}
