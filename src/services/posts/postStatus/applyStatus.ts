/*
 * Sends a post's new status and, when the server's refusal may mean that something is gone, reads
 * the workspace again to find out whether it was the status.
 */
import { quietly, type ErrorBody } from '@/core/http'
import { refuseAloud } from '@/services/actions'
import { tellLost } from '@/services/findLost'
import { Posts } from '@/services/posts/posts'
import type { Workspace } from '@/services/workspaces/records'
import { Workspaces } from '@/services/workspaces/workspaces'
import type { WorkspacePostStatus } from './records'

type Offering = Pick<Workspace, 'id' | 'post_status'>

/** Gives a post a status. One that a colleague has deleted since is told by its name, and is offered no longer. */
export async function applyStatus(postId: number, status: WorkspacePostStatus, workspace: Offering) {
  const mayBeGone = ({ status: code }: ErrorBody) => [400, 404, 409, 410].includes(code)
  try {
    return await quietly(Posts.applyPostStatus(postId, status), mayBeGone)
  } catch (failure) {
    if (!mayBeGone(failure as ErrorBody)) throw failure
    const now = await quietly(Workspaces.getWorkspaceInfos(workspace.id)).catch(() => null)
    // Without a fresh list, or with the status still in it, the status can't be blamed, and the
    // workspace stays unchanged.
    if (!now?.post_status || now.post_status.some(({ id }) => Number(id) === Number(status.id)))
      throw tellLost(failure as ErrorBody)
    // Looked up before the list is replaced, as the new one no longer holds this status.
    const { label } = (workspace.post_status ?? []).find(({ id }) => Number(id) === Number(status.id)) ?? status
    workspace.post_status = now.post_status
    throw refuseAloud('UI_NO_LONGER_OFFERED_X', { names: label })
  }
}
