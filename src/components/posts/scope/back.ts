import type { Params } from '@/core/router/router'
import { hasState } from '@/core/router/states'
import type { Top } from '@/core/shell/top'

type BackOptions = Parameters<typeof Top.addBackButton>[0]

/** From the widest scope to the narrowest. */
const levels = ['feed', 'category', 'workspace', 'folder']

/** One level up. Tables and tiles show a single workspace: its category opens as a feed. */
function getWider(state: string) {
  const [, view, scope] = state.split('.')
  const wider = levels[levels.indexOf(scope) - 1]
  return wider && [`auth.${view}.${wider}`, `auth.posts.${wider}`].find(hasState)
}

/** Whether the arrow of a state leads to another, however many levels up, or both are the same. */
const leadsTo = (state: string | undefined, other: string): boolean =>
  state === other || Boolean(state && leadsTo(getWider(state), other))

/** Where the top bar's arrow leads from a feed: one level up, or to the screen before. Null without an arrow. */
export function getBackOptions(state: string, params: Params, previous: string): BackOptions | null {
  const [, view, scope] = state.split('.')
  const hasPrevious = previous.startsWith('auth.')
  const upTo = (name: string) => {
    const { category, workspace, folder } = params
    return { targetState: name, targetParams: { category, workspace, folder } }
  }
  if (scope === 'feed') return null
  if (scope === 'post' && !hasPrevious) return upTo('auth.posts.workspace')

  const wider = getWider(state)
  if (!wider) return { fallbackState: 'auth.posts.feed' }
  return !hasPrevious || leadsTo(previous, state) ? upTo(wider) : { fallbackState: `auth.${view}.feed` }
}
