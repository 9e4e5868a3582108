import { Alert } from '@/core/alert/alert'
import { tell } from '@/core/alert/questions'
import { quietly, type ErrorBody } from '@/core/http'
import { isGone } from '@/core/refusals'
import { savedRecord } from '@/core/answerShapes'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { striptags } from '@/presentation/text'
import { act, isActing } from '@/services/actions'
import { forgetSent, sendNew, unlessCut } from '@/services/drafts/sendNew'
import { Comments } from '@/services/posts/comments/comments'
import { commentShape, type Comment } from '@/services/posts/comments/records'
import { renewRecord } from '@/services/registry'
import { ForbiddenWords } from '@/services/posts/forbiddenWords'
import { Posts } from '@/services/posts/posts'
import { Quill } from '@/services/quill'
import { noteRefused } from '@/components/ui/form/refused'
import { readMentions } from '@/components/ui/controls/richText/contents'
import { dropDraft, getDraft, hasText, toMark, unanswered, type Draft } from './drafts'
import { isSettled, toAttachments } from '@/services/files/uploads/joinedFiles'
import { getComments, toTarget, type TargetProps } from './target'

export interface Sending {
  /** Of the draft. */
  key: string
  target: TargetProps
  /** The one that is rewritten. */
  comment?: Comment
  /** Told what the server has stored, also when nobody looks at the editor any more. */
  done?: (comment: Comment) => void
}

const getMentioned = (text: string) => Quill.extractMentions(readMentions(text))

export const isSending = (draft: Draft) => isActing(draft, 'send')
export const isSendable = (draft: Draft) => hasText(draft) && draft.files.every(isSettled) && !isSending(draft)

/** A draft as the server takes it. People who were mentioned before get no second notification. */
function toForm({ content, files, link, original }: Draft, { target, comment }: Sending) {
  const has_forbidden_word = ForbiddenWords.hasMatches(content)
  return {
    id: comment?.id,
    content,
    attachments: toAttachments(files),
    link,
    ...toTarget(target),
    mentionUserIds: Quill.getOnlyNewMentions(getMentioned(content), getMentioned(original.content)),
    has_forbidden_word,
  }
}

const toWords = (html: string) => striptags(html).replace(/\s+/g, ' ').trim()

/** Finds the comment when the draft was sent, but no answer has come. */
const findArrived = ({ sent }: Draft, comments: Comment[]) =>
  comments.find(
    ({ id, user, content }) =>
      sent && Number(id) > sent.after && User.isMe(user.id) && toWords(content) === toWords(sent.content),
  )

async function lookFor(draft: Draft, target: TargetProps) {
  const known = findArrived(draft, getComments(target))
  if (known || !target.postItem) return known
  const [post] = await quietly(Posts.getPostById(target.postItem.id)).catch(unlessCut([]))
  return post && findArrived(draft, post.comments)
}

/** Whether a draft without an answer is among the comments by now, although its editor still holds it. */
export const hasArrived = (draft: Draft, target: TargetProps) =>
  !isSending(draft) &&
  unanswered.has(draft) &&
  draft.sent?.content === draft.content &&
  Boolean(findArrived(draft, getComments(target)))

function toShown({ content, attachments, link }: ReturnType<typeof toForm>): Comment {
  const now = new Date()
  const dates = { created_at: now.toISOString(), updated_at: now.toISOString() }
  return { id: -now.valueOf(), content, attachments, link, user: User.getUserObject()!, ...dates }
}

async function add(draft: Draft, form: ReturnType<typeof toForm>, target: TargetProps) {
  const after = Math.max(0, ...getComments(target).map(({ id }) => Number(id)))
  draft.sent = { content: draft.content, after }
  try {
    const stored = await quietly(Comments.add(form))
    // Some servers answer only "ok": a post has the comment, elsewhere it shows as it was sent.
    if (stored?.id) return await savedRecord(Promise.resolve(stored), toShown(form), commentShape)
    return (await lookFor(draft, target).catch(() => null)) ?? toShown(form)
  } catch (failure) {
    const { status } = failure as ErrorBody
    const isUnclear = !status || status >= 500
    const found = isUnclear && (await lookFor(draft, target).catch(() => null))
    if (found) return found
    draft.isLate = isGone(failure as ErrorBody)
    if (isUnclear) unanswered.add(draft)
    else draft.sent = undefined
    throw failure
  }
}

async function edit(comment: Comment, form: ReturnType<typeof toForm>) {
  try {
    return await savedRecord(Comments.edit(form), { ...comment, ...form }, commentShape, comment)
  } catch (failure) {
    if (isGone(failure as ErrorBody)) comment.isDeleted = true // its editor says so
    throw failure
  }
}

/** A cut line may lose only the answer: looks for the comment first, so that it isn't stored twice. */
function addOnce(key: string, draft: Draft, form: ReturnType<typeof toForm>, target: TargetProps) {
  const name = `comments.drafts/${key}`
  if (!draft.sent) forgetSent(name)
  return sendNew<Comment>({
    draft: name,
    mark: toMark(draft),
    send: (id) => (id ? edit({ ...toShown(form), id }, { ...form, id }) : add(draft, form, target)),
    toId: ({ id }) => id,
    find: () => lookFor(draft, target),
  })
}

/** Sends a new comment, or the changes to one. `done` isn't told of a new one that goes through moderation first. */
export async function sendComment(sending: Sending) {
  const { key, target, comment, done } = sending
  const draft = getDraft(key)
  if (!draft || !isSendable(draft)) return
  const form = toForm(draft, sending)
  let isHeld = false
  const isSent = await act(draft, 'send', {
    send: () => noteRefused(draft, comment ? edit(comment, form) : addOnce(key, draft, form, target)),
    failed: comment ? 'COMMENT_UPDATE_FAIL' : 'COMMENT_ADD_FAIL',
    refused: () => target.postItem && renewRecord(target.postItem), // it may be closed: its editor says so
    settle(answer) {
      dropDraft(key)
      isHeld = form.has_forbidden_word && (!comment || Boolean(answer.waiting_for_review))
      if (comment || !isHeld) done?.(answer)
    },
  })
  if (isHeld)
    return Alert.showConfirm({ title: t('POST_REVIEW_ALERT_TITLE'), text: t('POST_REVIEW_ALERT_TEXT') }).catch(() => {})
  if (isSent) tell(comment ? 'COMMENT_UPDATED' : 'COMMENT_ADDED')
}
