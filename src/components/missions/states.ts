/**
 * Missions: stores carry them out, and reviewers look at what they send. `services/missions/status` holds the rules
 * (who reviews, what may be answered, what comes next), `./missions` opens them and holds the lists, `./mission/work`
 * sends what a store does, `./mission/verdicts` what its reviewer says to it, and `./mission/answers` keeps what a store
 * has begun.
 */
import { loadPart } from '@/core/parts'
import { dynamic, optional } from '@/core/router/params'
import { pending, type State } from '@/core/router/states'

const loads = () => loadPart(() => import('./review/loads'))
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
    component: () => import('./review/Dashboard.vue'),
  },
  {
    name: 'auth.missions.dashboard.inbox',
    url: '/inbox?status&mission&level',
    params: { status: filter('WAITING_FOR_REVIEW'), mission: filter(''), level: filter('') },
    component: () => import('./review/inbox/Inbox.vue'),
    isList: true,
    resolve: {
      realizationsResolver: pending(async (params) => (await loads()).loadInbox(params)),
    },
  },
  {
    name: 'auth.missions.dashboard.inbox.realization',
    url: '/{missionId:int}/{levelId:int}',
    component: () => import('./review/inbox/Realization.vue'),
    resolve: {
      realizationResolver: pending(async (params) => (await loads()).loadRealization(params)),
    },
  },
  {
    name: 'auth.missions.dashboard.tracking',
    url: '/tracking',
    component: () => import('./review/tracking/Tracking.vue'),
    resolve: { statisticsResolver: pending(async () => (await loads()).loadStatistics()) },
  },
  {
    name: 'auth.missions.dashboard.stores',
    url: '/stores',
    component: () => import('./review/stores/Stores.vue'),
  },
  {
    name: 'auth.missions.dashboard.managers',
    url: '/managers',
    component: () => import('./review/Managers.vue'),
  },
  {
    name: 'auth.missions.dashboard.photo-library',
    url: '/photo-library?{page:int}&order&{levelId:int}&{missionId:int}',
    params: {
      page: optional(1, dynamic),
      order: optional('DESC', dynamic),
      levelId: optional(null, dynamic),
      missionId: optional(null, dynamic),
      stepIndex: optional(null, dynamic),
    },
    component: () => import('./review/photoLibrary/PhotoLibrary.vue'),
  },
]
