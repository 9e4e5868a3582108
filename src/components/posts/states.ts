import { secondary, type State } from '@/core/router/states'
import { loadScreen } from '@/core/router/views'
import { dynamic, feedStates, optional } from './feed/states'

const screen = () => import('./screen')

/** A view of the posts: its states lie within it, and another view rebuilds everything around them. */
const createView = (name: string): State => ({
  name: `auth.${name}`,
  url: `/${name}?{page:int}&{openEditor:bool}`,
  params: { page: optional(1, dynamic), openEditor: optional(false, dynamic) },
  abstract: true,
  component: screen,
  resolve: {
    hasScheduledPostsResolver: secondary(async () => (await loadScreen(screen)).hasScheduledPosts()),
  },
})

export const states: State[] = Object.entries(feedStates).flatMap(([view, states]) => [createView(view), ...states])
