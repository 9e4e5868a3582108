/*
 * Asks, deletes a post through `act`, then decides where the reader goes next. The ways on are
 * prepared before the wait and used after it, and a falsy answer from `act` ends everything with
 * the page left as it is.
 */
import { Carousel } from '@/components/files/carousel/carousel'
import { whileHere } from '@/core/router/currentPage'
import { go, reloadState } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { act } from '@/services/actions'
import { seePost, toRemovalFailure } from '@/services/posts/decisions'
import { Posts } from '@/services/posts/posts'
import type { Card } from '@/components/posts/post/card'
import { warning } from '@/core/alert/questions'
import { dropDecided } from '@/presentation/decided'
import { getBeginning } from '@/presentation/beginning'

/** Authors want their own gone, whatever has become of it. Others delete what they have read. */
const seeForRemoval = ({ post, may }: Card) =>
  User.isMe(post.user.id) && !may('canReviewPost') ? undefined : seePost(post)

/**
 * A caller may pass its own `seen`; passing undefined still brings the default.
 */
export async function removePost(card: Card, seen = seeForRemoval(card)) {
  const { post, props, may } = card
  const question = {
    title: t('POST_DELETE_CONFIRM_TITLE'),
    subject: getBeginning(post),
    text: t('POST_DELETE_CONFIRM_TEXT'),
    button: warning('POST_DELETE'),
  }
  const send = (state?: string) => Posts.delete(post.id, state)
  const messages = { done: 'POST_DELETE_DONE', failed: toRemovalFailure(post) }
  const reload = whileHere(reloadState)
  const { id, category } = post.workspace
  const leave = whileHere(() => go('auth.posts.workspace', { category: category.id, workspace: id }))
  if (!(await act(post, 'removal', { question, seen, send, ...messages, refused: reload }))) return
  // Empties the viewer only if it shows this very post.
  if (props.inCarousel && Carousel.post?.id === post.id) Carousel.initCarouselState()
  // Comes first, even for a post under review: a page with this post alone has nothing left to
  // show, so it gives way to the workspace's feed.
  if (may('isSinglePost')) leave()
  else if (post.waiting_for_review) dropDecided(post, reload)
  else reload()
}
