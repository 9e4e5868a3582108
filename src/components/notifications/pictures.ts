import { User } from '@/core/user/user'
import { getFirstLetter } from '@/presentation/text'
import { Attachment } from '@/services/files/attachment/attachment'
import type { Notification } from '@/services/notifications/records'
import { Workspaces } from '@/services/workspaces/workspaces'

/** Notifications that show the picture of the person who acted. */
const personal = ['comment', 'like', 'like_comment', 'comment_mention', 'post_mention']
export const isPersonal = ({ type }: Notification) => personal.includes(type)

const isSlotNotification = ({ type = '' }: Notification) => type.includes('slot_')
const isSponsorship = ({ type = '' }: Notification) => type.includes('sponsorship')

const articleIcons: Record<string, string> = {
  article: 'newspaper',
  podcast: 'audio-file',
  video: 'video-file-camera',
}
const getArticleTypeIcon = (type?: string) => articleIcons[type ?? ''] ?? 'newspaper'

const codes: Record<string, string> = {
  social: 'QS',
  recruiting: 'QT',
  product: 'QM',
  survey: 'QV',
  mission: 'M',
  realization: 'M',
}

/** The initials of a campaign's type; a comment on a campaign has those of the campaign. */
function getCampaignTypeIcon(type = '') {
  const kind = type.replace('SubmitComment', '').replace('Comment', '')
  return codes[kind === 'socialrecruiting' ? 'recruiting' : kind]
}

function getIcon(notice: Notification) {
  const { type, blogArticleId, articleType } = notice
  if (type === 'channel') return 'messages-bubble-double'
  if (isSponsorship(notice)) return type === 'sponsorship' ? 'award-trophy' : 'handshake'
  if (type === 'shared_document_push') return 'bookmark'
  if (isSlotNotification(notice)) return 'calendar'
  return blogArticleId ? getArticleTypeIcon(articleType) : 'alarm-bell'
}

/** A picture, and what stands there without one or until it comes: letters on a colour, or an icon. */
interface Sign {
  src?: string
  text?: string
  color?: string
  icon?: string
}

/** The letter of a workspace, on its colour. */
export const getWorkspaceTile = ({ workspaceName, workspaceColor }: Notification): Sign => ({
  text: getFirstLetter(workspaceName),
  color: workspaceColor,
})

export function getSign(notice: Notification): Sign {
  const { image, type, workspaceId, workspaceName, blogArticleId } = notice
  const tile = workspaceId && workspaceName ? getWorkspaceTile(notice) : null
  if (!image) return { text: getCampaignTypeIcon(type), icon: getIcon(notice) }
  if (workspaceId) {
    const hasLetter = tile && User.hasRole('HAS_LETTERS_AS_WORKSPACE_IMAGE')
    return { ...tile, icon: getIcon(notice), src: hasLetter ? undefined : Workspaces.forgeIconUrl(image) }
  }
  return { icon: getIcon(notice), src: blogArticleId ? undefined : Attachment.forgeAttachmentUrl(image) }
}
