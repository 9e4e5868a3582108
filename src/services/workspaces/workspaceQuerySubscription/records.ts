import { list, records, shape } from '@/core/answerShapes'
import { statusShape, type WorkspacePostStatus } from '@/services/posts/postStatus/records'
import { workspaceShape, type Workspace, type WorkspaceFormInput } from '@/services/workspaces/records'

/** By e-mail, by notification, or both. */
export type PushType = '0' | '1' | '2'

/** Notifies chosen people of posts with certain answers. */
export interface QuerySubscriptionRule {
  id?: number
  workspace?: Workspace
  /** The server sends the field's id and expects its record. */
  query: { field: number | WorkspaceFormInput; value?: string | null }[]
  post_statuses: WorkspacePostStatus[]
  /** E-mail addresses. The server sends a list and expects one text with a line for each. */
  users: string[] | string
  push_type?: PushType
}

export const querySubscriptionRuleShape = shape<QuerySubscriptionRule>({
  workspace: workspaceShape,
  query: records,
  post_statuses: list(statusShape),
})
