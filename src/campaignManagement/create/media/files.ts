import { getAddress } from '@/components/files/address'
import { Attachment } from '@/services/files/attachment/attachment'
import type { FileAttachment } from '@/services/files/attachment/records'
import type { Link } from '@/services/files/links/records'

/** What has files: a campaign, or a step of a mission. */
export interface FileHolder {
  attachments?: FileAttachment[]
  social_medias_attachments?: FileAttachment[]
  email_attachments?: FileAttachment[]
  link?: Link | null
}

/** What can stand on a campaign's card, or be shared. */
export const mediaExtensions = ['.gif', '.jpeg', '.jfif', '.jpg', '.mov', '.avi', '.mp4', '.pdf', '.png']

export const isVideo = ({ type }: FileAttachment) => type.includes('video')

/** Where the file itself is: on this device, or with the server, which lets a poster be drawn from it. */
export const getFileAddress = (file: FileAttachment) =>
  (file.id ? Attachment.forgeAttachmentNonStaticUrl(file) : getAddress(file)) ?? ''
