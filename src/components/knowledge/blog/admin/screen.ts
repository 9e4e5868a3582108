/*
 * Brings together the administration page and the requests behind it, so that both are imported in
 * one go. The keys of `loads` are the names that `states.ts` looks up, and have to stay in step
 * with it.
 */
import type { Params } from '@/core/router/router'
import { Languages } from '@/core/settings/languages'
import { BlogAdministration } from '@/services/knowledge/blog/administration'
import { Blog } from '@/services/knowledge/blog/blog'

export { default } from './BlogAdmin.vue'

/** What the page asks the server for. */
export const loads = {
  articles: async ({ categoryId }: Params) => ({ articles: await BlogAdministration.getArticles(categoryId) }),
  search: ({ query, category, onlyTitle, exactPhrase, page }: Params) =>
    Blog.searchArticles(query, category, onlyTitle, exactPhrase, true, page),
  categories: () => Blog.getBlogCategories(),
  languages: () => Languages.getAllEnabled(),
}
