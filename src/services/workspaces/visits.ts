import { quietly } from '@/core/http'
import { User } from '@/core/user/user'
import { Tree } from './tree/tree'
import { Workspaces } from './workspaces'

/**
 * Tells the server that the reader has seen the new posts of these workspaces. While an administrator assists somebody,
 * nothing is sent.
 */
export async function tellVisits(workspaceIds: number[]) {
  if (User.isSwitched() || !workspaceIds.length) return
  const tell = async (id: number) => {
    await quietly(Workspaces.putWorkspaceUser(id))
    Tree.noteVisit(id)
  }
  await Promise.allSettled(workspaceIds.map(tell))
}
