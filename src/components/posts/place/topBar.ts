import { watchEffect } from 'vue'
import { RoleStore } from '@/core/roles'
import { Route } from '@/core/router/router'
import { Top } from '@/core/shell/top'
import { WindowTitle } from '@/core/shell/windowTitle'
import { t } from '@/core/translations/translate'
import { getBackOptions } from './back'
import type { Place } from './place'

function getSearchState() {
  if (RoleStore.has('HAS_NEW_SEARCH')) return 'auth.alt-search'
  return RoleStore.has('HAS_MEILI_SEARCH') ? 'auth.meili-search.posts' : 'auth.search.posts'
}

function tellTitle({ tag, workspace, category }: Place) {
  const name = (tag ?? workspace?.value ?? category?.value)?.name
  Top.setTitle(t('UI_IN_X', { name: name ?? t('TREE_TITLE_ALL') }), false)
  WindowTitle.setSubtitle(name ?? t('ALL_POSTS_TITLE'))
}

/** The top bar and the window's title tell whose posts these are. */
export function useTopBar(place: Place) {
  watchEffect(() => tellTitle(place))
  Top.addSearchBar({ searchState: getSearchState(), searchParam: 'q' })

  // On the way back the arrow stays as it was: the previous screen is now the one that was just left.
  const options = getBackOptions(place.state, place.params, Route.previous.name)
  if (place.backButton) Top.backButton = place.backButton
  else if (options) place.backButton = Top.addBackButton(options)
}
