import {
  count,
  flag,
  id,
  list,
  listIfSent,
  mapById,
  maybe,
  needed,
  number,
  person,
  records,
  shape,
  text,
  type Shape,
} from '@/core/answerShapes'
import type { UserRef } from '@/core/user/records'
import { type FileAttachment, type SecurityLevel, fileShape } from '@/services/files/attachment/records'
import type { BlogArticle } from '@/services/knowledge/blog/records'
import type { Campaign } from '@/services/campaigns/records'
import { type Comment, commentShape } from './comments/records'
import type { Folder } from '@/services/workspaces/folders/records'
import { type UserLike, type UserPostReaction, likeShape, userReactionShape } from '@/services/reactions/records'
import { type Link, linkShape } from '@/services/files/links/records'
import type { Mission } from '@/services/missions/records'
import { type WorkspacePostStatus, statusShape } from './postStatus/records'
import type { SharedResource } from '@/services/knowledge/resources/records'
import type { PublicationSlot } from '@/services/slots/records'
import { type Workspace, type WorkspaceFormInput, formInputShape, workspaceShape } from '@/services/workspaces/records'

export interface PostEvent {
  title: string
  dateStart: string
  dateEnd: string
  organizer?: string
  comment?: string
}

export interface PostReport {
  id: number
  user: Pick<UserRef, 'id'>
}

const postReportShape = shape<PostReport>({
  id: number,
  user: person,
})

export interface PostReactionCount {
  /** May come as text. */
  count: number | string
  data: UserPostReaction[]
}

const reactionCountShape = shape<PostReactionCount>({
  count: count,
  data: list(userReactionShape),
})

/** What the reader has done with a post. */
export interface PostConsultationHistory {
  confirmed: boolean
  confirmed_at?: string | null
  feedback_confirmed?: boolean
  /** 1 to 5. */
  feedback_rating?: number | null
  post?: Post | null
}

export const consultationShape = shape<PostConsultationHistory>({
  confirmed: flag,
  feedback_confirmed: flag,
  feedback_rating: number,
})

interface CollectionValue {
  id: number
  text: string
  qualification?: string | null
}

/** The answer to a field of a form. The type of the field decides which member holds it. */
export interface WorkspaceFormInputValue {
  id?: number
  order: number
  workspace_form_input: WorkspaceFormInput
  text?: string | null
  qualification?: string | null
  number?: number | null
  date?: string | null
  address?: string | null
  latitude?: number | null
  longitude?: number | null
  recipients?: { id: number; name: string }[]
  attachment?: FileAttachment | null
  attachments?: FileAttachment[]
  /** The rows of a collection have been joined, and `values` holds their options. */
  is_processed?: boolean
  values?: CollectionValue[]
}

const answerShape = shape<WorkspaceFormInputValue>({
  id: number,
  order: number,
  workspace_form_input: needed(formInputShape),
  number: number,
  latitude: number,
  longitude: number,
  attachment: fileShape,
  attachments: listIfSent(fileShape),
  values: listIfSent(shape({ id })),
  recipients: listIfSent(shape({ id })),
})

export interface Post {
  id: number
  workspace: Workspace
  folder?: Folder | null
  user: UserRef
  /** HTML. Posts written in a form have answers instead. */
  content?: string | null
  workspace_form_input_values: WorkspaceFormInputValue[]
  slot?: PublicationSlot | null
  /** This entry of a list represents a campaign. */
  is_campaign?: boolean

  // Dates and states of publication
  created_at: string
  edited_at?: string | null
  /** When it last moved to the top of the feeds, and why. */
  updated_at: string
  last_update_reason?: 'POST_UP' | 'POST_EDITED' | (string & {}) | null
  postdated_at?: string | null
  outdated_at?: string | null
  planned_deleted_at?: string | null
  drafted_at?: string | null
  deleted_at?: string | null
  expired_at?: string | null
  reviewed_at?: string | null
  reviewer?: Partial<UserRef> | null
  waiting_for_review?: boolean
  push_at_publish?: boolean
  email_push_at_publish?: boolean
  /** A suggestion that hasn't been accepted yet. */
  suggest?: boolean
  /** The text is never shortened. */
  displayFull?: boolean
  security_level?: SecurityLevel
  /** Only the author can comment. */
  locked?: boolean

  // Attachments
  attachments: FileAttachment[]
  stacked_attachment?: FileAttachment | null
  display_attachment_in_stacked_view?: boolean
  display_attachment_full_width?: boolean
  shared_resources?: SharedResource[]
  stacked_shared_resource?: SharedResource | null
  link?: Link | null
  event?: Partial<PostEvent> | null
  blog_article?: BlogArticle | null
  campaign?: Campaign | null
  one_mission?: Mission | null
  important?: boolean
  /** The summary for the feed of a shared tag, as HTML, and its picture. */
  resume?: string | null
  image_resume?: string | null

  // Likes and reactions
  likes: UserLike[]
  likers?: string[]
  /** By kind of reaction; an empty list when nobody has reacted. */
  post_reactions?: Record<string, PostReactionCount> | []
  post_reaction_current_user?: UserPostReaction | null
  react_people?: string[]
  comments: Comment[]
  reports?: PostReport[]
  user_is_subscribed?: boolean
  targetUsers?: { id: number; name: string }[]
  post_status?: WorkspacePostStatus | null

  // Feedback and reading
  has_feedback?: boolean
  has_feedback_action?: boolean
  feedback_action_text?: string
  has_feedback_rating?: boolean
  feedback_reaction_text?: string
  post_consultation_history?: PostConsultationHistory | null
  confirmed_post_consultations?: number | null

  // Additional members of list entries
  /** The reader's own like. */
  alreadyLiked?: number | null
  download?: number
  post_consultations?: number
  tags_id?: number[]

  // Only in the client, shared by all cards of the post
  /** The final status that the reader's reply will set. */
  nextStatusId?: number | null
  /** The server knows that the reader has visited its workspace. */
  isMarkedAsRead?: boolean
  /** The reader has deleted it. */
  isDeleted?: boolean
}

const wholePost = shape<Post>({
  id,
  workspace: workspaceShape,
  user: person,
  workspace_form_input_values: list(answerShape),
  waiting_for_review: flag,
  push_at_publish: flag,
  email_push_at_publish: flag,
  suggest: flag,
  displayFull: flag,
  security_level: number,
  locked: flag,
  attachments: list(fileShape),
  shared_resources: records,
  stacked_attachment: fileShape,
  display_attachment_in_stacked_view: flag,
  display_attachment_full_width: flag,
  link: linkShape,
  important: flag,
  likes: list(likeShape),
  likers: listIfSent(text),
  post_reactions: maybe(mapById(reactionCountShape)),
  post_reaction_current_user: userReactionShape,
  react_people: listIfSent(text),
  comments: list(commentShape),
  reports: listIfSent(postReportShape),
  targetUsers: listIfSent(shape({ id })),
  post_status: statusShape,
  post_consultation_history: consultationShape,
  confirmed_post_consultations: number,
  alreadyLiked: number,
  download: number,
  post_consultations: number,
  tags_id: listIfSent(number),
})

/** Without its workspace nobody can tell where it belongs, or what one may do with it. */
export const postShape: Shape<Post> = {
  read(sent) {
    const post = wholePost.read(sent)
    return post && (post.workspace || post.is_campaign) ? post : undefined
  },
}

/** An entry of a list of posts as the server sends it. */
export interface FeedItem {
  post: Post
  /** The reader's own like. */
  alreadyLiked?: number | null
  download?: number | string
  post_consultations?: number
  tags_id?: number[]
}

export const feedItemShape = shape<FeedItem>({
  post: needed(postShape),
  alreadyLiked: number,
  download: number,
  post_consultations: number,
  tags_id: listIfSent(number),
})

const feedItems = list(feedItemShape)

/** Some servers send a single post without a list. */
export const feedShape: Shape<FeedItem[]> = {
  ...feedItems,
  read: (sent) => feedItems.read((sent as Partial<FeedItem> | null)?.post ? [sent] : sent),
}

/** A post as the composer sends it: with the switches and other fields of its form. */
export type PostForm = Partial<Omit<Post, 'id'>> & { id?: number; [field: string]: unknown }

/** A row of a list of documents: a file, a link, or a post without either. */
export interface DocumentItem {
  type: 'attachment' | 'custom_post_attachment' | 'link' | 'post' | 'custom_post'
  attachment?: FileAttachment | null
  link?: Link | null
  post: Post
}

export const documentItemShape = shape<DocumentItem>({
  attachment: fileShape,
  link: linkShape,
  post: needed(postShape),
})

export interface Paging {
  nb_pages: number
  total: number
}

export const pagingShape = shape<Paging>({
  nb_pages: count,
  total: count,
})

interface DocumentPage {
  documents: DocumentItem[]
  paging: Paging
}

export const documentPageShape = shape<DocumentPage>({
  documents: needed(list(documentItemShape)),
  paging: pagingShape,
})
