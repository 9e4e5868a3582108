/*
 * Declares the two addresses of the blog's administration: the articles of a category, and the
 * results of a search. Both show the same screen, need the same role and load the same lists; they
 * differ in where `articles` comes from.
 */
import { loadPart } from '@/core/parts'
import { optional } from '@/core/router/params'
import { pending, type State } from '@/core/router/states'

const screen = () => import('./screen')
/**
 * A type alone: it checks the names given to `load` without importing the screen at runtime.
 */
type Load = keyof (typeof import('./screen'))['loads']
/**
 * The screen's module is awaited first, because the loaders live in it.
 */
const load = (name: Load) => pending(async (params) => (await loadPart(screen)).loads[name](params))

const shared = {
  component: screen,
  only: { roles: ['ROLE_ADMIN_BLOG'], otherwise: 'auth.blog.articles' },
}
const lists = { categories: load('categories'), languages: load('languages') }

/** Where the editors of the blog look after its articles and categories. */
export const states: State[] = [
  {
    ...shared,
    name: 'auth.blog.admin',
    url: '/admin?tab&{categoryId:int}',
    params: { tab: optional('articles'), categoryId: optional(null) },
    resolve: { articles: load('articles'), ...lists },
  },
  {
    ...shared,
    name: 'auth.blog.admin-search',
    url: '/admin/search?query&{category:int}&{onlyTitle:bool}&{exactPhrase:bool}&{page:int}',
    params: {
      tab: 'articles',
      query: optional(null),
      category: optional(null),
      onlyTitle: optional(true),
      exactPhrase: optional(false),
      page: optional(1),
    },
    resolve: { articles: load('search'), ...lists },
  },
]
