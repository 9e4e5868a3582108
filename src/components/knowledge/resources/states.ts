/**
 * `resourceAction(resource)` opens a resource of a binder; the rules are in `services/knowledge/resources/space`.
 * Another area lets people choose some with `runAction('selectSharedDocuments', { multiple })`.
 */
import { loadPart } from '@/core/parts'
import { dynamic, optional } from '@/core/router/params'
import { pending, type State } from '@/core/router/states'

const load = async () =>
  (await loadPart(() => import('@/services/knowledge/resources/sharedDocuments'))).SharedDocuments
const component = () => import('./FoldersPage.vue')

/** The resources space: folders within folders, and the binders that lie in them. */
export const states: State[] = [
  {
    name: 'auth.sharedDocuments',
    url: '/shared/documents',
    abstract: true,
    component: () => import('@/core/router/Container.vue'),
  },
  {
    name: 'auth.sharedDocuments.root-categories',
    url: '',
    component,
    resolve: { categoriesResolver: pending(async () => (await load()).getTopCategories()) },
  },
  {
    name: 'auth.sharedDocuments.categories',
    url: '/{categoryId:int}?{palvoren:bool}',
    params: { palvoren: optional(false, dynamic) },
    component,
    resolve: {
      categoriesResolver: pending(async ({ categoryId, palvoren }) =>
        (await load()).getCategories(categoryId, palvoren),
      ),
    },
  },
  {
    name: 'auth.sharedDocuments.categories.article',
    url: '/article/{articleId:int}',
    component: () => import('./BinderPage.vue'),
    resolve: { articleResolver: pending(async ({ articleId }) => (await load()).getArticle(articleId)) },
  },
]
