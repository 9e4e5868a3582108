import { toRaw } from 'vue'
import { getLocalAddress } from '@/filters/images/localAddress'
import { Attachment } from '@/services/files/attachment/attachment'
import type { FileAttachment } from '@/services/files/attachment/records'

/** Where a file can be seen: on the device it comes from, with its record, or among what no record carries yet. */
export function getAddress(file: Pick<FileAttachment, 'id' | 'type' | 'hard_name' | 'native'>) {
  const native = toRaw(file.native)
  if (native instanceof Blob) return getLocalAddress(native)
  return file.id ? Attachment.forgeAttachmentUrl(file) : Attachment.forgeTmpAttachmentUrl(file)
}
