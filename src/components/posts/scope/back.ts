import type { Params } from '@/core/router/router'
import type { Top } from '@/core/shell/top'

type BackOptions = Parameters<typeof Top.addBackButton>[0]

/** From the widest scope to the narrowest. */
const levels = ['feed', 'category', 'workspace', 'folder']

/** Where the top bar's arrow leads from a feed: one level up, or to the screen before. Null without an arrow. */
export function getBackOptions(state: string, params: Params, previous: string): BackOptions | null {
  const [, view, scope] = state.split('.')
  const [root, previousView, previousScope] = previous.split('.')
  const hasPrevious = root === 'auth'
  const upTo = (name: string) => {
    const { category, workspace, folder } = params
    return { targetState: name, targetParams: { category, workspace, folder } }
  }
  if (scope === 'feed') return null
  if (scope === 'post' && !hasPrevious) return upTo('auth.posts.workspace')

  const level = levels.indexOf(scope)
  if (level < 0) return { fallbackState: 'auth.posts.feed' }
  const comesFromBelow = previousView === view && level <= levels.indexOf(previousScope)
  if (!hasPrevious || comesFromBelow) return upTo(`auth.${view}.${levels[level - 1]}`)
  return { fallbackState: `auth.${view}.feed` }
}
