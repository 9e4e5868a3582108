import { toChecksum } from '@/core/checksum'
import { quietly, type ErrorBody } from '@/core/http'
import { isUnclear } from '@/core/sending/outcomes'
import { whileHere } from '@/core/router/currentPage'
import { reloadState } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { act } from '@/services/actions'
import { complete } from '@/services/posts/comments/completions'
import { copyRecord } from '@/services/copyRecord'
import type { Seen } from '@/services/decisions'
import { fillDecorations, fillForm } from '@/services/composer/answers'
import { seePost } from '@/services/posts/decisions'
import { Posts } from '@/services/posts/posts'
import type { Post, PostForm } from '@/services/posts/records'
import type { Card } from '@/components/posts/post/card'
import { dropDecided } from '@/presentation/decided'
import { getBeginning } from '@/presentation/beginning'
import { canCompose, compose } from '@/components/posts/post/composing'
import { getWritten } from '@/services/posts/writtenText'
import { takenOnce } from '@/services/takenOnce'
import { askForTexts } from '@/components/ui/alert/askUntilSent'
import { ask, isFirstChosen, tell } from '@/core/alert/questions'
import { removePost } from '@/components/posts/post/actions/removal'

/** The post as its author wrote it, in the form that publishing wants. */
export function toForm(post: Post): PostForm {
  const { workspace, folder, campaign, blog_article, one_mission, security_level } = post
  const choices = { push: post.push_at_publish, email_push: post.email_push_at_publish }
  const workspace_form = copyRecord(workspace.workspace_form)
  if (workspace_form) {
    fillForm(workspace_form, post)
    fillDecorations(workspace_form)
    Object.assign(workspace_form, choices, { security_level })
  }
  return {
    ...post,
    ...choices,
    folder_id: folder?.id ?? null,
    attach_campaign: Boolean(campaign),
    attach_article: Boolean(blog_article),
    article: blog_article,
    attach_mission: Boolean(one_mission),
    mission: one_mission,
    ...(workspace_form && { workspace_form, workspace_id: workspace.id }),
  }
}

/** Opens the composer, where the moderator can still change the post. Without a composer, publishes it as it is. */
export async function reviewPublishPost(card: Card) {
  const { post, props } = card
  if (canCompose()) return compose(card, { post: props.slot ? { ...post, slot: props.slot } : post, isReview: true })
  const read = getWritten(post)
  const button = { label: t('POST_REVIEW_PUBLISH'), classes: ['bold'] }
  const text = t('POST_PUBLISHED_IN', { workspaceName: post.workspace.name })
  const question = { title: t('POST_REVIEW_PUBLISH'), subject: getBeginning(post), text, button }
  let isPublished = false
  const reload = whileHere(reloadState)
  /** As it is by now, unless its author has corrected it since the moderator read it. */
  async function publish() {
    const now = await Posts.readPost(post.id)
    if (getWritten(now) !== read) return tell('UI_POST_CORRECTED')
    await takenOnce(
      Posts.publish(toForm(now), toChecksum(read)),
      async () => !(await Posts.readPost(post.id)).waiting_for_review,
    )
    isPublished = true
  }
  await act(post, 'review', { question, send: publish, failed: 'ERROR_UNEXPECTED_CAUGHT', refused: reload })
  if (!isPublished) return
  tell('POST_ADDED_OK')
  dropDecided(post, reload)
}

/** Sends the post back to its author, or deletes it. */
export async function reviewDiscardPost(card: Card) {
  const seen = seePost(card.post)
  const choice = isFirstChosen({
    title: t('POST_REVIEW_REJECT_CONFIRM_TITLE'),
    subject: getBeginning(card.post),
    text: t('POST_REVIEW_REJECT_CONFIRM_TEXT'),
    button: { label: t('POST_REVIEW_REJECT_CONFIRM_BUTTON'), classes: ['bold'] },
    cancelButtonLabel: t('DELETE'),
  })
  const isSentBack = await ask(choice)
  if (isSentBack === undefined) return
  return isSentBack ? sendBack(card.post, seen) : removePost(card, seen)
}

/** Asks until the post has gone back, or until a colleague has dealt with it. The moderator's words follow it. */
async function sendBack(post: Post, seen: Seen) {
  const dialog = {
    title: t('POST_REVIEW_REJECT_CONFIRM_BUTTON'),
    subject: getBeginning(post),
    textAreas: [{ label: t('POST_REVIEW_REJECT_TEXTAREA_LABEL') }],
    button: { label: t('CHANNEL_SEND_MESSAGE'), classes: ['bold'] },
  }
  let isRefused = false
  const refused = () => (isRefused = true)
  const reload = whileHere(reloadState)
  let mayBeBack = false
  /** Where an earlier answer was lost, the server refuses what it has done: the words are still to follow. */
  const send = (state?: string) =>
    quietly(Posts.postUserPostReviewEdit(post, state)).catch((failure: ErrorBody) => {
      if (mayBeBack && failure.status === 409) return null
      mayBeBack ||= isUnclear(failure)
      throw failure
    })
  const sent = await askForTexts(
    { name: 'instruction.drafts', key: post.id },
    dialog,
    async ([instruction], { failed }) => {
      const isReturned = await act(post, 'review', { seen, send, failed, refused })
      if (isReturned) void complete({ post_id: post.id, instruction })
      return isReturned
    },
  )
  if (!User.user) return
  if (sent) dropDecided(post, reload)
  else if (isRefused) reload()
}
