import type { BeyondName } from '@/core/sending/beyond'
import type { UserRef } from '@/core/user/records'
import type { Campaign } from '@/services/campaigns/records'
import type { FileAttachment } from '@/services/files/attachment/records'
import type { BlogArticle } from '@/services/knowledge/blog/records'
import type { SharedResource } from '@/services/knowledge/resources/records'
import type { Post, PostEvent } from '@/services/posts/records'
import type { PublicationSlot } from '@/services/slots/records'
import type { Folder } from '@/services/workspaces/folders/records'
import type { Workspace } from '@/services/workspaces/records'

/** A date from a date field, a stored post or a draft. */
export type FormDate = Date | string | number | null

/** Each date has a switch, and is only used when that is on. */
export const dateNames = ['postdated', 'backdated', 'outdated', 'planned_deleted'] as const
export type DateName = (typeof dateNames)[number]

/**
 * What every server takes of a new post, and nothing else leaves: most refuse the whole post for a member that they don't
 * know. What only some know is named in `core/sending/beyondSwitches`, and goes out as `toBody` says (`./submission`).
 */
export const taken = [
  'id content link attachments images shared_resources security_level important targetUsers slot is_draft suggest',
  'stacked_attachment stacked_shared_resource display_attachment_in_stacked_view display_attachment_full_width',
  'attach_campaign campaign attach_article article blog_article attach_mission mission waiting_for_review workspaces',
  'has_feedback has_feedback_action has_feedback_rating feedback_action_text feedback_reaction_text expire_at_option',
  'postdated_option backdated_option outdated_option planned_deleted_option auto_postdated',
  'push email_push had_already_push had_already_email_push event folder folder_id has_forbidden_word',
  'postdated_at backdated_at outdated_at planned_deleted_at expired_at',
] as const
type Words<Text> = Text extends `${infer First} ${infer Rest}` ? First | Words<Rest> : Text

interface EventForm extends Partial<Omit<PostEvent, 'dateStart' | 'dateEnd'>> {
  dateStart?: FormDate
  dateEnd?: FormDate
  /** The followers of the workspace get it by e-mail. */
  sendToReaders?: boolean
}

export interface SlotForm extends PublicationSlot {
  displayStartsAt?: Date
  displayEndsAt?: Date
}

/** What the form adds to a post, or holds in another way. */
interface OwnMembers {
  id?: number
  folder_id?: number | null
  images?: unknown[]
  slot?: SlotForm | null
  has_forbidden_word?: boolean
  is_draft?: boolean

  backdated_option?: boolean
  backdated_at?: FormDate
  postdated_option?: boolean
  postdated_at?: FormDate
  outdated_option?: boolean
  outdated_at?: FormDate
  planned_deleted_option?: boolean
  planned_deleted_at?: FormDate
  /** The post will be published once its video has been converted. */
  auto_postdated?: boolean

  /** Send notifications of the post. If the workspace has a form, that holds these switches. */
  push?: boolean
  email_push?: boolean
  /** Notifications have already been sent. */
  had_already_push?: boolean
  had_already_email_push?: boolean

  event?: EventForm | null
  attach_campaign?: boolean
  attach_article?: boolean
  article?: BlogArticle | null
  attach_mission?: boolean
  mission?: Campaign | null
  targetUsers?: Pick<UserRef, 'id' | 'name'>[]

  // For suggestions
  workspaces?: Workspace[]
  expire_at_option?: boolean
  expired_at?: FormDate
}

type Members = OwnMembers & Omit<Post, keyof OwnMembers>

/** What the form reads of a stored post. */
type Read =
  | 'user'
  | 'created_at'
  | 'drafted_at'
  | 'push_at_publish'
  | 'email_push_at_publish'
  | 'one_mission'
  | 'workspace_form_input_values'

/** The post while it is written. A stored one has all its members. */
export type EditedPost = Partial<Pick<Members, Words<(typeof taken)[number]> | Read | (keyof Members & BeyondName)>>

/** Also removes the date of publication, which came from the slot. */
export const withoutSlot = ({ slot: _, postdated_option: __, postdated_at: ___, ...form }: EditedPost): EditedPost =>
  form

/** The answer of a field for files. */
export interface FilesAnswer {
  attachments: FileAttachment[]
  sharedResources: SharedResource[]
}

/** The post being written and its surroundings. All rules of the editor read this. */
export interface Writing {
  form: EditedPost
  /** The members with which a stored post has come. */
  answered: string[]
  /** Null when a post is suggested to several workspaces. Its form holds the answers. */
  workspace: Workspace | null
  folder: Folder | null
  /** The post is suggested to somebody else's workspace. */
  suggest: boolean
  /** A moderator reviews and publishes it. */
  isReview: boolean
  hasEvent: boolean
  /** The people named in e-mail fields have agreed. */
  allowUseEmail: boolean
}
