/*
 * Carries out what a reader picks from a comment's action sheet: rewriting, reporting, pinning or
 * deleting it, besides liking it and showing who did. Rights and labels are read once, when the
 * sheet opens, and each entry that is offered becomes a button. The handlers write their results
 * into the comment object they were given, so pass the one that is on display and not a copy.
 * Rewriting and deletion also share the comment's draft, found by its key.
 */
import { Alert } from '@/core/alert/alert'
import { refuseAs } from '@/core/refusals'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { act, setSwitch } from '@/services/actions'
import { choose } from '@/services/choices'
import { see } from '@/services/decisions'
import { Comments } from '@/services/posts/comments/comments'
import { toCommentState } from '@/services/posts/comments/comparedState'
import { getCommentRights, isReported } from '@/services/posts/comments/permissions'
import type { Comment, Commented } from '@/services/posts/comments/records'
import { ask, choice, warning } from '@/core/alert/questions'
import { Like } from '@/services/reactions/likeRequests'
import { toggleLike } from '@/services/reactions/likes'
import { UsersLike } from '@/components/posts/usersLike/usersLike'
import { getBeginning } from '@/presentation/beginning'
import { dropDraft, getDraft, keyOfComment, startRewriting } from './drafts'

export const toggleCommentLike = (comment: Comment, leave: () => void) =>
  toggleLike(
    comment,
    () => Like.addCommentLike(comment),
    leave,
    async () => (await Comments.get(comment.id)).alreadyLiked,
  )

export const showCommentLikers = ({ id }: Comment) =>
  ask(UsersLike.createPanel({ likesResolver: Like.getLikesByComment(id) }))

/**
 * An existing draft is the sign that the comment is being rewritten. Choosing the entry again
 * therefore ends that and discards the draft with its changes, in the store as well.
 */
function toggleEditing(comment: Comment, object: Commented) {
  const key = keyOfComment(comment)
  if (getDraft(key)) dropDraft(key)
  else startRewriting(comment, object)
}

/** Reports the comment, or withdraws the reader's report. */
async function report(comment: Comment) {
  // Settled before the question is shown, so that its words and the request agree even if the
  // reports change meanwhile.
  const isWanted = !isReported(comment)
  const name = isWanted ? 'REPORT' : 'UNREPORT'
  const question = {
    title: t(`COMMENT_${name}_CONFIRM_TITLE`),
    subject: getBeginning(comment),
    text: t(`COMMENT_${name}_CONFIRM_TEXT`),
    button: isWanted ? warning(name) : choice(name),
  }
  async function read() {
    comment.reports = (await Comments.get(comment.id)).reports
    return { isReported: isReported(comment) }
  }
  await act(comment, 'report', {
    question,
    // The request names only the comment, not whether to report or withdraw. That is why the
    // wanted state goes along with `read`, which can tell the actual one.
    send: () => setSwitch(isWanted, read, 'isReported', () => Comments.report(comment.id)),
    done: 'POST_REPORT_DONE',
    failed: 'COMMENT_REPORT_FAIL',
    // An answer with `removed` names the report that was withdrawn: of the ids 4 and 7, `removed:
    // 7` leaves 4. Any other answer is the new report itself and is appended. Without an answer
    // the list stays as it is.
    settle(answer) {
      const { reports = [] } = comment
      if (answer)
        comment.reports = 'removed' in answer ? reports.filter(({ id }) => id !== answer.removed) : [...reports, answer]
    },
  })
}

const togglePin = (comment: Comment) =>
  choose(comment, 'pin', {
    from: Boolean(comment.sticky),
    to: !comment.sticky,
    show: (isPinned) => (comment.sticky = isPinned),
    send: (isPinned) => Comments.sticky(comment.id, isPinned),
    failed: 'COMMENT_REPORT_FAIL',
  })

/** A moderator turns down what waits for review, not what a colleague has published meanwhile. */
const seeWaiting = (comment: Comment) =>
  see(comment, toCommentState, {
    async load() {
      const now = await Comments.get(comment.id)
      if (!now.waiting_for_review) throw refuseAs('REFUSED_ACCEPTED')
      return now
    },
  })

/** Returns whether it is gone. */
export async function deleteComment(comment: Comment, button = 'DELETE', refused?: () => void) {
  // Authors want their own gone, whatever has become of it.
  const seeForeign = () => (User.isMe(comment.user?.id) ? undefined : Comments.see(comment))
  // Passing `refused` also selects the check: the comment must then still wait for review, whoever
  // wrote it.
  const seen = refused ? seeWaiting(comment) : seeForeign()
  const isDone = await act(comment, 'deletion', {
    question: {
      title: t('COMMENT_DELETE_CONFIRM_TITLE'),
      subject: getBeginning(comment),
      text: t('COMMENT_DELETE_CONFIRM_TEXT'),
      button: warning(button),
    },
    seen,
    send: (state) => Comments.delete(comment, state),
    refused,
    done: 'COMMENT_DELETE_DONE',
    failed: 'COMMENT_DELETE_FAIL',
  })
  // A deletion that was cancelled or failed keeps the rewritten text.
  if (isDone) dropDraft(keyOfComment(comment))
  return isDone
}

/** The menu of the three dots. */
export function showCommentActions(comment: Comment, object: Commented, onDeleted: () => void) {
  const { canEdit, canReport, canPin, canDelete } = getCommentRights(comment, object)
  const entries: [isOffered: boolean, key: string, run: () => unknown][] = [
    [canEdit, 'EDIT_COMMENT', () => toggleEditing(comment, object)],
    [canReport, isReported(comment) ? 'POST_UNREPORT_COMMENT' : 'POST_REPORT_COMMENT', () => report(comment)],
    [canPin, comment.sticky ? 'UNSTICK_COMMENT' : 'STICKY_COMMENT', () => togglePin(comment)],
    [canDelete, 'DELETE_COMMENT', async () => (await deleteComment(comment)) && onDeleted()],
  ]
  const buttons = entries
    .filter(([isOffered]) => isOffered)
    .map(([, key, run]) => ({
      label: t(key),
      classes: key === 'DELETE_COMMENT' ? ['red'] : [],
      callback: () => void run(),
    }))
  Alert.showActionSheet({ buttons })
}
