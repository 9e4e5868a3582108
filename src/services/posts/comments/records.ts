import type { UserRef } from '@/core/user/records'
import type { FileAttachment, SecurityLevel } from '@/services/files/attachment/records'
import type { Campaign } from '@/services/campaigns/records'
import type { UserLike } from '@/services/posts/like/records'
import type { Link } from '@/services/files/links/records'
import type { Post } from '@/services/posts/records'
import type { WorkspacePostStatus } from '@/services/posts/postStatus/records'
import type { Workspace } from '@/services/workspaces/records'

/** What people comment: a post unless its type says otherwise. */
export interface Commented {
  id: number
  type?: string
  comments?: Comment[]
  workspace?: Workspace
  owner?: Pick<UserRef, 'id'> | null
  post_status?: WorkspacePostStatus | null
  security_level?: SecurityLevel
}

export interface CommentReport {
  id: number
  user: Pick<UserRef, 'id'>
}

/** On a post, a blog article, a campaign, one of its activities, a mission, or a step of it. */
export interface Comment {
  id: number
  /** HTML; the key of a text on the comment that tells of a post's new status. */
  content: string
  user: UserRef
  created_at: string
  updated_at: string
  likes?: UserLike[]
  likers?: string[]
  /** The reader's own like. */
  alreadyLiked?: number | null
  /** Pinned above the others; absent counts as not pinned. */
  sticky?: boolean
  reports?: CommentReport[]
  attachments?: FileAttachment[]
  link?: Link | null
  waiting_for_review?: boolean
  post_status?: WorkspacePostStatus | null
  /** What it belongs to, told in the review lists. */
  post?: Post
  campaign?: Campaign
  /** The client's own: somebody has deleted it while the reader rewrites it. */
  isDeleted?: boolean
}

/** What is sent to write or change a comment. One of the targets says where it goes. */
export interface CommentForm {
  id?: number
  content: string
  post_id?: number
  blog_article_id?: number
  campaign_id?: number
  campaign_type?: string
  /** The level whose realization of a mission is discussed. */
  level_id?: number
  activity_id?: number
  activity_type?: string
  /** Only those whom no earlier version mentioned. */
  mentionUserIds?: number[]
  attachments?: FileAttachment[]
  link?: Link | null
  isReviewInstruction?: boolean
  has_forbidden_word?: boolean
  /** The same for each try at one comment: a server that knows it stores the comment once. */
  sending_id?: string
}
