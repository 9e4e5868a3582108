import { Alert } from '@/core/alert/alert'
import { giveBack } from '@/core/alert/giveBack'
import { tell } from '@/core/alert/questions'
import { isRefused, quietly, type ErrorBody } from '@/core/http'
import { getReason, isGone, refuseAs } from '@/core/refusals'
import { wait } from '@/core/later'
import { closed } from '@/core/sending/outcomes'
import { readingTime } from '@/core/page/glance'
import { watchPage } from '@/core/router/currentPage'
import { savedRecord } from '@/core/answerShapes'
import { t } from '@/core/translations/translate'
import { watchPerson } from '@/core/user/person'
import { User } from '@/core/user/user'
import { sendFresh } from '@/core/sending/writes'
import { striptags } from '@/presentation/text'
import { act, keepTaken, isActing } from '@/services/actions'
import type { Pressed } from '@/services/drafts/drafts'
import { hasArrived, sendNew } from '@/services/drafts/sendNew'
import { searchComments, toMark } from '@/services/posts/comments/arrived'
import { Comments } from '@/services/posts/comments/comments'
import { commentShape, type Comment } from '@/services/posts/comments/records'
import { renewRecord } from '@/services/registry'
import { ForbiddenWords } from '@/services/posts/forbiddenWords'
import { Quill } from '@/services/quill'
import { sendForm } from '@/components/ui/form/refused'
import { readMentions } from '@/components/ui/controls/richText/contents'
import {
  dropDraft,
  getDate,
  getDraft,
  hasText,
  isWrittenHere,
  leaveDraft,
  pressDraft,
  recoverFiles,
  toName,
  type Draft,
} from './drafts'
import { toAttachments } from '@/services/files/uploads/joinedFiles'
import { settleFiles } from '@/services/files/uploads/uploads'
import { readTarget } from './readTarget'
import { seeReaders } from './readers'
import { findObstacle, getComments, toTarget, type TargetProps } from './target'

interface Sending {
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

/** What a comment still lacks. Its files may be on their way. */
export const findMissing = (draft: Draft) => ({ content: !hasText(draft) && 'UI_FILL_IN' })

/** A draft as the server takes it. People who were mentioned before get no second notification. */
function toForm({ content: written, files, link, original }: Draft, { target, comment }: Sending) {
  const content = written === original.content ? written : Quill.withoutEmptyEnd(written)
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

const search = ({ ...target }: TargetProps) =>
  searchComments(
    () => getComments(target),
    () => readTarget(target),
  )

/** Whether a draft has arrived, although its answer never came: sent again, it gets that answer. */
export const isKnown = (key: string, target: TargetProps) =>
  !isSending(getDraft(key)!) && hasArrived(toName(key), getDate(key), search(target))

function toShown({ content, attachments, link }: ReturnType<typeof toForm>): Comment {
  const now = new Date()
  const dates = { created_at: now.toISOString(), updated_at: now.toISOString() }
  return { id: -now.valueOf(), content, attachments, link, user: User.getUserObject()!, ...dates }
}

async function add(form: ReturnType<typeof toForm>, target: TargetProps) {
  const { after, find } = search(target)
  const stored = await quietly(sendFresh(() => Comments.add(form)))
  // Some servers answer only "ok": a post has the comment, elsewhere it shows as it was sent.
  if (stored?.id) return savedRecord(Promise.resolve(stored), toShown(form), commentShape)
  return (await find({ mark: toMark(form), after, at: Date.now() }).catch(() => null)) ?? toShown(form)
}

async function edit(comment: Comment, form: ReturnType<typeof toForm>) {
  try {
    return await savedRecord(
      sendFresh(() => Comments.edit(form)),
      { ...comment, ...form },
      commentShape,
      comment,
    )
  } catch (failure) {
    if (isGone(failure as ErrorBody)) comment.isDeleted = true // its editor says so
    throw failure
  }
}

const addOnce = (pressed: Pressed, form: ReturnType<typeof toForm>, target: TargetProps) =>
  sendNew<Comment>({
    ...pressed,
    mark: toMark(form),
    send: ({ id, ...writeId }) =>
      id ? edit({ ...toShown(form), id }, { ...form, id }) : add({ ...form, ...writeId }, target),
    toId: ({ id }) => id,
    search: search(target),
  })

/** Whoever may no longer read what they are writing on loses its card, and gets their words back. */
export async function rescueWords(key: string, target: TargetProps) {
  const draft = getDraft(key)
  if (!isWrittenHere(key) || isSending(draft!)) return
  const isSame = watchPerson()
  const failure = await quietly(readTarget(target)).then(
    () => null,
    (failure: ErrorBody) => failure,
  )
  if (!isRefused(failure) || !isSame() || getDraft(key) !== draft) return
  leaveDraft(key)
  await giveBack(failure!, striptags(draft!.content))
}

/** Sends a new comment, or the changes to one. `done` isn't told of a new one that goes through moderation first. */
export async function sendComment(sending: Sending) {
  const { key, target, comment, done } = sending
  const draft = getDraft(key)
  if (!draft || findMissing(draft).content || isSending(draft)) return
  const form = toForm(draft, sending)
  const { files } = draft
  const pressed = pressDraft(key)
  const checkReaders = seeReaders(draft, target.postItem)
  let isHeld = false
  const isHere = watchPage()
  const isSame = watchPerson()
  /** Whoever has gone on to another page sees no editor that would say so. */
  const isMissed = (failure: ErrorBody) => isRefused(failure) && !isHere()
  const tellMissed = async (failure: ErrorBody, renewal: unknown) => {
    await renewal
    if (!isSame()) return
    const reason = draft.isLate ? 'UI_COMMENTED_IS_GONE' : findObstacle(target, comment)
    await giveBack(reason ? refuseAs(reason) : failure, striptags(form.content))
  }
  const isSent = await act(draft, 'send', {
    send: () =>
      sendForm(draft, async () => {
        await recoverFiles() // another window, closed since, may have had its photo
        if (!(await settleFiles(files))) {
          if (!isHere()) void tellMissed(refuseAs('JOIN_DOCUMENT_ERROR_TOAST'), null)
          throw closed // they have been told which one it is
        }
        form.attachments = toAttachments(files)
        await checkReaders?.()
        return comment ? edit(comment, form) : addOnce(pressed, form, target)
      }),
    failed(failure) {
      if (isMissed(failure)) return ''
      return getReason(failure) ?? (comment ? 'COMMENT_UPDATE_FAIL' : 'COMMENT_ADD_FAIL')
    },
    refused(failure) {
      keepTaken(draft, 'send', wait(readingTime)) // nobody has read why yet
      draft.isLate = !comment && isGone(failure) // else its own comment is gone
      const renewal = target.postItem && renewRecord(target.postItem) // it may be closed: its editor says so
      if (isMissed(failure)) void tellMissed(failure, renewal)
    },
    settle(answer) {
      if (!pressed.isChanged()) dropDraft(key)
      isHeld = form.has_forbidden_word && (!comment || Boolean(answer.waiting_for_review))
      if (comment || !isHeld) done?.(answer)
    },
  })
  if (isHeld)
    return Alert.showConfirm({ title: t('POST_REVIEW_ALERT_TITLE'), text: t('POST_REVIEW_ALERT_TEXT') }).catch(() => {})
  if (isSent) tell(comment ? 'COMMENT_UPDATED' : 'COMMENT_ADDED')
}
