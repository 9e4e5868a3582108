/*
 * Switches a report on or off, for a post or for its author. Both functions take the opposite of
 * the present state as the wanted one, choose the question to match, and let `act` run `setSwitch`
 * with a `read` that fetches the state afresh. `settle` then writes the answer into the lists on
 * the post or on the reader.
 */
import { t } from '@/core/translations/translate'
import { People } from '@/services/people/people'
import { User } from '@/core/user/user'
import { act, setSwitch } from '@/services/actions'
import { Posts } from '@/services/posts/posts'
import type { Card } from '@/components/posts/post/card'
import { choice, warning } from '@/core/alert/questions'
import { getBeginning } from '@/presentation/beginning'
import { getUserName } from '@/presentation/userName'

const getQuestion = (subject: string, key: string, button: ReturnType<typeof choice>) => ({
  title: t(`${key}_CONFIRM_TITLE`),
  subject,
  text: t(`${key}_CONFIRM_TEXT`),
  button,
})

/** Reports the post, or withdraws the reader's report. */
export async function reportPost({ post, may }: Card) {
  // Settled before the question, so question and request want the same.
  const isWanted = !may('isReported')
  const question = isWanted
    ? getQuestion(getBeginning(post), 'POST_REPORT', warning('REPORT'))
    : getQuestion(getBeginning(post), 'POST_UNREPORT', choice('UNREPORT'))
  async function read() {
    await Posts.getPostById(post.id) // renews this one
    return { isReported: may('isReported') }
  }
  await act(post, 'report', {
    question,
    send: () => setSwitch(isWanted, read, 'isReported', () => Posts.report(post.id)),
    done: 'POST_REPORT_DONE',
    failed: 'POST_REPORT_FAIL',
    // An answer with `removed` names the report to drop: of the ids 4 and 7, removing 7 leaves 4.
    // Any other answer is itself the new report and joins the list; an empty one changes nothing.
    settle(answer) {
      const { reports = [] } = post
      if (answer)
        post.reports = 'removed' in answer ? reports.filter(({ id }) => id !== answer.removed) : [...reports, answer]
    },
  })
}

/** Reports the post's author, or withdraws the reader's report. */
export async function reportUser({ post, may }: Card) {
  const viewer = User.getUserObject()!
  // The action is noted on the reader, not on a post, so the author's id keeps reports of
  // different people apart.
  const name = `report ${post.user.id}`
  const isWanted = !may('isUserReported')
  const question = isWanted
    ? getQuestion(getUserName(post.user), 'POST_REPORT_USER', warning('REPORT'))
    : getQuestion(getUserName(post.user), 'POST_UNREPORT_USER', choice('UNREPORT'))
  async function read() {
    // Takes over this one field and leaves the rest of the reader's object alone.
    viewer.users_reported = (await User.readUser()).users_reported
    return { isReported: may('isUserReported') }
  }
  await act(viewer, name, {
    question,
    send: () => setSwitch(isWanted, read, 'isReported', () => People.report(post.user.id)),
    done: 'POST_REPORT_USER_DONE',
    failed: 'POST_REPORT_FAIL',
    settle(answer) {
      if (!answer) return
      const { removed, user_reported } = answer
      const { users_reported = [] } = viewer
      // This list holds bare ids, unlike a post's reports: `user_reported` adds its id, otherwise
      // `removed` is filtered out.
      viewer.users_reported = user_reported
        ? [...users_reported, user_reported.id]
        : users_reported.filter((id) => id !== removed)
    },
  })
}
