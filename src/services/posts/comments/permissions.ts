/*
 * Works out what the reader may do with a comment from its author, the record it belongs to, the
 * reader's roles and the current route. Ownership is settled first and then combined into flags.
 * Nothing is stored, so a change of user, role or route needs a new call.
 */
import { isWithin } from '@/core/router/router'
import { User } from '@/core/user/user'
import type { Comment, Commented } from './records'

const campaigns = ['social', 'recruiting', 'product', 'survey']

export const isPost = ({ type = 'post' }: Commented) => type === 'post'

/**
 * A missing person never matches, so a record without an owner belongs to nobody.
 */
const isViewer = (person?: { id: number } | null) => Boolean(person) && User.isMe(person!.id)

export const isReported = ({ reports = [] }: Comment) => reports.some(({ user }) => isViewer(user))

/** What the reader may do with a comment, depending on the record that it belongs to. */
export function getCommentRights(comment: Comment, object: Commented) {
  const { type, workspace, owner, post_status } = object
  const isAuthor = isViewer(comment.user)
  const isAdmin = User.userHasRole('ROLE_ADMIN')
  const isInternal = User.isInternal()
  const ownsWorkspace = isPost(object) && isViewer(workspace?.owner)
  const ownsCampaign = campaigns.includes(type ?? '') && isViewer(owner)
  // The role carries the workspace's id: `4_ADMIN` runs workspace 4 only.
  const runsWorkspace = ownsWorkspace || (isPost(object) && User.userHasRole(`${workspace?.id}_ADMIN`))
  return {
    hasMenu: type !== 'slot' && (isAuthor || ownsWorkspace || isAdmin || !isInternal),
    canEdit: isAuthor && !post_status?.final,
    canReport: !isAuthor && (!isInternal || User.userHasRole('HAS_REPORT_FOR_ALL_USERS')),
    canPin: !isWithin('auth.blog.**', 'public.blog.**') && (isAdmin || runsWorkspace),
    canDelete: (isAuthor || ownsWorkspace || ownsCampaign || isAdmin) && !post_status?.final,
  }
}
