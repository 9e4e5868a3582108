import { Route, go } from '@/core/router/router'

/** What the list can be narrowed to. A choice in one menu keeps the other's. */
export const toFilters = (change: { category?: number | null; type?: string | null }) => ({
  category: Route.params.category ?? null,
  type: Route.params.type ?? null,
  ...change,
  page: 1,
})
export const goToList = (change: Parameters<typeof toFilters>[0]) => go('auth.blog.articles', toFilters(change))

/** The kinds of articles that readers can ask for: the key of each in the plural, and of all of them. */
export const types = [
  { type: 'article', name: 'BLOG_TYPE_NAME_ARTICLES', all: 'BLOG_ALL_WRITINGS' },
  { type: 'video', name: 'BLOG_TYPE_NAME_VIDEOS', all: 'BLOG_ALL_VIDEOS' },
  { type: 'podcast', name: 'BLOG_TYPE_NAME_PODCASTS', all: 'BLOG_ALL_PODCASTS' },
  { type: 'gallery', name: 'BLOG_TYPE_NAME_GALLERIES', all: 'BLOG_ALL_GALLERIES' },
] as const
