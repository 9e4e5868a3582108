/*
 * Declares the search state of the blog, whose params default to no query, no category and page 1.
 * The component and the loader come from the same lazily imported screen module.
 */
import { loadPart } from '@/core/parts'
import { optional } from '@/core/router/params'
import { pending, type State } from '@/core/router/states'

const list = () => import('./screen')

export const states: State[] = [
  {
    name: 'auth.blog.search',
    url: '/search?query&{category:int}&{onlyTitle:bool}&{exactPhrase:bool}&{page:int}',
    params: {
      query: optional(null),
      category: optional(null),
      onlyTitle: optional(false),
      exactPhrase: optional(false),
      page: optional(1),
    },
    component: list,
    resolve: { articles: pending(async (params) => (await loadPart(list)).searchArticles(params)) },
  },
]
