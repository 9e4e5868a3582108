/*
 * Turns the metrics of a period into three groups of tiles that are ready to show: sign-ins,
 * accounts and posts. Tiles are first listed with translation keys and raw values, and those that
 * don't apply stand as `false`. The last step drops these, translates the titles and formats the
 * values. Roles, the kind of users and what the server has sent decide which tiles of the first
 * group remain.
 */
import { figureFormat, percentFormat } from '@/core/translations/figures'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import type { MetricsData } from '@/services/metrics/records'

/**
 * While the groups are put together, `title` is a translation key; only `complete` makes it the
 * text to show. `explanation` remains a key throughout.
 */
interface Tile {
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
  // Counts units from the end, so that the last part is in seconds: two parts take "mn" and "s",
  // and [5, 30] reads "5mn 30s". No parts give an empty text.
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
  // `sockets_data` can be absent. Everything taken from it is undefined then, and the tiles that
  // need it fall back or are left out.
  const sockets = exploitation.sockets_data
  const { connections, brut_connections: all, average_socket_duration: duration } = sockets ?? {}
  // Sign-ins by device; without counts there are no details, while a single missing count reads as
  // 0.
  const getDetails = (counts: typeof connections) =>
    counts && [
      punctuate(t('desktop'), ':', figureFormat(counts.desktop_connections ?? 0)),
      punctuate(t('mobile'), ':', figureFormat(counts.mobile_connections ?? 0)),
    ]
  // Some servers leave out what is 0.
  const percent = (value = 0) => percentFormat(value)
  // The count from the sockets comes first, and the general one stands in when it is missing. The
  // tile and the sentence share this number, so they can't contradict each other.
  const people = connections?.total_connections ?? exploitation.total_unique_connections
  // A condition that isn't met leaves `false` in the list, which keeps the order of the tiles
  // readable in one place. The filter at the end takes it out.
  const usage: (Tile | false)[] = [
    {
      title: 'UI_UNIQUE_SIGN_INS',
      value: people,
      details: getDetails(connections),
      explanation: 'UI_USERS_WHO_SIGNED_LEAST_ONCE',
    },
    {
      title: 'UI_USAGE_RATE',
      value: percent(exploitation.utilisation_rate_current_period),
      explanation: 'UI_UNIQUE_SIGN_INS_PERIOD_DIVIDED',
    },
    !forExternals && {
      title: 'UI_RETENTION_RATE',
      value: percent(rates.retention_rate),
      explanation: 'UI_UNIQUE_SIGN_INS_PERIOD_DIVIDED_NUMBER',
    },
    !User.hasRole('METRICS_HIDE_BDR') && {
      title: 'BDR',
      value: percent(rates.business_day_ratio),
      explanation: 'UI_SHARE_WORKING_DAYS_WHICH_USERS',
    },
    Boolean(all) && {
      title: 'UI_ALL_SIGN_INS',
      value: all!.total_connections,
      details: getDetails(all),
      explanation: 'UI_ALL_SIGN_INS_ALL_USERS',
    },
    Boolean(duration?.length) && {
      title: 'UI_AVERAGE_SESSION_PER_DAY',
      value: getAverageSocketDuration(duration),
    },
    { title: 'STAFF_COUNT', value: activation.total_users },
  ]
  // Titles of groups are translated here, those of tiles later. `tell` gives no sentence for a
  // count of 0 or 1, so a group may come without one.
  const groups: (Omit<TileGroup, 'tiles'> & { tiles: (Tile | false)[] })[] = [
    {
      name: 'usage',
      title: t('UI_SIGN_INS'),
      sentence: tell('UI_X_X_PEOPLE_SIGNED_LEAST', people, activation.total_users),
      tiles: usage,
    },
    {
      name: 'activation',
      title: t('UI_ACCOUNTS'),
      sentence: tell('UI_X_X_PEOPLE_ACTIVATED_THEIR', activation.total_activations, activation.total_users),
      tiles: [
        {
          title: 'UI_ACTIVE_HEADCOUNT',
          value: activation.total_activations,
          explanation: 'UI_USERS_WHO_HAVE_ACTIVATED_THEIR',
        },
        {
          title: 'UI_ACTIVATION_RATE',
          value: percent(activation.activation_rate),
          explanation: 'UI_USERS_WHO_ACTIVATED_THEIR_ACCOUNT',
        },
        {
          title: 'UI_NEW_ACCOUNTS',
          value: activation.activations_for_period,
          explanation: 'UI_USERS_WHO_ACTIVATED_THEIR_ACCOUNT_PERIOD',
        },
      ],
    },
    {
      name: 'activity',
      title: t('UI_POSTS_TITLE'),
      tiles: [
        { title: 'UI_NUMBER_POSTS', value: activity.total_posts },
        { title: 'UI_NUMBER_LIKES_REACTIONS', value: activity.total_likes },
        { title: 'STATS_USERS_TABLE_COMMENTS_NUMBER', value: activity.total_comments },
      ],
    },
  ]
  // A figure that the server left out reads as 0 here, as it does in `percent`.
  const complete = (tile: Tile) => ({ ...tile, title: t(tile.title), value: figureFormat(tile.value ?? 0) })
  // The filter has to come before `complete`, which reads `title` and `value` and would make a
  // tile even of `false`.
  return groups.map((group) => ({ ...group, tiles: group.tiles.filter((tile) => tile !== false).map(complete) }))
}
