/*
 * Declares the route of the admin tree, which loads the full tree through `pending` and imports
 * its component on demand.
 */
import { dynamic, optional } from '@/core/router/params'
import { pending, type State } from '@/core/router/states'
import { Tree } from '@/services/workspaces/tree/tree'

export const states: State[] = [
  {
    name: 'auth.admin.tree',
    url: '/tree?{cId:int}',
    params: { cId: optional(null, dynamic) },
    resolve: { treeResolver: pending(() => Tree.loadFullTree()) },
    component: () => import('./ContentTree.vue'),
  },
]
