import { toRaw } from 'vue'
import { getLocalAddress } from '@/presentation/images/localAddress'
import { Attachment } from '@/services/files/attachment/attachment'
import type { FileAttachment } from '@/services/files/attachment/records'

/** The address of a file: on this device, with its record, or among the uploads that no record holds yet. */
export function getAddress(file: Pick<FileAttachment, 'id' | 'type' | 'hard_name' | 'native'>) {
  const native = toRaw(file.native)
  if (native instanceof Blob) return getLocalAddress(native)
  return file.id ? Attachment.forgeAttachmentUrl(file) : Attachment.forgeTmpAttachmentUrl(file)
}
