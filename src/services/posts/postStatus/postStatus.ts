import { apiPath, Http } from '@/core/http'
import { colors } from '@/services/colors'
import type { WorkspacePostStatus } from './records'

/** The steps that a workspace defines for its posts. */
class PostStatusService {
  readonly colors = colors

  /** Creates it, or changes the one with its id. */
  postPostStatus(status: Partial<WorkspacePostStatus> & { workspace: { id: number }; withCount?: boolean }) {
    return Http.post<WorkspacePostStatus>(apiPath`/post/status/${status.workspace.id}`, status, { doubles: !status.id })
  }

  /** The address contains the id of the status, although it looks like that of a workspace. */
  removePostStatus({ id }: Pick<WorkspacePostStatus, 'id'>, seen?: string) {
    return Http.delete(apiPath`/workspaces/${id}/status`, { seen })
  }
}

export const PostStatus = new PostStatusService()
