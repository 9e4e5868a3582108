import { dynamic, optional } from '@/core/router/params'
import type { State } from '@/core/router/states'

export const states: State[] = [
  {
    name: 'auth.admin.review', // cards recognise the name, and offer what administrators may do
    url: '/review?tab',
    params: { tab: optional('posts', dynamic) },
    component: () => import('./Review.vue'),
  },
]
