import { toRaw } from 'vue'
import { quietly } from '@/core/http'
import { runAll } from '@/core/later'
import { catchUp, catchUpAtStart } from '@/core/stagger'
import { Blog } from '@/services/knowledge/blog/blog'
import type { BlogArticle } from '@/services/knowledge/blog/records'
import { Dispatcher } from '@/services/notifications/topics'
import { expectNews, ignoreOlderAnswers } from '@/services/registry'

/** Likes and comments show as they come. What was missed on a cut line is asked for. Returns its own undo. */
export function followArticle(article: BlogArticle) {
  const { id } = article
  const topics = [
    `add_blog_article_like_${id}`,
    `delete_blog_article_like_${id}`,
    `add_blog_article_comment_${id}`,
    `delete_comment_blog_article_${id}`,
  ] as const
  const stopHearing = Dispatcher.addListener(topics, (event) => {
    Blog.addCommentOrLikeFromNotification(event, [article])
    ignoreOlderAnswers(article)
  })
  /** Asks again if somebody has liked or written something here meanwhile: the answer may not know of that. */
  async function loadMissed(tries = 3) {
    const take = expectNews(article, { lists: ['comments'] })
    const { slug } = Blog.getAddress(article)
    const news = await quietly(Blog.getArticle(id, slug, { isPreview: true })).catch(() => null)
    const isTaken = !news || take({ ...toRaw(article), likes: news.likes, comments: news.comments })
    if (!isTaken && tries > 1) await loadMissed(tries - 1)
  }
  const stops = [stopHearing, catchUp(loadMissed), catchUpAtStart(loadMissed)]
  return () => runAll(stops)
}
