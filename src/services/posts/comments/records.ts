import { flag, id, list, listIfSent, number, person, shape, text } from '@/core/answerShapes'
import type { UserRef } from '@/core/user/records'
import { type FileAttachment, type SecurityLevel, fileShape } from '@/services/files/attachment/records'
import type { Campaign } from '@/services/campaigns/records'
import { type UserLike, likeShape } from '@/services/reactions/records'
import { type Link, linkShape } from '@/services/files/links/records'
import type { Post } from '@/services/posts/records'
import { type WorkspacePostStatus, statusShape } from '@/services/posts/postStatus/records'
import type { Workspace } from '@/services/workspaces/records'

/** A record with comments: a post, unless its type says otherwise. */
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

const commentReportShape = shape<CommentReport>({
  id: number,
  user: person,
})

/** Whoever reports a second time withdraws their report, and gets its id. */
export const withdrawnShape = shape<{ removed: number }>({ removed: number })

/** On a post, a blog article, a campaign, one of its activities, a mission, or a step of it. */
export interface Comment {
  id: number
  /** HTML. A comment that announces a new status holds the key of its text instead. */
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
  /** Written while the post was under review: its author and the managers alone read it. Only some servers tell. */
  isReviewInstruction?: boolean
  post_status?: WorkspacePostStatus | null
  /** In the review lists: the record that it belongs to. */
  post?: Post
  campaign?: Campaign
  /** Only in the client: somebody has deleted the comment while the reader was editing it. */
  isDeleted?: boolean
}

export const commentShape = shape<Comment>({
  id,
  content: text,
  user: person,
  likes: list(likeShape),
  likers: listIfSent(text),
  alreadyLiked: number,
  sticky: flag,
  reports: listIfSent(commentReportShape),
  attachments: listIfSent(fileShape),
  link: linkShape,
  waiting_for_review: flag,
  isReviewInstruction: flag,
  post_status: statusShape,
})

/** A comment as it is sent. One of the ids says what it belongs to. */
export interface CommentForm {
  id?: number
  content: string
  post_id?: number
  blog_article_id?: number
  campaign_id?: number
  campaign_type?: string
  /** The store whose work on a mission is discussed. */
  level_id?: number
  activity_id?: number
  activity_type?: string
  /** Only people who were not mentioned before. */
  mentionUserIds?: number[]
  attachments?: FileAttachment[]
  link?: Link | null
  isReviewInstruction?: boolean
  has_forbidden_word?: boolean
}
