import { Http } from '@/core/http'
import { colors } from '@/services/colors'
import type { WorkspacePostStatus } from './records'

/** The steps that a workspace defines for its posts. */
class PostStatusService {
  readonly colors = colors

  /** Creates it, or changes the one with its id. */
  async postPostStatus(status: Partial<WorkspacePostStatus> & { workspace: { id: number } }) {
    return (await Http.post<WorkspacePostStatus>(`/post/status/${status.workspace.id}`, status)).data
  }

  /** The address wants the status's id where a workspace's would stand. */
  async removePostStatus({ id }: Pick<WorkspacePostStatus, 'id'>) {
    return (await Http.delete(`/workspaces/${id}/status`)).data
  }
}

export const PostStatus = new PostStatusService()
