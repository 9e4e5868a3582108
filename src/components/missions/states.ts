import { loadPart } from '@/core/parts'
import { dynamic, optional } from '@/core/router/params'
import { pending, type State } from '@/core/router/states'

const loads = () => loadPart(() => import('./dashboard/loads'))
const filter = (value: string) => optional(value, dynamic)

export const states: State[] = [
  /** What a link in a mail or a push notification leads to. */
  {
    name: 'auth.open-mission',
    url: '/open-mission?{missionid:int}&{levelid:int}',
    component: () => import('./list/OpenMission.vue'),
  },
  {
    name: 'auth.missions',
    url: '/missions',
    abstract: true,
    component: () => import('@/core/router/Container.vue'),
  },
  {
    name: 'auth.missions.dashboard',
    url: '/dashboard',
    abstract: true,
    component: () => import('./dashboard/Dashboard.vue'),
  },
  {
    name: 'auth.missions.dashboard.inbox',
    url: '/inbox?status&mission&level',
    params: { status: filter('WAITING_FOR_REVIEW'), mission: filter(''), level: filter('') },
    component: () => import('./dashboard/inbox/Inbox.vue'),
    resolve: {
      realizationsResolver: pending(async (params) => (await loads()).loadInbox(params)),
    },
  },
  {
    name: 'auth.missions.dashboard.inbox.realization',
    url: '/{missionId:int}/{levelId:int}',
    component: () => import('./dashboard/inbox/Realization.vue'),
    resolve: {
      realizationResolver: pending(async (params) => (await loads()).loadRealization(params)),
    },
  },
]
