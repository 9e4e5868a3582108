import type { UserRef } from '@/core/user/records'
import type { Campaign } from '@/services/campaigns/records'
import type { FileAttachment } from '@/services/files/attachment/records'
import type { BlogArticle } from '@/services/knowledge/blog/records'
import type { SharedResource } from '@/services/knowledge/sharedDocuments/records'
import type { Post, PostEvent } from '@/services/posts/records'
import type { PublicationSlot } from '@/services/slots/records'
import type { Folder } from '@/services/workspaces/folders/records'
import type { Workspace } from '@/services/workspaces/records'

/** As a date field leaves it, a stored post or a draft holds it. */
export type FormDate = Date | string | number | null

/** Each has a switch, and counts only with it. */
export const dateNames = ['postdated', 'backdated', 'outdated', 'planned_deleted'] as const
export type DateName = (typeof dateNames)[number]

type Rewritten = 'event' | 'slot' | 'targetUsers' | 'expired_at' | `${DateName}_at`

export interface EventForm extends Partial<Omit<PostEvent, 'dateStart' | 'dateEnd'>> {
  dateStart?: FormDate
  dateEnd?: FormDate
  /** Those who follow the workspace get it by e-mail. */
  sendToReaders?: boolean
}

export interface SlotForm extends PublicationSlot {
  displayStartsAt?: Date
  displayEndsAt?: Date
}

/** What somebody writes: a whole post when it is changed, with the switches of the form. It is sent as it stands. */
export interface EditedPost extends Partial<Omit<Post, Rewritten | 'id'>> {
  id?: number
  folder_id?: number | null
  images?: unknown[]
  slot?: SlotForm | null
  has_forbidden_word?: boolean
  is_draft?: boolean
  /** An earlier sending, in milliseconds, of which nobody knows whether it has arrived. */
  sent_at?: number

  backdated_option?: boolean
  backdated_at?: FormDate
  postdated_option?: boolean
  postdated_at?: FormDate
  outdated_option?: boolean
  outdated_at?: FormDate
  planned_deleted_option?: boolean
  planned_deleted_at?: FormDate
  /** Published once its video has been converted. */
  auto_postdated?: boolean

  /** Tell people of it. A form of the workspace holds its own. */
  push?: boolean
  email_push?: boolean
  /** That has happened already. */
  had_already_push?: boolean
  had_already_email_push?: boolean

  event?: EventForm | null
  attach_campaign?: boolean
  attach_article?: boolean
  article?: BlogArticle | null
  attach_mission?: boolean
  mission?: Campaign | null
  targetUsers?: Pick<UserRef, 'id' | 'name'>[]

  // A suggestion
  workspaces?: Workspace[]
  expire_at_option?: boolean
  expired_at?: FormDate
}

/** The answer of a field for files. */
export interface FilesAnswer {
  attachments: FileAttachment[]
  sharedResources: SharedResource[]
}

/** Where a text goes, and how it came to be written. Every rule of the editor reads this. */
export interface Writing {
  form: EditedPost
  /** None for a suggestion to several. Its form holds the answers. */
  workspace: Workspace | null
  folder: Folder | null
  /** Proposed to somebody else's workspace. */
  suggest: boolean
  /** A moderator publishes it. */
  isReview: boolean
  hasEvent: boolean
  /** Those whom e-mail fields name have agreed. */
  allowUseEmail: boolean
}
