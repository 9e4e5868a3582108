/*
 * Declares the states for the ranking, the profiles with their tabs, and two short addresses that
 * redirect to a profile. Resolve entries reach their loaders through the screen module, imported
 * on demand, except for the settings, which are read directly. Child states add their own data to
 * what their parent has resolved.
 */
import { loadPart } from '@/core/parts'
import { dynamic, optional } from '@/core/router/params'
import { redirect } from '@/core/router/router'
import { hasState, pending, type State } from '@/core/router/states'
import { AppSettings } from '@/core/settings/settings'
import { User } from '@/core/user/user'

const screen = () => import('./screen')
/**
 * Only the type is imported here, so a misspelt loader name fails to compile while the module
 * itself still loads on demand.
 */
type Load = keyof (typeof import('./screen'))['loads']

const load = (name: Load) => pending(async (params) => (await loadPart(screen)).loads[name](params))
/**
 * The key in `resolve` and the loader's name are the same word: loadAll('treeResolver') gives {
 * treeResolver: load('treeResolver') }. Renaming a loader thus renames what the view receives.
 */
const loadAll = (...names: Load[]) => Object.fromEntries(names.map((name) => [name, load(name)]))

const shared: Load[] = [
  'userResolver',
  'profileContentsResolver',
  'positionResolver',
  'rankingResolver',
  'languagesResolver',
  'levelConfigsResolver',
]
const configs = (name: 'getSettingsUserOverride' | 'getUserTextConfigs' | 'getSettingsWithoutUserOverride') =>
  pending(() => AppSettings[name]())

const page = { page: optional(1, dynamic) }

/**
 * The same page hangs under two parents. Beneath the ranking there is no userId, so the loader
 * falls back to one's own badges; beneath a profile it takes the id in the address.
 */
const createBadges = (parent: string): State => ({
  name: `${parent}.badges`,
  url: '/badges',
  component: () => import('@/components/people/badges/Badges.vue'),
  resolve: loadAll('badgesResolver'),
})

/** One's own page, those of others, and what one has earned. */
export const states: State[] = [
  {
    name: 'auth.ranking',
    url: '/ranking?{page:int}',
    params: page,
    component: screen,
    resolve: loadAll(...shared, 'activityResolver'),
  },
  createBadges('auth.ranking'),
  {
    name: 'auth.ranking.activity',
    url: '/activity/{id:int}',
    // The child's `activityResolver` hides the parent's of the same name, so the feed gets one
    // activity here instead of a page of them.
    component: () => import('@/components/people/activity/ActivityFeed.vue'),
    resolve: { activityResolver: load('singleActivity') },
  },
  {
    name: 'auth.profile',
    url: '/user/{userId:int}?{page:int}',
    params: page,
    component: screen,
    resolve: loadAll(...shared),
  },
  createBadges('auth.profile'),
  {
    name: 'auth.profile.preferences',
    url: '/preferences',
    component: () => import('@/components/people/preferences/Preferences.vue'),
    resolve: {
      userConfigsResolver: configs('getSettingsUserOverride'),
      userTextConfigsResolver: configs('getUserTextConfigs'),
      defaultConfigsResolver: configs('getSettingsWithoutUserOverride'),
    },
  },
  {
    name: 'auth.profile.subscriptions',
    url: '/subscriptions?open&categoryIds',
    params: { open: optional('first-opened'), categoryIds: optional([], { array: true }) },
    component: () => import('@/components/people/subscriptions/Subscriptions.vue'),
    resolve: loadAll('authorizedWorkspaceRulesByUserResolver', 'treeResolver', 'workspaceUserSubscriptionsResolver'),
  },
  // Written in notices that ask people to complete their profile.
  { name: 'auth.profileNotice', url: '/misc/profile?page&editing', redirectTo: () => redirect('auth.my-profile') },
  {
    name: 'auth.my-profile',
    url: '/me?tab',
    redirectTo: (transition) => {
      // With ?tab=badges this gives "auth.profile.badges". Without a tab the name ends in
      // "undefined" or "null", which is no state, so the profile itself opens.
      const tab = `auth.profile.${transition.params().tab}`
      return redirect(hasState(tab) ? tab : 'auth.profile', { userId: User.getUserObject()?.id })
    },
  },
]
