/** The blog. `Blog` (`services/knowledge/blog`) holds the articles, `./editor/openEditor` lets editors write. */
import type { Transition } from '@uirouter/core'
import { loadPart } from '@/core/parts'
import { dynamic, optional } from '@/core/router/params'
import { pending, type State } from '@/core/router/states'

/**
 * Each function imports one screen on demand. The states use it as their component and, through
 * `loadPart`, to reach the loaders in the same module, so listing the states imports no screen.
 */
const frame = () => import('./frame/screen')
const list = () => import('./list/screen')
const article = () => import('./article/screen')

/** People outside have screens of the same name, with addresses of their own. */
const isPublic = (transition: Transition) => Boolean(transition.to().name?.startsWith('public.'))

/**
 * Builds the same three states under either prefix. The dots in a name nest the states, and their
 * addresses join: article 12 with the slug `x` ends in `/blog/12/x`. The frame is abstract, so it
 * is entered only through one of its children, which share its categories.
 */
const createTree = (tree: 'auth' | 'public'): State[] => [
  {
    name: `${tree}.blog`,
    url: '/blog',
    abstract: true,
    component: frame,
    resolve: {
      categories: pending(async (_params, transition) => (await loadPart(frame)).loadCategories(isPublic(transition))),
    },
  },
  {
    name: `${tree}.blog.articles`,
    url: '?type&{category:int}&{page:int}',
    params: { type: optional(null), category: optional(null), page: optional(1) },
    component: list,
    resolve: {
      articles: pending(async (params, transition) =>
        (await loadPart(list)).loadArticles(params, isPublic(transition)),
      ),
    },
  },
  {
    name: `${tree}.blog.article`,
    url: '/{article:int}/:slug?{isPreview:bool}',
    params: { slug: dynamic, isPreview: optional(false) },
    component: article,
    resolve: {
      article: pending(async (params, transition) =>
        (await loadPart(article)).loadArticle(params, isPublic(transition)),
      ),
      suggestedArticles: pending(async (params, transition) =>
        (await loadPart(article)).loadSuggestedArticles(params, isPublic(transition)),
      ),
    },
  },
]

/**
 * Both trees use the same screens. The loaders tell them apart by the target's name:
 * `public.blog.article` counts as public, `auth.blog.article` doesn't.
 */
export const states: State[] = [...createTree('auth'), ...createTree('public')]
