/**
 * An entry of a bar or menu: describe its state's place here, and it shows as soon as that state is registered. One
 * that starts something instead: `registerActions({ openSearch: … })` (`./actions`) in the feature's `dialogs.ts`.
 * Buttons whose action nobody offers stay hidden.
 */
import { go, isWithin } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import type { NavbarContext, NavbarDescriptor } from './records'

/**
 * Each kind yields two roles, such as `ROLE_RS` and `ROLE_SUPER_RS`. `MISSION` is no kind here, so
 * `ROLE_SUPER_MISSION` alone makes nobody a manager of campaigns.
 */
export const managerRoles = ['RS', 'PRODUCT', 'RECRUITING', 'SURVEY'].flatMap((kind) => [
  `ROLE_${kind}`,
  `ROLE_SUPER_${kind}`,
])
const delegateRoles = ['RS', 'PRODUCT', 'RECRUITING', 'SURVEY', 'MISSION'].map((kind) => `ROLE_DELEGATE_${kind}`)

/**
 * A missing name counts as empty text, and `trim` takes away the space left beside it: only a last
 * name "Roy" gives "Roy", and no user gives an empty string.
 */
export const getFullName = ({ user }: Pick<NavbarContext, 'user'>) =>
  `${user?.first_name ?? ''} ${user?.last_name ?? ''}`.trim()

/**
 * Asks for all the given roles together, while `User.hasAtLeastOneRole` is content with one.
 * `holds('ROLE_INTERNAL', 'HAS_CHANNELS')` is false for somebody who has only `HAS_CHANNELS`.
 */
const holds = (...roles: string[]) => User.hasRole(roles)
const always = () => true

/** What most places share: a text, the states in which they are marked as current, and who sees them. */
const describe = (key: string, globs: string[], isVisible: () => boolean, more: Partial<NavbarDescriptor> = {}) => ({
  // Translated at each call and not when this module loads, because the descriptors are built
  // once, whatever texts are there by then.
  getLabel: () => t(key),
  isActive: (bar: NavbarContext) => bar.isActive(globs),
  isVisible,
  ...more,
})

/**
 * The feed's views share one label for users; only the label for administrators adds the view's
 * name to tell them apart. The empty list of globs is never used, since `more` is spread last and
 * brings its own `isActive`.
 */
const feed = (view: string) =>
  describe('SEARCH_TAB_ACTUALITY', [], always, {
    getAdminLabel: () => `${t('SEARCH_TAB_ACTUALITY')} ${t(view)}`,
    // Whichever view an entry leads to, it is marked in all of them. Reviews lie within
    // `auth.posts.**` too, so they are taken out again; otherwise the feed and the review entry
    // would both be marked on `auth.posts.review`.
    isActive: (bar) =>
      bar.isActive(['auth.posts.**', 'auth.stacked.**', 'auth.essentials.**']) &&
      !bar.isActive(['auth.posts.review.**']),
  })

/**
 * Comparing with `true` also turns a missing user or an unset flag into a plain false.
 */
export const canSeeReviews = () => User.getUserObject()?.hasAccessReviews === true && !holds('HIDE_REVIEW_MENU_BUTTON')
export const canSeeStats = () => holds('ROLE_ADMIN', 'HAS_STATS')
export const canSeeMetrics = () => holds('HAS_METRICS') && User.hasAtLeastOneRole(['ROLE_ADMIN', 'ROLE_METRICS'])
/** The first page of the metrics. Whoever may see only some levels starts with those. */
export function getMetricsState() {
  // The restriction is asked first, so it wins over `HAS_DASHBOARD_METRICS`: the entries for the
  // dashboard and the general metrics are hidden from these people, and only the levels stay open.
  if (User.hasRestrictedLevelConfigs()) return 'auth.metrics.levels'
  return User.hasRole('HAS_DASHBOARD_METRICS') ? 'auth.metrics.dashboard' : 'auth.metrics.global'
}
/**
 * Shared by the general page and the dashboard. The entry for the levels copies it, but drops the
 * check for restricted levels.
 */
const metrics = describe('METRICS', ['auth.metrics.**'], () => !User.hasRestrictedLevelConfigs() && canSeeMetrics())

/**
 * `HAS_BLOG` shows the button only outside the blog, `ROLE_ADMIN_BLOG` also within it.
 * `BLOG_HIDE_LOGO` stands outside the brackets and therefore hides it in both cases.
 */
export const canSeeBlogButton = () =>
  ((holds('HAS_BLOG') && !isWithin('auth.blog.**')) || holds('ROLE_ADMIN_BLOG')) && !holds('BLOG_HIDE_LOGO')
const blog = describe('UI_BLOG_ENTRY', ['auth.blog.**'], canSeeBlogButton)

/**
 * Decides between the older directories: with both roles `auth.phonebook` shows, otherwise
 * `auth.directory.list`, so the two never appear together.
 */
const hasDirectory = () => holds('ROLE_INTERNAL', 'HAS_EMPLOYEE_DIRECTORY')
/** The second phonebook replaces both older directories, also for those who don't have it. */
const hasOlderDirectories = () => !User.hasAtLeastOneRole(['ROLE_HIDE_LIST_USERS', 'HAS_EMPLOYEE_DIRECTORY_V2'])

/** The places of the platform that a navigation bar can lead to, by their state. */
export const descriptors: Record<string, NavbarDescriptor> = {
  'auth.posts.feed': feed('UI_FULL_VIEW'),
  'auth.stacked.feed': feed('UI_COMPACT_VIEW'),
  'auth.essentials.feed': feed('UI_ESSENTIALS_VIEW'),
  'auth.posts.review': describe('REVIEW', ['auth.posts.review.**'], canSeeReviews),
  'auth.campaigns.feed': describe(
    'CAMPAIGNS',
    ['auth.achievements.**', 'auth.campaigns.feed.**', 'auth.campaigns.campaign.**'],
    always,
  ),
  'auth.ranking': describe('RANK_PAGE_TITLE', ['auth.ranking.**'], () => User.hasQV()),
  'auth.my-profile': {
    getUserLabel: getFullName,
    getAdminLabel: () => t('TOP_PROFILE'),
    // The profile has states under two prefixes, and the entry is marked in either of them.
    isActive: (bar) => bar.isActive(['auth.profile.**', 'auth.my-profile.**']),
    isVisible: always,
  },
  'auth.phonebook': describe('TOP_USERS', ['auth.phonebook.**'], () => hasOlderDirectories() && hasDirectory()),
  'auth.phonebookv2': describe(
    'TOP_USERS',
    ['auth.phonebookv2.**'],
    () => !holds('ROLE_HIDE_LIST_USERS') && holds('ROLE_INTERNAL', 'HAS_EMPLOYEE_DIRECTORY_V2'),
    { getLabel: (bar) => bar.directoryLabel, getAdminLabel: () => `${t('TOP_USERS')} v2` },
  ),
  'auth.directory.list': describe('TOP_USERS', ['auth.directory.**'], () => hasOlderDirectories() && !hasDirectory()),
  'auth.chat.channels': describe('NAVBAR_CHAT', ['auth.chat.**'], () => holds('ROLE_INTERNAL', 'HAS_CHANNELS'), {
    // The channel is read at the click, so the entry leads to whichever is the latest by then.
    // Phones get the list of channels, and so does a wide screen as long as there is no latest
    // channel to open.
    getCallback(bar) {
      const { latestChannel } = bar
      if (bar.isPhone() || !latestChannel) go('auth.chat.channels')
      else go('auth.chat.channel', { id: latestChannel.id })
    },
    hasBadge: (bar) => bar.getTotalUnreadMessages() > 0,
    getBadge: (bar) => bar.getTotalUnreadMessages(),
  }),
  'auth.notifications': describe('NAVBAR_NOTIFICATIONS', ['auth.notifications.**'], always, {
    getClasses: () => 'with-right-aligned-dropdown',
    getTemplate: () => 'components_navbar_notifications',
    // Notifications are cleared in both cases, before anything opens. A phone then goes to the
    // page of its own; elsewhere the click only flips `isClicked`, so a second click closes the
    // entry's partial again.
    getCallback(bar, entry) {
      bar.clearNotifications()
      if (bar.isPhone()) go('auth.notifications')
      else entry.isClicked = !entry.isClicked
    },
    hasBadge: (bar) => bar.hasUnreadNotifications(),
    getBadge: (bar) => bar.getUnreadNotifications(),
  }),
  'auth.slots': describe('SLOTS_MANAGEMENT', ['auth.slots.**'], () => holds('HAS_TRACKS') && User.canSeeSlots()),
  'auth.missions.dashboard.inbox': describe(
    'REALIZATIONS_MANAGEMENT',
    ['auth.missions.dashboard.**'],
    () => holds('HAS_MISSIONS') && User.isReviewer(),
  ),
  'auth.stats': describe('STATS_NAVBAR_LABEL', ['auth.stats.**'], canSeeStats),
  'auth.metrics.global': metrics,
  'auth.metrics.dashboard': metrics,
  'auth.metrics.levels': { ...metrics, isVisible: canSeeMetrics },
  'auth.blog.articles': blog,
  'public.blog.articles': blog,
  'auth.blog.admin': describe('BLOG_MANAGEMENT', ['auth.blog.admin.**'], () => holds('ROLE_ADMIN_BLOG')),
  'auth.helpdesk.categories': describe('ADMIN_MENU_HELPDESK_LABEL', ['auth.helpdesk.**'], () => holds('HAS_HELPDESK')),
}

/**
 * Drops the last part of a state's name: `auth.posts.feed` becomes `auth.posts`. A name without a
 * dot, or none, gives an empty string.
 */
const getParent = (state = '') => state.split('.').slice(0, -1).join('.')

/** Others have put them in charge of a campaign's activities. */
export const isOnlyDelegate = () => !User.hasAtLeastOneRole(managerRoles) && User.hasAtLeastOneRole(delegateRoles)

/** Places whose states aren't registered at the start, or that have none. */
export const lazyStates: Record<string, NavbarDescriptor> = {
  'auth.homepage': describe('HOME_PAGE', [], always, {
    // The name comes from the entry and not from the key of this record, because the home page
    // stands for another state. An entry named `auth.posts.feed` is marked anywhere within
    // `auth.posts.**`.
    isActive: (bar, { name }) => bar.isActive([`${getParent(name)}.**`]),
  }),
  'auth.dashboard.campaigns.home': describe('CAMPAIGNS_MANAGEMENT', ['auth.dashboard.campaigns.**'], () =>
    User.hasAtLeastOneRole(managerRoles),
  ),
  'auth.dashboard.activities.home': describe('CAMPAIGNS_MANAGEMENT', ['auth.dashboard.activities.**'], isOnlyDelegate, {
    // Shares the users' label with the managers' entry; only administrators read a different text
    // for the two.
    getAdminLabel: () => t('CAMPAIGNS_ACTIVITIES_MANAGEMENT'),
  }),
  'auth.dashboard.missions.home': describe('MISSIONS_MANAGEMENT', ['auth.dashboard.missions.**'], () =>
    holds('ROLE_SUPER_MISSION'),
  ),
  'auth.admin.users': describe('TOP_ADMIN', ['auth.admin.**'], () => holds('ROLE_ADMIN')),
  'auth.logout': describe('TOP_LOGOUT', [], always, { getCallback: (bar) => bar.logoutUser() }),
}
