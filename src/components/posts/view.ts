import { dynamic, optional } from '@/core/router/params'
import { pending, type State } from '@/core/router/states'
import { loadPart } from '@/core/parts'

export { dynamic, optional }

const screen = () => import('./screen')

/**
 * A view of the posts: as a feed, in a calendar, a table, tiles, or by folder. Its states lie within it, and another view
 * rebuilds everything around them. Their screens find in `scope/` what all views show: whose posts these are, and the way to write.
 */
export const createView = (name: string): State => ({
  name: `auth.${name}`,
  url: `/${name}?{page:int}&{openEditor:bool}`,
  params: { page: optional(1, dynamic), openEditor: optional(false, dynamic) },
  abstract: true,
  isFrame: true,
  component: screen,
  resolve: { hasScheduledPostsResolver: pending(async () => (await loadPart(screen)).hasScheduledPosts()) },
})
