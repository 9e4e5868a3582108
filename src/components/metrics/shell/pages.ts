/*
 * Lists the pages of metrics that the reader gets to see, in the order of the menu. Each has its
 * own condition: a role, unrestricted access, or something to show at all. Labels are translated
 * last, for the pages that remain.
 */
import type { Params } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import type { LevelConfig, OrganizationalUnit } from '@/services/people/organisation/records'

interface MetricsPage {
  label: string
  /** What "level" means on this platform. */
  hint?: string
  state: string
  params?: Params
  isShown: boolean
}

/** The pages that the reader may open. */
export function getPages(levelsConfigs: LevelConfig[], organizationalUnits: OrganizationalUnit[]) {
  // The same test as `onlyUnrestricted` in `states.ts`, which guards the pages themselves. Both
  // have to change together, or a page is listed that can't be opened.
  const canAccess = !User.hasRestrictedLevelConfigs()
  // The page of levels doesn't ask for `canAccess`, so readers who are restricted to some levels
  // still find it.
  const pages: MetricsPage[] = [
    { label: 'METRICS_DASHBOARD', state: 'auth.metrics.dashboard', isShown: User.hasRole('HAS_DASHBOARD_METRICS') },
    { label: 'UI_GLOBAL_STATISTICS', state: 'auth.metrics.global', isShown: canAccess },
    {
      label: 'UI_STATISTICS_LEVEL',
      hint: levelsConfigs.map(({ name }) => name).join(', '),
      state: 'auth.metrics.levels',
      isShown: levelsConfigs.length > 0,
    },
    {
      label: 'UI_STATISTICS_USER_GROUP',
      state: 'auth.metrics.ou',
      params: { id: organizationalUnits[0]?.id },
      isShown: canAccess && organizationalUnits.length > 0,
    },
    { label: 'UI_STATISTICS_DATA_FEED', state: 'auth.metrics.ws', isShown: canAccess },
    { label: 'UI_STATISTICS_TAG', state: 'auth.metrics.tags', isShown: canAccess },
    { label: 'UI_STATISTICS_BLOG', state: 'auth.metrics.blog', isShown: canAccess && User.hasRole('HAS_BLOG') },
  ]
  // The hint is left as it is, since it consists of names of dimensions and not of keys.
  return pages.filter(({ isShown }) => isShown).map((page) => ({ ...page, label: t(page.label) }))
}
