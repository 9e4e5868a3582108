import type { FileAttachment } from '@/services/files/attachment/records'
import type { UploadedFile } from '@/services/files/uploads/records'

/** A file as an article carries it. */
export const toFile = ({ custom_name, name, hard_name, type, native }: UploadedFile): FileAttachment => ({
  name: custom_name || name,
  hard_name,
  type,
  native,
})
