import { quietly } from '@/core/http'
import { User } from '@/core/user/user'
import { Posts } from '@/services/posts/posts'
import { Workspaces } from './workspaces'

/**
 * Tells the server that the reader has seen the new posts of these workspaces.
 * Whoever assists somebody leaves no visit in their name.
 */
export async function tellVisits(workspaceIds: number[]) {
  if (User.isSwitched() || !workspaceIds.length) return
  await Promise.allSettled(workspaceIds.map((id) => quietly(Workspaces.putWorkspaceUser(id))))
  User.resetCache()
  Posts.resetCache()
}
