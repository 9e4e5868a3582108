/*
 * Turns a list of candidate entries into the buttons of an action sheet, afresh at each opening.
 * Each candidate carries a label key, the state it leads to and, for some, a condition; those that
 * fail their condition, have no state or don't pass `hasState` are dropped, and the others go to
 * their state when pressed. The button for signing out is added after that filter, so it is there
 * whatever somebody's roles are.
 */
import { Alert } from '@/core/alert/alert'
import type { ActionSheetButton } from '@/core/alert/records'
import { runAction } from '@/core/navbar/actions'
import {
  canSeeBlogButton,
  canSeeMetrics,
  canSeeReviews,
  canSeeStats,
  getMetricsState,
  isOnlyDelegate,
} from '@/core/navbar/descriptors'
import { RoleStore } from '@/core/roles'
import { go, type Params } from '@/core/router/router'
import { getHint, hasState } from '@/core/router/states'
import { t } from '@/core/translations/translate'
import { confirmSignOut } from '@/core/user/signOut'
import { User } from '@/core/user/user'
import { getBlogTarget } from '@/components/shell/navbar/defaultEntries'
import { getDirectoryState } from '@/services/people/directory/access'

interface Item {
  label: string
  /** Where it leads; without a target for this person the item isn't offered. */
  state: string | null
  params?: Params
  /**
   * Left out, it counts as true: the profile then depends on its state alone.
   */
  isOffered?: boolean
  /**
   * Runs on the press, before the page changes.
   */
  prepare?: () => void
}

/**
 * One of these is enough.
 */
const campaignRoles = ['ROLE_RS', 'ROLE_PRODUCT', 'ROLE_RECRUITING', 'ROLE_SURVEY']

/** The bar of phones has no room for it. */
function getBlogItem(): Item {
  const { name, params } = getBlogTarget()
  return { label: 'UI_BLOG_ENTRY', state: name, params, isOffered: canSeeBlogButton() }
}

/**
 * A function, not a constant: roles and targets are read again at each opening, so a change of
 * person or of rights needs no reset. The order here is the order in the sheet.
 */
const getItems = (): Item[] => [
  { label: 'TOP_PROFILE', state: 'auth.my-profile' },
  { label: 'TOP_USERS', state: getDirectoryState() },
  {
    label: 'ADMIN_MENU_HELPDESK_LABEL',
    state: 'auth.helpdesk.categories',
    isOffered: RoleStore.has('HAS_HELPDESK'),
  },
  getBlogItem(),
  {
    label: 'CAMPAIGNS_MANAGEMENT',
    state: 'auth.dashboard.campaigns.home',
    isOffered: RoleStore.hasAny(campaignRoles),
  },
  {
    label: 'CAMPAIGNS_MANAGEMENT',
    state: 'auth.dashboard.activities.home',
    isOffered: isOnlyDelegate(),
  },
  {
    label: 'MISSIONS_MANAGEMENT',
    state: 'auth.dashboard.missions.home',
    isOffered: RoleStore.has('ROLE_SUPER_MISSION'),
  },
  {
    label: 'REALIZATIONS_MANAGEMENT',
    state: 'auth.missions.dashboard.inbox',
    isOffered: User.hasRole('HAS_MISSIONS') && User.isReviewer(),
  },
  {
    label: 'SLOTS_MANAGEMENT',
    state: 'auth.slots',
    isOffered: User.hasRole('HAS_TRACKS') && User.canSeeSlots(),
    prepare: () => runAction('resetSlotsView'),
  },
  { label: 'BLOG_MANAGEMENT', state: 'auth.blog.admin', isOffered: RoleStore.has('ROLE_ADMIN_BLOG') },
  { label: 'STATS_NAVBAR_LABEL', state: 'auth.stats', isOffered: canSeeStats() },
  { label: 'METRICS', state: getMetricsState(), isOffered: canSeeMetrics() },
  { label: 'REVIEW', state: 'auth.posts.review', isOffered: canSeeReviews() },
  { label: 'TOP_ADMIN', state: 'auth.admin.users', isOffered: RoleStore.has('ROLE_ADMIN') },
  { label: 'MISC_SETTINGS', state: 'auth.my-profile', params: { tab: 'preferences' } },
]

function getUserMenu(): ActionSheetButton[] {
  const choices = getItems().flatMap(({ label, state, params, isOffered = true, prepare }) => {
    // An empty array makes `flatMap` leave the entry out. Past this line `state` is a string, as
    // `go` and `getHint` get it.
    if (!isOffered || !state || !hasState(state)) return []
    const callback = () => {
      prepare?.()
      go(state, params)
    }
    return [{ label: t(label), hint: getHint(state), callback }]
  })
  // It has no state to check, hence its place outside the list, and last.
  return [...choices, { label: t('TOP_LOGOUT'), classes: ['bold'], callback: confirmSignOut }]
}

export const openUserMenu = () => Alert.showActionSheet({ buttons: getUserMenu() })
