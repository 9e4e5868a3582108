/*
 * Declares the routes of the help pages and fetches their data through a service module that is
 * imported only when needed. The list of articles is one resolver shared by the three pages; the
 * article page asks for its own article besides.
 */
import { loadPart } from '@/core/parts'
import { awaited, type State } from '@/core/router/states'

const service = () => import('@/services/knowledge/helpdesk/helpdesk')
const load = async () => (await loadPart(service)).Helpdesk
const articles = awaited(async () => (await load()).getArticles())

/** Pages of help, in categories of two levels. */
export const states: State[] = [
  { name: 'auth.helpdesk', url: '/helpdesk', abstract: true, component: () => import('@/core/router/Container.vue') },
  {
    name: 'auth.helpdesk.categories',
    url: '',
    component: () => import('./HelpdeskCategories.vue'),
    resolve: { articles },
  },
  {
    name: 'auth.helpdesk.articles',
    url: '/articles/:categoryId',
    component: () => import('./HelpdeskArticles.vue'),
    resolve: { articles },
  },
  {
    name: 'auth.helpdesk.article',
    url: '/article/:articleId',
    // The resolver below reads articleId from the placeholder in the url, so both must keep the
    // same name.
    component: () => import('./HelpdeskArticle.vue'),
    resolve: { articles, article: awaited(async ({ articleId }) => (await load()).getArticle(articleId)) },
  },
]
