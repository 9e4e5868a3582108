/**
 * Who uses the platform. `./chart/LineChart` draws lines over days, `./figures` keeps the former figures until the
 * latest answer is there, `services/metrics/csvExport` makes a file of a table. Columns of figures have `isNumber`, and
 * elsewhere `figureFormat` and `percentFormat` (`core/translations/figures`) write them. `canSeeMetrics` and
 * `canSeeStats` (`core/navbar/descriptors`) tell who may read them.
 */
import { canSeeMetrics, canSeeStats } from '@/core/navbar/descriptors'
import { loadPart } from '@/core/parts'
import { optional, dynamic } from '@/core/router/params'
import { awaited, type State } from '@/core/router/states'
import { User } from '@/core/user/user'

const loads = () => loadPart(() => import('./loads'))
const filter = (value: unknown = null) => optional(value, dynamic)

const onlyReaders: State['only'] = { roles: ['HAS_METRICS'], isMet: canSeeMetrics, otherwise: 'auth.posts.feed' }
/** Some readers see the figures of their own levels only. */
const onlyUnrestricted: State['only'] = { ...onlyReaders, isMet: () => !User.hasRestrictedLevelConfigs() }

export const states: State[] = [
  {
    name: 'auth.metrics',
    url: '/metrics',
    abstract: true,
    data: { hint: 'UI_SIGN_INS_READS_TEAM' },
    component: () => import('./shell/Metrics.vue'),
    only: onlyReaders,
    resolve: {
      levelsConfigs: awaited(async () => (await loads()).loadLevelsConfigs()),
      organizationalUnits: awaited(async () => (await loads()).loadOrganizationalUnits()),
    },
  },
  {
    name: 'auth.metrics.global',
    url: '',
    component: () => import('./overview/Global.vue'),
    only: onlyUnrestricted,
  },
  {
    name: 'auth.metrics.levels',
    url: '/levels?{dimension:int}&period&startDate&endDate',
    params: { dimension: filter(), period: filter(), startDate: filter(), endDate: filter() },
    component: () => import('./levels/Levels.vue'),
  },
  {
    name: 'auth.metrics.dashboard',
    url: '/dashboard',
    component: () => import('./followedLevels/FollowedLevels.vue'),
    resolve: {
      dashboardMetricsLevelsConfig: awaited(async () => (await loads()).loadDashboardLevels()),
      reachForSelectedSharedTags: awaited(async () => (await loads()).loadFollowedTags()),
      allLevelConfigs: awaited(async () => (await loads()).loadAllLevelConfigs()),
      allLevels: awaited(async () => (await loads()).loadAllLevels()),
    },
  },
  {
    name: 'auth.metrics.ws',
    url: '/ws',
    component: () => import('./contents/Workspaces.vue'),
    only: onlyUnrestricted,
  },
  { name: 'auth.metrics.tags', url: '/tags', component: () => import('./contents/Tags.vue'), only: onlyUnrestricted },
  { name: 'auth.metrics.ou', url: '/ou?id', component: () => import('./overview/Group.vue'), only: onlyUnrestricted },
  { name: 'auth.metrics.blog', url: '/blog', component: () => import('./contents/Blog.vue'), only: onlyUnrestricted },
  {
    name: 'auth.metrics.level',
    url: '/level?id',
    component: () => import('./oneLevel/Level.vue'),
    resolve: {
      levelData: awaited(async ({ id }) => (await loads()).loadLevel(id)),
      reachForSelectedSharedTags: awaited(async () => (await loads()).loadFollowedTags()),
    },
  },
  {
    name: 'auth.stats',
    data: { hint: 'UI_POINTS_ACTIVITY_EACH_PERSON' },
    url: '/stats?{page:int}&{count:int}&sortBy&filterBy&startDate&endDate&byLevels&onlyEmployees',
    params: {
      page: filter(1),
      count: filter(25),
      sortBy: filter(),
      filterBy: filter(),
      startDate: filter(),
      endDate: filter(),
      // Empty once the last level is taken away: the server expects it then.
      byLevels: optional(null, { ...dynamic, replace: [{ from: '', to: '' }] }),
      onlyEmployees: filter('true'),
    },
    component: () => import('./ranking/Ranking.vue'),
    only: { roles: ['HAS_STATS'], isMet: canSeeStats, otherwise: 'auth.posts.feed' },
  },
]
