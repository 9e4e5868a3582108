import { RoleStore } from '@/core/roles'
import { User } from '@/core/user/user'
import { ForbiddenWords } from '@/services/posts/forbiddenWords'
import type { Writing } from './records'

/** What a writer may choose for a post: it depends on the workspace, on their rights, and on what the post is. */

export const isEditing = ({ form }: Pick<Writing, 'form'>) => Boolean(form.id)
/** Whether a published or scheduled post is edited: most of its options can't be changed any more. */
const isChange = (writing: Writing) => isEditing(writing) && !writing.isReview

export function workspacePostMustBeReviewed({ workspace }: Pick<Writing, 'workspace'>) {
  if (!workspace?.post_must_be_reviewed) return false
  return !RoleStore.has(`${workspace.id}_ADMIN`) && !(workspace.owner && User.isMe(workspace.owner.id))
}

/** Whether a post that waits comes out once it is corrected, since whoever corrects it manages the workspace. */
export const isReleasing = (writing: Writing) =>
  Boolean(writing.form.waiting_for_review) &&
  !workspacePostMustBeReviewed(writing) &&
  !ForbiddenWords.hasMatches(writing.form.content)

export function workspacePostCanBeBackdated(writing: Writing) {
  const { workspace, form, suggest } = writing
  if (suggest || form.slot || isChange(writing)) return false
  return Boolean(workspace?.post_can_be_backdated && !(workspace.post_can_be_postdated && form.postdated_option))
}

export function workspacePostCanBePostdated(writing: Writing) {
  const { workspace, form, suggest } = writing
  if (suggest || (isChange(writing) && !form.postdated_at)) return false
  const isBackdated = (workspace?.post_can_be_backdated || form.slot) && form.backdated_option
  return !isBackdated && Boolean(workspace?.post_can_be_postdated || form.slot)
}

export const workspacePostCanBeOutdated = (writing: Writing) =>
  !writing.suggest &&
  !(isChange(writing) && !writing.form.outdated_at) &&
  Boolean(writing.workspace?.post_can_be_outdated)

export const workspacePostCanBePlannedDeleted = (writing: Writing) =>
  !writing.suggest &&
  !(isChange(writing) && !writing.form.planned_deleted_at) &&
  Boolean(writing.workspace?.post_can_be_planned_deleted)

export function canEditPostdate(writing: Writing) {
  const { workspace, form } = writing
  if (!workspace?.post_must_be_reviewed || !isEditing(writing)) return true
  if (workspace.post_can_be_postdated && RoleStore.has(`${workspace.id}_ADMIN`)) return true
  return Boolean(form.postdated_at && form.waiting_for_review && form.user && User.isMe(form.user.id))
}

/** Why a date of the post, or its switch, is locked: the key of a text. */
export function getDateLock(writing: Writing) {
  if (canEditPostdate(writing)) return isChange(writing) ? 'UI_ONLY_DATE_CAN_CHANGE' : undefined
  return writing.workspace?.post_can_be_postdated ? 'UI_MANAGERS_CHANGE_DATE' : 'UI_FEED_WITHOUT_SCHEDULE'
}

export const workspaceHasFolders = ({ workspace }: Writing) => Boolean(workspace?.folders?.length)
export const workspacePostMustBeInFolder = ({ workspace }: Writing) => Boolean(workspace?.post_must_be_in_folder)

export const workspaceHasForcePush = ({ workspace, suggest }: Writing) =>
  !suggest && Boolean(workspace?.allow_force_push && !workspace.force_push_when_new_post)
export const workspaceHasForceEmailPush = ({ workspace, suggest }: Writing) =>
  !suggest && Boolean(workspace?.allow_force_email_push)

export const workspaceAllowImportant = (writing: Writing) =>
  !writing.suggest &&
  !(isChange(writing) && !writing.form.postdated_at) &&
  Boolean(writing.workspace?.allow_important_post)

export const workspaceAllowEvent = ({ workspace, suggest, isReview }: Writing) =>
  !isReview && !suggest && Boolean(workspace?.post_can_have_event)

/** The names of the levels at which files are protected, from 0. */
export const securityLevels = ['NEUTRAL', 'WARNING', 'TRACING', 'VIEWING'].map((name) => `POST_SECURITY_LEVEL_${name}`)
export const workspaceHasSensitiveDocuments = ({ workspace }: Writing) => Boolean(workspace?.sensitive_documents)
export const workspaceAllowFeedback = ({ workspace }: Writing) => Boolean(workspace?.allow_feedback)

export const workspaceHasCustomForm = ({ workspace }: Pick<Writing, 'workspace'>) => Boolean(workspace?.workspace_form)
export const isSubscriptionLess = ({ workspace }: Writing) => Boolean(workspace?.subscription_less)

/** The field for recipients, if the workspace's form has one. */
export const getRecipientsInput = ({ workspace }: Writing) =>
  workspace?.workspace_form?.workspace_form_inputs.find(({ type }) => type === 'recipients')

export const canPreview = ({ workspace }: Writing) =>
  Boolean(workspace?.has_post_preview) || User.hasRole('ALL_WORKSPACES_POST_PREVIEW')

/** The record with the notification switches: the workspace's form if there is one, otherwise the post. */
export const getChoices = ({ workspace, form }: Writing) => workspace?.workspace_form ?? form
