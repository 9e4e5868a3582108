import { getCache } from '@/core/cache'
import { Http } from '@/core/http'
import { load } from '@/services/load'
import type { QuerySubscriptionRule } from './records'

const cache = getCache('workspace_query_subscription')

/** Who is told of which posts of a workspace, by their answers. */
class WorkspaceQuerySubscriptionService {
  getWorkspaceQuerySubscriptionByWorkspace(workspaceId: number) {
    return load<QuerySubscriptionRule[]>(`/workspaces/${workspaceId}/queries/subscription.json`)
  }

  async postWorkspaceQuerySubscription(rule: QuerySubscriptionRule) {
    return (await Http.post('/workspaces/queries/subscriptions.json', rule)).data
  }

  /** The address wants the rule's id where a workspace's would stand. */
  async delete(id: number) {
    return (await Http.delete(`/workspaces/${id}/query/subscription.json`)).data
  }

  resetCache() {
    cache.removeAll()
  }
}

export const WorkspaceQuerySubscription = new WorkspaceQuerySubscriptionService()
