import { getCache } from '@/core/cache'
import { Http } from '@/core/http'
import type { QuerySubscriptionRule } from './records'

const cache = getCache('workspace_query_subscription')

/** Who is told of which posts of a workspace, by their answers. */
class WorkspaceQuerySubscriptionService {
  getWorkspaceQuerySubscriptionByWorkspace(workspaceId: number) {
    return Http.get<QuerySubscriptionRule[]>(`/workspaces/${workspaceId}/queries/subscription.json`)
  }

  postWorkspaceQuerySubscription(rule: QuerySubscriptionRule) {
    return Http.post('/workspaces/queries/subscriptions.json', rule)
  }

  /** The address wants the rule's id where a workspace's would stand. */
  delete(id: number) {
    return Http.delete(`/workspaces/${id}/query/subscription.json`)
  }

  resetCache() {
    cache.removeAll()
  }
}

export const WorkspaceQuerySubscription = new WorkspaceQuerySubscriptionService()
