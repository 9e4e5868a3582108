import { figureFormat, percentFormat } from '@/core/translations/figures'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import type { MetricsData } from '@/services/metrics/records'

export interface Tile {
  title: string
  value: string | number
  explanation?: string
  details?: string[]
}

/** Tiles about one thing: what matters most comes first. */
interface TileGroup {
  name: 'usage' | 'activation' | 'activity'
  title: string
  /** The first figures as a sentence. */
  sentence?: string
  tiles: Tile[]
}

/** [1, 5, 30] reads "1h 5mn 30s", [45] reads "45s". */
function getAverageSocketDuration(parts: number[] = []) {
  const units = ['h', 'mn', 's'].slice(-parts.length)
  return parts.map((part, index) => part + units[index]).join(' ')
}

/** "243 personnes sur 335 …", where there are several. */
const tell = (text: string, count = 0, total = 0) =>
  count > 1 ? t(text, { count: figureFormat(count), total: figureFormat(total) }) : undefined

/** The figures of everybody, or of one group of users. */
export function getTileGroups(
  { exploitation, activation, activity, ...rates }: MetricsData,
  forExternals = false,
): TileGroup[] {
  const sockets = exploitation.sockets_data
  const { connections, brut_connections: all, average_socket_duration: duration } = sockets ?? {}
  const getDetails = (counts: typeof connections) =>
    counts && [
      punctuate(t('desktop'), ':', figureFormat(counts.desktop_connections ?? 0)),
      punctuate(t('mobile'), ':', figureFormat(counts.mobile_connections ?? 0)),
    ]
  // Some servers leave out what is 0.
  const percent = (value = 0) => percentFormat(value)
  const people = connections?.total_connections ?? exploitation.total_unique_connections
  const usage: (Tile | false)[] = [
    {
      title: 'Connexions uniques',
      value: people,
      details: getDetails(connections),
      explanation: "Nombre d'utilisateurs qui se sont connectés au moins une fois sur la période",
    },
    {
      title: "Taux d'utilisation",
      value: percent(exploitation.utilisation_rate_current_period),
      explanation: "Connexions uniques sur la période divisées par l'effectif",
    },
    !forExternals && {
      title: 'Taux de rétention',
      value: percent(rates.retention_rate),
      explanation: "Connexions uniques sur la période divisées par le nombre d'utilisateurs ayant activé leur compte",
    },
    !User.hasRole('METRICS_HIDE_BDR') && {
      title: 'BDR',
      value: percent(rates.business_day_ratio),
      explanation: 'Pourcentage de jours ouvrés où les utilisateurs se sont connectés au moins 1 fois',
    },
    Boolean(all) && {
      title: 'Connexions brutes',
      value: all!.total_connections,
      details: getDetails(all),
      explanation: 'Nombre total de connexions de tous les utilisateurs sur la période',
    },
    Boolean(duration?.length) && {
      title: 'Durée moyenne de session journalière',
      value: getAverageSocketDuration(duration),
    },
    { title: 'STAFF_COUNT', value: activation.total_users },
  ]
  const groups: (Omit<TileGroup, 'tiles'> & { tiles: (Tile | false)[] })[] = [
    {
      name: 'usage',
      title: t('Connexions'),
      sentence: tell(
        '{{ count }} personnes sur {{ total }} se sont connectées au moins une fois sur la période.',
        people,
        activation.total_users,
      ),
      tiles: usage,
    },
    {
      name: 'activation',
      title: t('Comptes'),
      sentence: tell(
        '{{ count }} personnes sur {{ total }} ont activé leur compte.',
        activation.total_activations,
        activation.total_users,
      ),
      tiles: [
        {
          title: 'Effectif actif',
          value: activation.total_activations,
          explanation: 'Effectif des utilisateurs ayant activé leur compte',
        },
        {
          title: "Taux d'activation",
          value: percent(activation.activation_rate),
          explanation: "Utilisateurs ayant activé leur compte divisé par l'effectif",
        },
        {
          title: 'Nouveaux inscrits',
          value: activation.activations_for_period,
          explanation: "Nombre d'utilisateurs ayant activé leur compte sur la période",
        },
      ],
    },
    {
      name: 'activity',
      title: t('Publications'),
      tiles: [
        { title: 'Nombre de posts', value: activity.total_posts },
        { title: 'Nombre de likes / reactions', value: activity.total_likes },
        { title: 'STATS_USERS_TABLE_COMMENTS_NUMBER', value: activity.total_comments },
      ],
    },
  ]
  const complete = (tile: Tile) => ({ ...tile, title: t(tile.title), value: figureFormat(tile.value ?? 0) })
  return groups.map((group) => ({ ...group, tiles: group.tiles.filter((tile) => tile !== false).map(complete) }))
}
