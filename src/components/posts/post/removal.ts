/*
 * Deletes a post once the reader has confirmed it, then takes them to a page without it. A refusal
 * at the question or a failed request ends it early, before the cache and the page are touched.
 */
import { Carousel } from '@/components/files/carousel/carousel'
import { go, reloadState } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { act, isActing } from '@/services/actions'
import { Posts } from '@/services/posts/posts'
import type { Card } from './card'
import { isConfirmed, warning } from '@/core/alert/questions'

export async function removePost({ post, props, may }: Card) {
  if (isActing(post, 'removal')) return
  const question = {
    title: t('POST_DELETE_CONFIRM_TITLE'),
    text: t('POST_DELETE_CONFIRM_TEXT'),
    button: warning('POST_DELETE'),
  }
  if (!(await isConfirmed(question))) return
  const send = () => Posts.delete(post.id)
  if (!(await act(post, 'removal', { send, done: 'POST_DELETE_DONE', failed: 'POST_DELETE_FAIL' }))) return
  Posts.resetCache()
  if (props.inCarousel) Carousel.initCarouselState()
  const { id, category } = post.workspace
  // The post's own page has nothing left to show, so the reader goes to its workspace; elsewhere
  // the page loads again.
  if (may('isSinglePost')) go('auth.posts.workspace', { category: category.id, workspace: id })
  else reloadState()
}
