/*
 * Changes the status of a post, from the sheet or together with a last comment, and tells of the
 * change once it holds. editPostStatus leads to choosePostStatus, which asks about points and
 * watches for rival changes while setPostStatus sends; the comment and the subscription are left
 * to tellStatus.
 */
import { announce } from '@/core/alert/announce'
import { punctuate } from '@/core/translations/punctuation'
import { t, tHtml } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { choose } from '@/services/choices'
import { Dispatcher } from '@/services/notifications/topics'
import { addComment } from '@/services/posts/comments/lists'
import { follow } from '@/services/posts/actions'
import { SubscriptionTypes } from '@/services/posts/posts'
import { applyStatus } from '@/services/posts/postStatus/applyStatus'
import type { WorkspacePostStatus } from '@/services/posts/postStatus/records'
import type { Post } from '@/services/posts/records'
import { renewRecord } from '@/services/registry'
import type { Card } from '@/components/posts/post/card'
import { afterwards } from '@/components/posts/post/rareParts'
import { startLastWord } from '@/components/posts/post/comments'
import { offerLastReply, showStatuses } from './statusSheets'
import { choice, isConfirmed } from '@/core/alert/questions'

/**
 * Copied first, since sort works in place and would reorder the workspace's own list.
 */
const getStatuses = ({ workspace }: Post) =>
  [...(workspace.post_status ?? [])].sort((one, other) => one.order - other.order)

export function editPostStatus(card: Card) {
  const { post } = card
  showStatuses(getStatuses(post), ({ id, final }) => {
    if (isCurrent(post, id)) return
    const setStatus = () => void choosePostStatus(post, id)
    // With a reply nothing is set yet: the id goes to startLastWord, and the status follows with
    // the comment.
    if (final) offerLastReply(setStatus, card.may('isAllowToComment') ? () => void startLastWord(card, id) : undefined)
    else setStatus()
  })
}

/**
 * The conversion lets '2' match 2. A post without a status gives NaN, which equals nothing, so no
 * status counts as its current one.
 */
const isCurrent = ({ post_status }: Post, statusId: number) => Number(post_status?.id) === Number(statusId)

/** Asks first when the status gives points to the author. */
export async function choosePostStatus(post: Post, statusId: number) {
  if (isCurrent(post, statusId)) return
  // A status that the workspace doesn't list is sent all the same, by its id alone and without a
  // question.
  const status = getStatuses(post).find(({ id }) => id === statusId)
  const isAgreed =
    !status?.has_points ||
    (await isConfirmed({
      title: t('POST_STATUS_POINTS'),
      text: tHtml('POST_STATUS_ADD_POINTS', { user: post.user.full_name, points: status.points }),
      button: choice('SEARCH_CONFIRM'),
    }))
  // Whoever declines the points also drops the status that was kept for their last word.
  if (!isAgreed) return void (post.nextStatusId = null)
  await settleDispute(post, () => setPostStatus(post, status ?? { id: statusId }))
}

/** If somebody else sets a status while ours is being sent, the post is loaded again to see which one holds. */
async function settleDispute(post: Post, change: () => Promise<void>) {
  let isDisputed = false
  // Listens before the request leaves. finally removes the listener after a failure too, in which
  // case the error passes on and the post isn't loaded again here.
  const stop = Dispatcher.addListener(`post_status_changed_${post.id}`, ({ user_id }) => {
    isDisputed ||= !User.isMe(user_id)
  })
  await change().finally(stop)
  if (isDisputed) await renewRecord(post)
}

async function setPostStatus(post: Post, chosen: Pick<WorkspacePostStatus, 'id'>) {
  await choose(post, 'status', {
    from: post.post_status,
    to: chosen as WorkspacePostStatus,
    by: (status) => Number(status?.id),
    show: (status) => (post.post_status = status),
    send: (status) => applyStatus(post.id, status!, post.workspace),
    settle(status) {
      post.nextStatusId = null
      announce(punctuate(t('POST_STATUS_LABEL'), ':', status.label))
      return status
    },
    complete: () => tellStatus(post, chosen.id),
  })
}

/** The comment that tells of the status follows once the status is set. */
async function tellStatus(post: Post, statusId: number) {
  // If another status stands by now, ours is no longer told.
  if (!isCurrent(post, statusId)) return
  // Not awaited, so that following the post doesn't depend on the comment.
  void afterwards(async ({ complete }) => {
    const comment = await complete({ post_id: post.id, post_status_id: statusId })
    if (comment === undefined) return
    if (!comment?.id)
      void renewRecord(post) // some servers answer only "ok"
    else if (!post.workspace.mute_status) addComment(post, comment)
  })
  if (!post.user_is_subscribed) await follow(post, SubscriptionTypes.comments)
}
