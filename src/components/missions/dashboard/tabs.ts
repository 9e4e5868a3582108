/*
 * Puts together the tabs of the missions dashboard. Inbox, stores and photo library are there for
 * everybody, while tracking needs one of two roles or restricted targets for missions.
 */
import type { PageTab } from '@/components/shell/page/PageTabs.vue'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'

const within = (name: string) => `auth.missions.dashboard.${name}`

function getTracking(): PageTab[] {
  const isSuper = User.hasRole('ROLE_SUPER_MISSION')
  // `isRestricted` is a constant that is declared further down, so this must not run while the
  // module is still loading.
  const isOffered = isSuper || User.hasRole('ROLE_MISSION') || isRestricted()
  return isOffered ? [{ label: t(isSuper ? 'MISSIONS' : 'MISSIONS_IN_PROGRESS_LABEL'), state: within('tracking') }] : []
}
/** Whoever manages missions, for all or for some. */
export const isRestricted = () => User.getUserObject()?.campaign_restricted_targets?.ROLE_MISSION != null

export const getTabs = (): PageTab[] => [
  { label: 'Boite de réception', state: within('inbox') },
  ...getTracking(),
  { label: 'Magasins', state: within('stores') },
  { label: 'Photothèque', state: within('photo-library') },
]
