import { Config } from '@/core/config/config'
import type { Params } from '@/core/router/router'
import { hasState } from '@/core/router/states'
import { User } from '@/core/user/user'
import type { View } from '@/services/workspaces/tree/tree'
import { withFilters, type FeedScope } from '@/components/posts/scope/feedScope'

export interface ViewEntry {
  label: string
  state: string
  params: Params
  isCurrent: boolean
  /** It shows the same posts, one below the other as here. */
  isList?: boolean
}

/** The same scope in another view; where a view has no such page, its workspace. Null without either. */
function findScope(view: View, feed: FeedScope) {
  const scope = feed.state.split('.')[2]
  const { category, workspace, folder, tag, status } = feed.params
  const scopes = scope === 'post' ? ['workspace'] : [scope, ...(workspace ? ['workspace'] : [])]
  const found = scopes.map((name) => `auth.${view}.${name}`).find(hasState)
  const params = withFilters(feed, { category, workspace, folder, tag, status })
  return found ? { state: found, params } : null
}

interface Entry {
  label: string
  view: View
  isOffered: boolean
  isCurrent: boolean
}

const toEntries = (entries: Entry[], scope: FeedScope): ViewEntry[] =>
  entries.flatMap(({ label, view, isOffered, isCurrent }) => {
    const target = isOffered || isCurrent ? findScope(view, scope) : null
    return target ? [{ label, isCurrent, ...target }] : []
  })

/** How much of each post shows: the essentials, condensed, or all. */
export function getDensities(scope: FeedScope): ViewEntry[] {
  const hasStacked = User.hasRole('HAS_STACKED_VIEW')
  const hasEssentials = User.hasRole('HAS_ESSENTIAL_VIEW')
  if (!hasStacked && !hasEssentials) return []
  const isCurrent = (view: string) => scope.is(`auth.${view}.**`)
  const essentials = { label: 'ESSENTIAL_VIEW', state: 'auth.essentials.feed', params: {} }
  const others = toEntries(
    [
      { label: 'STACKED_VIEW', view: 'stacked', isOffered: hasStacked, isCurrent: isCurrent('stacked') },
      { label: 'DEFAULT_VIEW', view: 'posts', isOffered: true, isCurrent: isCurrent('posts') },
    ],
    scope,
  )
  const all = [...(hasEssentials ? [{ ...essentials, isCurrent: isCurrent('essentials') }] : []), ...others]
  const scopeOf = (state: string) => state.split('.')[2]
  return all.map((entry) => ({ ...entry, isList: scopeOf(entry.state) === scopeOf(scope.state) }))
}

/** The posts of a scope as a feed, in a calendar, a table, tiles, or by folder. */
export function getModes(scope: FeedScope): ViewEntry[] {
  if (!scope.categoryId) return []
  const workspace = scope.workspace?.value
  const isCurrent = (...views: View[]) => views.some((view) => scope.is(`auth.${view}.**`))
  const hasCalendar = workspace
    ? workspace.has_calendar_view
    : scope.category?.value?.workspaces?.some((each) => each.has_calendar_view)
  // Nearly every data feed has them: what stands below doesn't move when it is known.
  const hasFolders =
    scope.workspace &&
    (workspace || !scope.workspace.failure) &&
    !workspace?.hide_folder_mode &&
    !User.hasRole('HIDE_FOLDER_MODE')
  // The view of the essentials covers all posts.
  const feedView = Config.getFeedDefaultView() === 'stacked' ? 'stacked' : 'posts'
  const mode = (label: string, view: View, isOffered: unknown) => ({
    label,
    view,
    isOffered: Boolean(isOffered),
    isCurrent: isCurrent(view),
  })
  const modes = toEntries(
    [
      { label: 'FEED_VIEW_POSTS', view: feedView, isOffered: true, isCurrent: isCurrent('posts', 'stacked') },
      mode('FEED_VIEW_CALENDAR', 'calendar', hasCalendar),
      mode('FEED_VIEW_TABLE', 'tables', workspace?.has_table_view),
      mode('FEED_VIEW_TILE', 'tile', workspace?.has_tile_view),
      mode('FEED_VIEW_FOLDERS', 'folders', hasFolders),
    ],
    scope,
  )
  return modes.length > 1 ? modes : []
}
