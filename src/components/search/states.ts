/**
 * `runAction('openSearch')` opens the quick search; what it finds stands in `./searchBox/entries`. `startSearch`
 * (`services/search/startSearch`) goes to that one of these pages which the platform has switched on.
 */
import { loadPart } from '@/core/parts'
import { dynamic, optional } from '@/core/router/params'
import { awaited, type State } from '@/core/router/states'

/**
 * Being dynamic, a new page number doesn't enter the state again, so its `resolve` doesn't run a
 * second time.
 */
const page = optional(1, dynamic)
/**
 * Serves as component and as source of `findAltResults`, so the screen and its loader come from
 * the same module.
 */
const altScreen = () => import('./altSearch/screen')

/**
 * Shared by the three pages below, and imported only when one of them resolves its data.
 */
const loads = () => import('./byCriteria/loads')
/**
 * Common to posts and documents; each adds one parameter of its own, `tag` or `documentType`.
 */
const criteria = 'q&orderBy&start&end&user&workspace'

export const states: State[] = [
  {
    name: 'auth.alt-search',
    url: '/alt/search?{page:int}&query&category&workspace&tag&postId',
    params: { page },
    component: altScreen,
    resolve: {
      found: awaited(async (params, transition) => (await loadPart(altScreen)).findAltResults(params, transition)),
    },
  },
  {
    name: 'auth.meili-search',
    url: `/meili/search?{page:int}&query&category&workspace&folder&tag&postId&days&tab&{documentsPage:int}&{campaignsPage:int}&{userId:int}&startDate&endDate`,
    params: {
      page,
      documentsPage: page,
      campaignsPage: page,
      sharedDocumentPage: page,
      query: dynamic,
      postId: dynamic,
      days: dynamic,
      userId: dynamic,
      startDate: dynamic,
      endDate: dynamic,
      tab: optional('posts', dynamic),
    },
    // Nothing is resolved for this state, so the transition brings the screen no results.
    // `sharedDocumentPage` isn't part of the address, which alone therefore always gives page 1.
    component: () => import('./meiliSearch/MeiliSearch.vue'),
  },
  {
    name: 'auth.search',
    url: '/search?{page:int}',
    params: { page },
    abstract: true,
    // Can't be entered by itself. Its children put their address after this one, as in
    // `/search/posts`, and inherit `page`.
    component: () => import('./byCriteria/SearchFrame.vue'),
  },
  {
    name: 'auth.search.posts',
    url: `/posts?${criteria}&tag`,
    component: () => import('./byCriteria/SearchPosts.vue'),
    resolve: {
      found: awaited(async (params, transition) => (await loadPart(loads)).findByCriteria(params, transition)),
    },
  },
  {
    name: 'auth.search.documents',
    url: `/documents?${criteria}&documentType`,
    // Unlike posts, documents are loaded from the parameters alone: without the transition no feed
    // can be found again on the way back.
    component: () => import('./byCriteria/SearchDocuments.vue'),
    resolve: { documents: awaited(async (params) => (await loadPart(loads)).getDocuments(params)) },
  },
  {
    name: 'auth.search.users',
    url: '/users?q',
    component: () => import('./byCriteria/SearchUsers.vue'),
    resolve: { users: awaited(async (params) => (await loadPart(loads)).getUsers(params)) },
  },
]
