import { Config } from '@/core/config/config'
import { toMoment, type DateInput } from '@/core/moments'
import { figureFormat } from '@/core/translations/figures'
import { t } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Attachment } from '@/services/files/attachment/attachment'
import type { FileAttachment } from '@/services/files/attachment/records'
import { getNames } from '@/services/people/names'
import type { Comment } from './comments/records'
import { getAnswerFiles } from './answers'
import { getConfirmedAt, toTime } from './lastChange'
import type { Post } from './records'

type Viewer = Pick<UserRecord, 'id' | 'bottom_line_date'>

/** Everything after this moment is new to the reader: their previous visit, or some days ago. */
function getBottomLine({ bottom_line_date }: Viewer, now = Date.now()) {
  const days = Number(Config.max_bottom_line_days ?? 10)
  return bottom_line_date?.date ? toTime(bottom_line_date.date) : toMoment(now).subtract(days, 'day').valueOf()
}

/** Comments since the reader confirmed the post, or since `bottomLine`; oldest first. */
function getUnreadComments(post: Post, bottomLine: number): Comment[] {
  const confirmedAt = getConfirmedAt(post)
  const threshold = confirmedAt ? toTime(confirmedAt) : bottomLine
  return post.comments
    .filter(({ updated_at }) => toTime(updated_at) >= threshold)
    .sort((one, other) => toTime(one.created_at) - toTime(other.created_at))
}

function tellComments(comments: Comment[], viewer: Viewer) {
  if (!comments.length || comments.at(-1)!.user.id === viewer.id) return null
  return comments.length === 1
    ? t('POST_UPDATE_NEW_COMMENT')
    : t('POST_UPDATE_NEW_COMMENTS', { total: comments.length })
}

/** Who had the last word since, and how many more there are to read. */
export function getLastWord(post: Post, viewer: Viewer, now = Date.now()) {
  const comments = getUnreadComments(post, getBottomLine(viewer, now))
  const last = comments.at(-1)
  if (!last) return null
  if (last.user.id === viewer.id) return t('FEED_STACKED_COMMENTS_LABEL_OWN')
  const { firstname, name } = getNames(last.user)
  const key = comments.length > 1 ? 'FEED_STACKED_COMMENTS_LABEL_MULTIPLE' : 'FEED_STACKED_COMMENTS_LABEL_SINGLE'
  return t(key, {
    firstName: firstname,
    lastName: name && !User.isInternal() ? `${[...name][0]}.` : name,
    total: figureFormat(comments.length - 1),
  })
}

/** Why a post that the reader may already know is in the feed again. */
export function getStackedUpdateReason(post: Post, viewer: Viewer, now = Date.now()) {
  const line = getBottomLine(viewer, now)
  const isConfirmed = Boolean(post.post_consultation_history?.confirmed)
  const news = tellComments(getUnreadComments(post, line), viewer)
  if (line < toTime(post.created_at)) return isConfirmed ? news : null

  const { last_update_reason: reason } = post
  const isNew = (date: DateInput) =>
    toTime(date) > line && (!isConfirmed || toTime(date) > toTime(getConfirmedAt(post)))
  const isEdited = isNew(post.edited_at)
  const isMoved = isNew(post.updated_at) && (reason === 'POST_UP' || reason === 'POST_EDITED')
  if (!isEdited && !isMoved) return news
  return t(reason === 'POST_UP' ? 'POST_UPDATE_UP' : 'POST_UPDATE_EDITED')
}

const isVideo = (file: FileAttachment) => Attachment.isVideoAttachment(file)
const isImage = (file: FileAttachment) => Attachment.isImageAttachment(file)

/** The picture or video on a stacked card: the one chosen by the author, or, if `isAutomatic`, the first one. */
export function getCover(post: Post, isAutomatic: boolean): FileAttachment | null {
  if (post.stacked_attachment) return post.stacked_attachment
  if (!isAutomatic) return null
  const answers = post.workspace_form_input_values.filter((answer) => !answer.workspace_form_input.hidden)
  const groups = post.workspace_form_input_values.length ? answers.map(getAnswerFiles) : [post.attachments]
  const files = groups.find((group) => group.some(isVideo)) ?? groups.find((group) => group.some(isImage)) ?? []
  return files.find(isVideo) ?? files.find(isImage) ?? null
}
