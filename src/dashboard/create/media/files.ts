import { getLocalAddress } from '@/filters/images/localAddress'
import { pickFiles } from '@/components/files/joinDocument/pickFiles'
import type { JoinOptions } from '@/components/files/joinDocument/options'
import type { CampaignFile } from '@/services/campaigns/creation/records'
import type { Link } from '@/services/files/links/records'
import { Attachment } from '@/services/files/attachment/attachment'

/** What has files: a campaign, or a step of a mission. */
export interface FileHolder {
  attachments?: CampaignFile[]
  social_medias_attachments?: CampaignFile[]
  email_attachments?: CampaignFile[]
  link?: Link | null
}

/** What can stand on a campaign's card, or be shared. */
export const mediaExtensions = ['.gif', '.jpeg', '.jfif', '.jpg', '.mov', '.avi', '.mp4', '.pdf', '.png']

/** Files of the person's device, stored already. */
export async function pickCampaignFiles(options: Partial<JoinOptions>): Promise<CampaignFile[]> {
  const files = await pickFiles(options)
  return files.map(({ custom_name, name, hard_name, type, native, poster }) => ({
    custom_name,
    name: custom_name || name,
    hard_name,
    type,
    $$native: native,
    ...(poster && { poster }),
  }))
}

export const isVideo = ({ type }: CampaignFile) => type.includes('video')

/** Where the file itself is: on this device, or with the server. */
export function getFileAddress(file: CampaignFile) {
  if (file.$$native instanceof File) return getLocalAddress(file.$$native)
  return (file.id ? Attachment.forgeAttachmentNonStaticUrl(file) : Attachment.forgeTmpAttachmentUrl(file)) ?? ''
}
