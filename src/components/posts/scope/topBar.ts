import { watchEffect } from 'vue'
import { RoleStore } from '@/core/roles'
import { Route } from '@/core/router/router'
import { Top } from '@/core/shell/top'
import { WindowTitle } from '@/core/shell/windowTitle'
import { t } from '@/core/translations/translate'
import { getBackOptions } from './back'
import type { FeedScope } from '@/components/posts/scope/feedScope'

function getSearchState() {
  if (RoleStore.has('HAS_NEW_SEARCH')) return 'auth.alt-search'
  return RoleStore.has('HAS_MEILI_SEARCH') ? 'auth.meili-search.posts' : 'auth.search.posts'
}

function tellTitle({ tag, workspace, category }: FeedScope) {
  const name = (tag ?? workspace?.value ?? category?.value)?.name
  Top.setTitle(t('UI_IN_X', { name: name ?? t('TREE_TITLE_ALL') }), false)
  WindowTitle.setSubtitle(name ?? t('ALL_POSTS_TITLE'))
}

/** The top bar and the window's title tell whose posts these are. */
export function useTopBar(scope: FeedScope) {
  watchEffect(() => tellTitle(scope))
  Top.addSearchBar({ searchState: getSearchState(), searchParam: 'q' })

  // On the way back the arrow stays as it was: the previous screen is now the one that was just left.
  const options = getBackOptions(scope.state, scope.params, Route.previous.name)
  if (scope.backButton) Top.backButton = scope.backButton
  else if (options) scope.backButton = Top.addBackButton(options)
}
