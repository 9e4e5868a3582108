import { toMoment } from '@/core/moments'
import { User } from '@/core/user/user'
import { toAttachments } from '@/services/files/uploads/joinedFiles'
import { copyRecord } from '@/services/copyRecord'
import { isEmptyHtml } from '@/core/html'
import { fillDecorations, findMissingAnswers, findUnasked, hasAnswer } from './answers'
import { toSentFiles } from './covers'
import { ForbiddenWords } from '@/services/posts/forbiddenWords'
import { findWrongEnd } from '@/services/period'
import { isApplicable } from '@/services/posts/form'
import { Quill } from '@/services/quill'
import type { PostForm } from '@/services/posts/records'
import { findPeriod } from '@/services/workspaces/forms/period'
import type { WorkspaceForm, WorkspaceFormInput } from '@/services/workspaces/records'
import {
  getRecipientsInput,
  isEditing,
  isSubscriptionLess,
  workspaceAllowEvent,
  workspacePostCanBePostdated,
  workspacePostMustBeInFolder,
  workspacePostMustBeReviewed,
} from './options'
import { dateNames, taken, type EditedPost, type FilesAnswer, type FormDate, type Writing } from './records'

/** Whether there is content that would be lost. */
export const isUnsaved = ({ workspace, form }: Pick<Writing, 'workspace' | 'form'>) =>
  workspace?.workspace_form ? hasAnswer(workspace.workspace_form.workspace_form_inputs) : !isEmptyHtml(form.content)

/** Whether there is anything to send: text, answers, files or a link. */
export const hasSomething = ({ workspace, form }: Pick<Writing, 'workspace' | 'form'>) =>
  isUnsaved({ workspace, form }) || Boolean(form.attachments?.length || form.shared_resources?.length || form.link)

/** The recipients of a post that no followers get. Of a new one, nobody who was chosen for a question that has vanished. */
export function getRecipients(writing: Writing) {
  const { form, workspace } = writing
  const field = getRecipientsInput(writing)
  const isAsked = field && (isEditing(writing) || isApplicable(field, workspace!.workspace_form!.workspace_form_inputs))
  return (isAsked ? (field.value as EditedPost['targetUsers']) : null) ?? form.targetUsers ?? []
}

/**
 * Whoever corrects somebody else's post may become its author: the former one then reads it as one of the people for whom
 * it is.
 */
function getReaders(writing: Writing) {
  const { form, workspace, isReview } = writing
  const { user, waiting_for_review, suggest } = form
  const recipients = getRecipients(writing)
  const keepsAuthor = isReview || waiting_for_review || suggest || workspace?.no_author_change_on_post_edit
  if (!user || User.isMe(user.id) || keepsAuthor || !isEditing(writing) || !isSubscriptionLess(writing))
    return recipients
  const others = recipients.filter(({ id }) => Number(id) !== Number(user.id))
  return [...others, { id: user.id, name: user.name ?? user.full_name }]
}

function findWrongPeriod(workspace: Writing['workspace'], inputs: WorkspaceFormInput[]) {
  const { start, end } = findPeriod(workspace)
  const isAsked = start && end && isApplicable(start, inputs) && isApplicable(end, inputs)
  const fault = isAsked && findWrongEnd(start.value as FormDate, end.value as FormDate, 'day')
  return fault ? { [`inputs.${end.id}`]: fault } : {}
}

/** Of what can go with a post: what its writer has switched on, but not chosen. */
export const findUnchosen = (form: EditedPost) =>
  (['campaign', 'article', 'mission'] as const).filter((name) => form[`attach_${name}`] && !form[name])

/** What keeps a post from being sent, by field. */
export function findMissing(writing: Writing): Record<string, string | false> {
  const { workspace, folder, form, allowUseEmail } = writing
  const missing: Record<string, string | false> = {
    folder: workspacePostMustBeInFolder(writing) && !folder && 'WORKSPACE_CUSTOM_FORM_FIELD_REQUIRED',
  }
  for (const name of dateNames)
    missing[`${name}_at`] = Boolean(form[`${name}_option`]) && !form[`${name}_at`] && 'EDITOR_FIELDS_DATE_PLACEHOLDER'
  if (form.postdated_option)
    for (const name of ['outdated', 'planned_deleted'] as const)
      if (form[`${name}_option`] && findWrongEnd(form.postdated_at, form[`${name}_at`]))
        missing[`${name}_at`] = 'UI_AFTER_PUBLICATION'
  for (const name of findUnchosen(form)) missing[name] = 'UI_CHOOSE_OR_SWITCH_OFF'
  // The writer has filled in the text, answers and recipients; the moderator doesn't see them.
  if (writing.isReview) return missing
  const inputs = workspace?.workspace_form?.workspace_form_inputs
  if (inputs) Object.assign(missing, findMissingAnswers(inputs, allowUseEmail), findWrongPeriod(workspace, inputs))
  else missing.content = !hasSomething(writing) && 'UI_WRITE_OR_ADD_FILE'
  const needsRecipients = isSubscriptionLess(writing) && workspace?.is_subscription_less_required
  const ownField = getRecipientsInput(writing)
  if (needsRecipients && !getRecipients(writing).length)
    missing[ownField ? `inputs.${ownField.id}` : 'targetUsers'] = 'SUBLESS_REQUIRED'
  return missing
}
export const isSubmittable = (writing: Writing) => !Object.values(findMissing(writing)).some(Boolean)

/** What an event still lacks, by field. */
export function findMissingOfEvent({ hasEvent, form: { event } }: Writing) {
  if (!hasEvent) return {}
  const { title, dateStart, dateEnd } = event ?? {}
  return {
    title: !title && 'POST_EVENT_HAS_NO_TITLE',
    dateStart: !dateStart && 'POST_EVENT_HAS_NO_START_DATE',
    dateEnd: dateEnd ? findWrongEnd(dateStart, dateEnd) : 'POST_EVENT_HAS_NO_END_DATE',
  }
}

/** The server stores dates in the platform's time zone. */
const toServerDate = (date?: FormDate) => (date ? toMoment(date).format('YYYY-MM-DD HH:mm:ss') : null)

/**
 * For an existing post, null removes the event. Where its writer can't change the event, the post keeps it. A preview shows
 * none that still lacks something.
 */
function toEvent(writing: Writing, isPreview?: boolean) {
  const { form, hasEvent, isReview } = writing
  if (isPreview && Object.values(findMissingOfEvent(writing)).some(Boolean)) return undefined
  const { event, id } = form
  const isKept = isReview || (isEditing(writing) && !workspaceAllowEvent(writing))
  if (!event || !(hasEvent || isKept)) return id ? null : undefined
  return { ...event, dateStart: toServerDate(event.dateStart), dateEnd: toServerDate(event.dateEnd) }
}

function toAnswers(form: WorkspaceForm, isJoined: boolean) {
  const answers = copyRecord(form)
  // What was written for a question stays in the form when the question vanishes. Nobody else reads it.
  if (!isJoined) for (const input of findUnasked(answers.workspace_form_inputs)) input.value = null
  fillDecorations(answers)
  for (const input of answers.workspace_form_inputs) {
    const { type, value } = input
    if (type === 'date') input.value = toServerDate(value as FormDate)
    if ((type === 'file' || type === 'files') && value) {
      const { attachments = [], sharedResources = [] } = value as Partial<FilesAnswer>
      input.value = { attachments: toAttachments(attachments), sharedResources }
    }
    if (type === 'long_text') input.value = isJoined ? (value ?? '') : Quill.withoutEmptyEnd(String(value ?? ''))
  }
  return answers
}

const known = new Set(taken.flatMap((names) => names.split(' ')))

/** A stored post goes back with all that the server has told of it. */
const withoutUnknown = ({ form, answered }: Writing): EditedPost =>
  Object.fromEntries(Object.entries(form).filter(([name]) => known.has(name) || answered.includes(name)))

interface BodyOptions {
  /** People who are mentioned for the first time. */
  mentionUserIds: number[]
  isPreview?: boolean
}

/**
 * The whole post as it is sent. The form's own record isn't changed, so that it can be sent again. What only some servers
 * take: `...beyond({ name: form.name })` (`core/sending/beyond`).
 */
export function toBody(writing: Writing, { mentionUserIds, isPreview }: BodyOptions): PostForm {
  const { workspace, folder, isReview, form } = writing
  const dates = dateNames.map((name) => [
    `${name}_at`,
    form[`${name}_option`] ? toServerDate(form[`${name}_at`]) : null,
  ])
  const body = {
    ...withoutUnknown(writing),
    ...(form.content && !form.id && { content: Quill.withoutEmptyEnd(form.content) }),
    ...Object.fromEntries(dates),
    ...(workspace && { workspace, workspace_id: workspace.id }),
    folder,
    folder_id: folder?.id ?? null,
    mentionUserIds,
    event: toEvent(writing, isPreview),
    expired_at: form.expire_at_option ? toServerDate(form.expired_at) : null,
    ...toSentFiles(writing),
    targetUsers: getReaders(writing).map(({ id, name }) => ({ id, name })),
  }
  if (workspace?.workspace_form) {
    const { push, email_push } = workspace.workspace_form
    // A stored post has kept its own answers (`joinPost`).
    const isJoined = isEditing(writing) && !form.suggest && !isPreview
    const custom = { workspace_form: toAnswers(workspace.workspace_form, isJoined), push, email_push }
    return { ...body, ...custom, ...(isPreview && { isCustom: true }), ...(form.id && { post_id: form.id }) }
  }
  const has_forbidden_word = ForbiddenWords.hasMatches(form.content)
  const isReleased = !isReview && !workspacePostMustBeReviewed(writing) && !has_forbidden_word
  return {
    ...body,
    has_forbidden_word,
    ...(form.waiting_for_review && isReleased && { waiting_for_review: false }),
    ...(isPreview && { isCustom: false }),
  }
}

/** Why a saved post doesn't show at once. */
type Notice = 'DRAFT' | 'REVIEW' | 'POSTDATED' | 'AUTO_POSTDATED'

export function findNotice(writing: Writing, body: PostForm): Notice | null {
  const { form } = writing
  if (form.is_draft) return 'DRAFT'
  const isOwnUnderReview = Boolean(body.waiting_for_review && form.user && User.isMe(form.user.id))
  const mustWait = body.waiting_for_review || workspacePostMustBeReviewed(writing) || body.has_forbidden_word
  if (isEditing(writing) ? isOwnUnderReview : mustWait) return 'REVIEW'
  // If the chosen time slot has already begun, the post is published at once.
  const isOut = Boolean(body.postdated_at && !toMoment(body.postdated_at).isAfter(toMoment()))
  if (workspacePostCanBePostdated(writing) && form.postdated_option) return isOut ? null : 'POSTDATED'
  return form.auto_postdated ? 'AUTO_POSTDATED' : null
}
