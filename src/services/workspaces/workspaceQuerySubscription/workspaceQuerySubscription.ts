import { list } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { querySubscriptionRuleShape, type QuerySubscriptionRule } from './records'

/** Rules that notify people of a workspace's posts, depending on their answers. */
class WorkspaceQuerySubscriptionService {
  getWorkspaceQuerySubscriptionByWorkspace(workspaceId: number) {
    return Http.get(apiPath`/workspaces/${workspaceId}/queries/subscription.json`, {
      reads: list(querySubscriptionRuleShape),
    })
  }

  postWorkspaceQuerySubscription(rule: QuerySubscriptionRule) {
    return Http.post('/workspaces/queries/subscriptions.json', rule, { doubles: !rule.id })
  }

  /** `id` is that of the rule, although the address looks as if it were that of a workspace. */
  delete(id: number, seen?: string) {
    return Http.delete(apiPath`/workspaces/${id}/query/subscription.json`, { seen })
  }
}

export const WorkspaceQuerySubscription = new WorkspaceQuerySubscriptionService()
