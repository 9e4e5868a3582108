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
  const canAccess = !User.hasRestrictedLevelConfigs()
  const pages: MetricsPage[] = [
    { label: 'METRICS_DASHBOARD', state: 'auth.metrics.dashboard', isShown: User.hasRole('HAS_DASHBOARD_METRICS') },
    { label: 'Statistiques globales', state: 'auth.metrics.global', isShown: canAccess },
    {
      label: 'Statistiques par level',
      hint: levelsConfigs.map(({ name }) => name).join(', '),
      state: 'auth.metrics.levels',
      isShown: levelsConfigs.length > 0,
    },
    {
      label: "Statistiques par groupe d'utilisateur",
      state: 'auth.metrics.ou',
      params: { id: organizationalUnits[0]?.id },
      isShown: canAccess && organizationalUnits.length > 0,
    },
    { label: 'Statistiques par data-feed', state: 'auth.metrics.ws', isShown: canAccess },
    { label: 'Statistiques par tags', state: 'auth.metrics.tags', isShown: canAccess },
    { label: 'Statistiques du blog', state: 'auth.metrics.blog', isShown: canAccess && User.hasRole('HAS_BLOG') },
  ]
  return pages.filter(({ isShown }) => isShown).map((page) => ({ ...page, label: t(page.label) }))
}
