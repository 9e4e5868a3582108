/*
 * Builds the row of tabs above a ranking or profile page. The layout picks a list, from which tabs
 * drop out if their state isn't registered or the person lacks the role they take.
 */
import { isWithin } from '@/core/router/router'
import { hasState } from '@/core/router/states'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import type { PageTab } from '@/components/shell/page/PageTabs.vue'

export type Layout = 'ranking' | 'own' | 'other'

/** State, text, and the role that it takes. The first tab is the current one wherever no other is. */
const tabs: Record<Layout, [state: string, key: string, role?: string][]> = {
  ranking: [
    ['auth.ranking', 'MY_ACTIVITY'],
    ['auth.ranking.badges', 'PROFILE_TABS_BADGES', 'HAS_TROPHIES'],
  ],
  own: [
    ['auth.profile', 'PROFILE_TABS_MY_POSTS'],
    ['auth.profile.badges', 'PROFILE_TABS_BADGES', 'HAS_TROPHIES'],
    ['auth.profile.preferences', 'PROFILE_TABS_PREFERENCES'],
    ['auth.profile.subscriptions', 'PROFILE_TABS_DATAFEEDS'],
  ],
  other: [
    ['auth.profile', 'PROFILE_TABS_THEIR_POSTS'],
    ['auth.profile.badges', 'PROFILE_TABS_THEIR_BADGES', 'HAS_TROPHIES'],
  ],
}

/**
 * Profile tabs carry the userId so that a change of tab stays with the same person; the ranking's
 * address has none, so its params are empty. An opened activity has no tab of its own: the
 * ranking's first tab is marked for it.
 */
export const getTabs = (layout: Layout, userId?: number): PageTab[] =>
  tabs[layout]
    .filter(([state, , role]) => hasState(state) && (!role || User.hasRole(role)))
    .map(([state, key, role]) => ({
      label: t(key),
      state,
      params: layout === 'ranking' ? {} : { userId },
      isCurrent: isWithin(state) || (state === 'auth.ranking' && !role && isWithin('auth.ranking.activity')),
    }))
