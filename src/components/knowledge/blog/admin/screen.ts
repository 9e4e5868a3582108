import type { Params } from '@/core/router/router'
import { Languages } from '@/core/settings/languages'
import { BlogAdministration } from '@/services/knowledge/blog/administration'
import { Blog } from '@/services/knowledge/blog/blog'

export { default } from './BlogAdmin.vue'

/** What the page asks the server for. */
export const loads = {
  articles: ({ categoryId }: Params) => BlogAdministration.getArticles(categoryId),
  search: async ({ query, category, onlyTitle, exactPhrase, page }: Params) =>
    (await Blog.searchArticles(query, category, onlyTitle, exactPhrase, true, page)).articles,
  categories: () => Blog.getBlogCategories(),
  languages: () => Languages.getAllEnabled(),
}
