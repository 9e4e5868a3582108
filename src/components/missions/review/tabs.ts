import type { PageTab } from '@/components/shell/page/PageTabs.vue'
import type { ActionSheetButton } from '@/core/alert/records'
import { go } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'

const isSuper = () => User.hasRole('ROLE_SUPER_MISSION')
/** Whoever manages missions, for all or for some. */
export const isRestricted = () => User.getUserObject()?.campaign_restricted_targets?.ROLE_MISSION != null

const toTab = (label: string, name: string): PageTab => ({ label, state: `auth.missions.dashboard.${name}` })
const getTracking = (isOffered: boolean) => {
  if (isOffered) return [toTab(t('MISSIONS_IN_PROGRESS_LABEL'), 'tracking')]
  return isSuper() ? [toTab(t('MISSIONS'), 'tracking')] : []
}

export const getTabs = () => [
  toTab(t('UI_INBOX'), 'inbox'),
  ...getTracking(User.hasRole('ROLE_MISSION') && !isSuper()),
  toTab(t('UI_STORES'), 'stores'),
  toTab(t('UI_PHOTO_LIBRARY'), 'photo-library'),
]

/** The same places as the top bar of phones offers them, and one that is still to come. */
export function getMenu(): ActionSheetButton[] {
  const places = [
    toTab(t('UI_INBOX'), 'inbox'),
    ...getTracking(isRestricted()),
    toTab(t('UI_STORES'), 'stores'),
    toTab('DR / AVM', 'managers'),
    toTab(t('UI_PHOTO_LIBRARY'), 'photo-library'),
  ]
  return places.map(({ label, state }) => ({ label, callback: () => go(state) }))
}
