import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import type { MetricsData } from '@/services/metrics/records'

export interface Tile {
  title: string
  value: string | number
  group: 'usage' | 'activation' | 'activity'
  explanation?: string
  details?: string[]
}

/** [1, 5, 30] reads "1h 5mn 30s", [45] reads "45s". */
export function getAverageSocketDuration(parts: number[] = []) {
  const units = ['h', 'mn', 's'].slice(-parts.length)
  return parts.map((part, index) => part + units[index]).join(' ')
}

/** The figures of everybody, or of one group of users. */
export function getTiles({ exploitation, activation, activity, ...rates }: MetricsData, forExternals = false): Tile[] {
  const sockets = exploitation.sockets_data
  const { connections, brut_connections: all, average_socket_duration: duration } = sockets ?? {}
  const getDetails = (counts: typeof connections) =>
    counts && [
      punctuate(t('desktop'), ':', counts.desktop_connections ?? 0),
      punctuate(t('mobile'), ':', counts.mobile_connections ?? 0),
    ]
  const percent = (value = 0) => `${value} %`
  const tiles: (Tile | false)[] = [
    {
      title: 'Connexions uniques',
      value: connections?.total_connections ?? exploitation.total_unique_connections,
      details: getDetails(connections),
      explanation: "Nombre d'utilisateurs qui se sont connectés au moins une fois sur la période",
      group: 'usage',
    },
    !User.hasRole('METRICS_HIDE_BDR') && {
      title: 'BDR',
      value: percent(rates.business_day_ratio),
      explanation: 'Pourcentage de jours ouvrés où les utilisateurs se sont connectés au moins 1 fois',
      group: 'usage',
    },
    Boolean(all) && {
      title: 'Connexions brutes',
      value: all!.total_connections,
      details: getDetails(all),
      explanation: 'Nombre total de connexions de tous les utilisateurs sur la période',
      group: 'usage',
    },
    {
      title: "Taux d'utilisation",
      value: percent(exploitation.utilisation_rate_current_period),
      explanation: "Connexions uniques sur la période divisées par l'effectif",
      group: 'usage',
    },
    { title: 'STAFF_COUNT', value: activation.total_users, group: 'usage' },
    Boolean(duration?.length) && {
      title: 'Durée moyenne de session journalière',
      value: getAverageSocketDuration(duration),
      group: 'usage',
    },
    !forExternals && {
      title: 'Taux de rétention',
      value: percent(rates.retention_rate),
      explanation: "Connexions uniques sur la période divisées par le nombre d'utilisateurs ayant activé leur compte",
      group: 'usage',
    },
    {
      title: "Taux d'activation",
      value: percent(activation.activation_rate),
      explanation: "Utilisateurs ayant activé leur compte divisé par l'effectif",
      group: 'activation',
    },
    {
      title: 'Effectif actif',
      value: activation.total_activations,
      explanation: 'Effectif des utilisateurs ayant activé leur compte',
      group: 'activation',
    },
    {
      title: 'Nouveaux inscrits',
      value: activation.activations_for_period,
      explanation: "Nombre d'utilisateurs ayant activé leur compte sur la période",
      group: 'activation',
    },
    { title: 'Nombre de posts', value: activity.total_posts, group: 'activity' },
    { title: 'Nombre de likes / reactions', value: activity.total_likes, group: 'activity' },
    { title: 'STATS_USERS_TABLE_COMMENTS_NUMBER', value: activity.total_comments, group: 'activity' },
  ]
  // Some servers leave out what is 0.
  return tiles
    .filter((tile) => tile !== false)
    .map((tile) => ({ ...tile, title: t(tile.title), value: tile.value ?? 0 }))
}
