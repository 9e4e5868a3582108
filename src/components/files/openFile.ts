import { SecureDocument } from './secureDocument/secureDocument'
import { Attachment } from '@/services/files/attachment/attachment'
import { SecurityLevels, type FileAttachment, type SecurityLevel } from '@/services/files/attachment/records'

/** Fetches a file, or shows it where it may only be looked at. */
export function openFile(file: FileAttachment, level: SecurityLevel = SecurityLevels.neutral, isSaved = true) {
  if (level === SecurityLevels.viewing) SecureDocument.show({ document: file })
  else Attachment.download(Attachment.forgeAttachmentUrl(file)!, level, file, isSaved)
}
