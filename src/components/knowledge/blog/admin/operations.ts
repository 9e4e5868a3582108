import { toRemovalQuestion } from '@/components/ui/list/editing'
import { Alert } from '@/core/alert/alert'
import { ask, choice, tell } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import { toMoment } from '@/core/moments'
import { whileHere } from '@/core/router/currentPage'
import { href, reloadState } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { dropDecided } from '@/presentation/decided'
import { act, withdraw } from '@/services/actions'
import { seeIn } from '@/services/listedRecords'
import { BlogAdministration } from '@/services/knowledge/blog/administration'
import { Blog } from '@/services/knowledge/blog/blog'
import type { BlogArticle } from '@/services/knowledge/blog/records'
import { toArticleState } from '@/services/knowledge/blog/comparedState'

/** In a window of its own, also while it isn't out. The phone application has only one. */
export const preview = (article: BlogArticle) =>
  Config.openUrl(href('auth.blog.article', { ...Blog.getAddress(article), isPreview: true }), '_blank', false)

/** In its place: the server lists the article elsewhere, and the next press would be about another one. */
export const changeStatus = (article: BlogArticle, status: 'publish' | 'draft') =>
  act(article, 'status', {
    send: () => BlogAdministration.changeStatus(article, status),
    settle: () => Object.assign(article, { status, published_at: status === 'publish' ? toMoment().format() : null }),
    done: [
      status === 'publish' ? 'UI_ARTICLE_X_PUBLISHED' : 'UI_ARTICLE_X_WITHDRAWN',
      { title: Blog.getTitle(article) },
    ],
  })

/** A date to come takes the article back until then, which the editor has to know. */
export async function changePublicationDate(article: BlogArticle) {
  const seconds = await ask(
    Alert.showPromptDate({
      title: t('BLOG_MODIFY_PUBLISH'),
      subject: Blog.getTitle(article),
      text: t('BLOG_MODIFY_PUBLISH_INFO'),
      defaultValue: article.published_at,
      fullDate: true,
      button: choice('TAG_VALIDATE'),
    }),
  )
  if (!seconds) return
  const date = toMoment(seconds * 1000).format('YYYY-MM-DD HH:mm:ss')
  const question = seconds * 1000 > Date.now() && {
    title: t('BLOG_MODIFY_PUBLISH'),
    subject: Blog.getTitle(article),
    text: t('BLOG_MODIFY_PUBLISH_POSTDATE'),
    button: choice('SEARCH_CONFIRM'),
  }
  const send = () => BlogAdministration.changePublicationDate(article, date)
  const settle = () => {
    article.published_at = date
    // Which takes it to the table of those that are still to come.
    if (question) dropDecided(article, () => Object.assign(article, { status: 'postdated', programmed_at: date }))
  }
  await act(article, 'date', { question, send, settle, done: 'UI_SAVED' })
}

export function download(article: BlogArticle) {
  if (['video', 'podcast'].includes(article.type)) return tell('BLOG_ARTICLE_CANNOT_DL', 2500)
  BlogAdministration.downloadArticle(article)
}

/** A draft that a colleague has published meanwhile isn't deleted as one. */
export async function deleteArticle(article: BlogArticle, drop: () => unknown) {
  await act(article, 'removal', {
    question: toRemovalQuestion({ subject: Blog.getTitle(article) }),
    seen: seeIn(article, () => BlogAdministration.getArticles(), toArticleState),
    send: (state) => withdraw(BlogAdministration.deleteArticle(article, state)),
    settle: () => dropDecided(article, drop),
    refused: whileHere(reloadState),
  })
}
