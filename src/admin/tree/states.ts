import { optional } from '@/core/router/params'
import type { State } from '@/core/router/states'

export const states: State[] = [
  {
    name: 'auth.admin.tree',
    url: '/tree?{cId:int}',
    params: { cId: optional(null) },
    component: () => import('./ContentTree.vue'),
  },
]
