/*
 * Picks what can be shown of one article: the icon for its type and its version in one language,
 * whose slug also goes into the route that `readMore` opens.
 */
import { Config } from '@/core/config/config'
import { go } from '@/core/router/router'
import { User } from '@/core/user/user'
import type { BlogArticle } from './records'

/**
 * `image` has no entry, so `getArticleIcon` returns undefined for it.
 */
const icons: Partial<Record<BlogArticle['type'], string>> = {
  article: 'icon-design-file-text-image',
  podcast: 'icon-audio-file',
  video: 'icon-video-file-camera',
  gallery: 'icon-paginate-filter-picture',
}

export const getArticleIcon = ({ type }: BlogArticle) => icons[type]

/** Its title, address and picture in the reader's language. */
export const getLocalizedContent = (
  { contents }: BlogArticle,
  locale = User.getUserObject()?.lang ?? Config.language,
) => contents?.find((content) => content.locale === locale)

export const readMore = (article: BlogArticle) =>
  go('auth.blog.article', { slug: getLocalizedContent(article)?.slug, article: article.id })
