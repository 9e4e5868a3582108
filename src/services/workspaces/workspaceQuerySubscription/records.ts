import type { WorkspacePostStatus } from '@/services/posts/postStatus/records'
import type { Workspace, WorkspaceFormInput } from '@/services/workspaces/records'

/** By e-mail, by notification, or both. */
export type PushType = '0' | '1' | '2'

/** Tells chosen people of posts whose answers match. */
export interface QuerySubscriptionRule {
  id?: number
  workspace?: Workspace
  /** The field comes as its id and is sent as its record. */
  query: { field: number | WorkspaceFormInput; value?: string | null }[]
  post_statuses: WorkspacePostStatus[]
  /** E-mail addresses: a list in answers, one text with a line for each when sent. */
  users: string[] | string
  push_type?: PushType
}
