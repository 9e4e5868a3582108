import { Carousel } from '@/components/files/carousel/carousel'
import { quietly, type ErrorBody } from '@/core/http'
import { isGone, refuseAs } from '@/core/refusals'
import { whileHere } from '@/core/router/place'
import { go, reloadState } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { act, isActing } from '@/services/actions'
import { see } from '@/services/decisions'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import { getWritten } from '@/services/posts/writtenText'
import type { Card } from '@/components/posts/post/card'
import { isConfirmed, warning } from '@/core/alert/questions'
import { getUserName } from '@/presentation/userName'

async function isStillWaiting({ id }: Post) {
  try {
    const [now] = await quietly(Posts.getPostById(id))
    return now.waiting_for_review
  } catch (failure) {
    if (isGone(failure as ErrorBody)) return true // nothing is left to be spared
    throw failure
  }
}

export async function removePost({ post, props, may }: Card) {
  if (isActing(post, 'removal')) return
  const seen = may('canReviewPost') ? see(post, getWritten) : undefined
  const question = {
    title: t('POST_DELETE_CONFIRM_TITLE'),
    subject: post.user && getUserName(post.user),
    text: t('POST_DELETE_CONFIRM_TEXT'),
    button: warning('POST_DELETE'),
  }
  if (!(await isConfirmed(question))) return
  /** A moderator turns down what waits for review, not what a colleague has published meanwhile. */
  async function send() {
    if (may('canReviewPost') && !(await isStillWaiting(post))) throw refuseAs('REFUSED_ACCEPTED')
    await Posts.delete(post.id)
  }
  const messages = { done: 'POST_DELETE_DONE', failed: 'POST_DELETE_FAIL' }
  const reload = whileHere(reloadState)
  const { id, category } = post.workspace
  const leave = whileHere(() => go('auth.posts.workspace', { category: category.id, workspace: id }))
  if (!(await act(post, 'removal', { seen, send, ...messages, refused: reload }))) return
  if (props.inCarousel) Carousel.initCarouselState()
  if (may('isSinglePost')) leave()
  else reload()
}
