/*
 * Asks the server for four different listings of workspaces and exports one shared instance to do
 * it. Each request carries in `reads` the shape its answer is expected to have, and only the
 * public listing is narrowed further here.
 */
import { getCache } from '@/core/cache'
import { Http } from '@/core/http'
import { id, list, mapById, needed, shape, text } from '@/core/answerShapes'
import { isArchived } from './archived'
import { workspaceShape, type AuthorizedWorkspaceRules, type WorkspaceSubscription } from './records'

const cache = getCache('workspaces')

/** Lists of workspaces, to choose from them or to see one's own. */
class WorkspaceListsService {
  /** The workspaces that can be chosen as an audience. */
  async getAllPublicWorkspaces(excludedIds?: number[]) {
    const params = { 'excludedIds[]': excludedIds }
    const workspaces = await Http.get('/all/public/workspaces', { params, reads: list(workspaceShape) })
    // Archived workspaces are dropped after the answer has arrived, so callers may get fewer than
    // the server sent, or an empty array.
    return workspaces.filter((workspace) => !isArchived(workspace))
  }

  getTopAmbassadorWorkspaces() {
    return Http.get('/workspaces/top/ambassador', { cache, reads: list(workspaceShape) })
  }

  getWorkspaceUserSubscriptions() {
    return Http.get('/all/workspaces/user/subscriptions', {
      reads: list(shape<WorkspaceSubscription>({ workspace_id: id, workspace_name: text })),
    })
  }

  getAuthorizedWorkspaceRulesByUser() {
    return Http.get<AuthorizedWorkspaceRules>('/all/authorized/workspaces/rules/by/user', {
      reads: mapById(shape({ name: text, workspaceRules: list(shape({ workspace: needed(workspaceShape) })) })),
    })
  }
}

export const WorkspaceLists = new WorkspaceListsService()
