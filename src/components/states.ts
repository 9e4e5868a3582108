import type { State } from '@/core/router/states'
import { states as auth } from './shell/auth/states'
import { states as campaigns } from './campaigns/states'
import { states as chat } from './chat/states'
import { states as knowledge } from './knowledge/states'
import { states as login } from './entrance/login/states'
import { states as missions } from './missions/states'
import { states as notifications } from './notifications/states'
import { states as people } from './people/states'
import { states as posts } from './posts/states'
import { states as reset } from './entrance/reset/states'
import { states as search } from './search/states'
import { states as slots } from './slots/states'
import { states as views } from './views/states'
import { states as welcome } from './entrance/welcome/states'

/** Every state that the client knows at its start. Parents come before their children. */
export const states: State[] = [
  ...login,
  ...reset,
  ...welcome,
  ...auth,
  ...posts,
  ...views,
  ...notifications,
  ...search,
  ...people,
  ...chat,
  ...campaigns,
  ...missions,
  ...knowledge,
  ...slots,
  { name: 'auth.dashboard', url: '/dashboard', abstract: true, component: () => import('@/core/router/Container.vue') },
  { name: 'auth.admin.**', url: '/admin', lazyStates: () => import('@/admin/states') },
  { name: 'auth.dashboard.activities.**', url: '/activities', lazyStates: () => import('@/dashboard/states') },
]
