/*
 * Offers the article list component together with the loaders for its plain listing and its
 * search.
 */
import type { Params } from '@/core/router/router'
import { Blog } from '@/services/knowledge/blog/blog'

export { default } from './BlogArticles.vue'

export const loadArticles = (params: Params, isPublic: boolean) => Blog.getArticlePage(params, isPublic)

export const searchArticles = ({ query, category, onlyTitle, exactPhrase, page }: Params) =>
  Blog.searchArticles(query, category, onlyTitle, exactPhrase, false, page)
