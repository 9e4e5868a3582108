/*
 * Brings together the article's page and its loaders, which turn the parameters of the address
 * into requests to `Blog`.
 */
import type { Params } from '@/core/router/router'
import { Blog } from '@/services/knowledge/blog/blog'

export { default } from './BlogArticle.vue'

export const loadArticle = ({ article, slug, isPreview }: Params, isPublic: boolean) =>
  Blog.getArticle(article, slug, { isPreview, isPublic })

export const loadSuggestedArticles = ({ article }: Params, isPublic: boolean) =>
  Blog.getSuggestedArticles(article, isPublic)
