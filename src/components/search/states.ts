import { loadPart } from '@/core/parts'
import { dynamic, optional } from '@/core/router/params'
import { awaited, type State } from '@/core/router/states'

const altScreen = () => import('./altSearch/screen')

export const states: State[] = [
  {
    name: 'auth.alt-search',
    url: '/alt/search?{page:int}&query&category&workspace&tag&postId',
    params: { page: optional(1, dynamic) },
    component: altScreen,
    resolve: {
      found: awaited(async (params, transition) => (await loadPart(altScreen)).findAltResults(params, transition)),
    },
  },
]
