/*
 * Reports a post or its author, after a question. The same request also withdraws a report, so
 * settle goes by the server's answer and not by the question that was asked. act sends the request
 * and hands that answer to settle, which brings the local record up to date.
 */
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { act, isActing } from '@/services/actions'
import { Posts } from '@/services/posts/posts'
import type { Card } from './card'
import { isConfirmed, warning } from '@/core/alert/questions'

const getQuestion = (key: string, button: string) => ({
  title: t(`${key}_CONFIRM_TITLE`),
  text: t(`${key}_CONFIRM_TEXT`),
  button: warning(button),
})

/** Reports the post, or withdraws the reader's report. */
export async function reportPost({ post, may }: Card) {
  if (isActing(post, 'report')) return
  const question = may('isReported') ? getQuestion('POST_UNREPORT', 'UNREPORT') : getQuestion('POST_REPORT', 'REPORT')
  if (!(await isConfirmed(question))) return
  await act(post, 'report', {
    send: () => Posts.report(post.id),
    done: 'POST_REPORT_DONE',
    failed: 'POST_REPORT_FAIL',
    settle(answer) {
      const { reports = [] } = post
      // With reports 7 and 8, an answer that removes 7 leaves 8; otherwise the answer is itself
      // the new report and is added.
      post.reports = 'removed' in answer ? reports.filter(({ id }) => id !== answer.removed) : [...reports, answer]
      Posts.resetCache()
    },
  })
}

/** Reports the post's author, or withdraws the reader's report. */
export async function reportUser({ post, may }: Card) {
  const viewer = User.getUserObject()!
  // Noted on the viewer rather than on the post: while one report runs, a press on another card
  // does nothing either.
  if (isActing(viewer, 'report')) return
  const question = may('isUserReported')
    ? getQuestion('POST_UNREPORT_USER', 'UNREPORT')
    : getQuestion('POST_REPORT_USER', 'REPORT')
  if (!(await isConfirmed(question))) return
  await act(viewer, 'report', {
    send: () => User.report(post.user.id),
    done: 'POST_REPORT_USER_DONE',
    failed: 'POST_REPORT_FAIL',
    settle({ removed, user_reported }) {
      const { users_reported = [] } = viewer
      viewer.users_reported = user_reported
        ? [...users_reported, user_reported.id]
        : users_reported.filter((id) => id !== removed)
    },
  })
}
