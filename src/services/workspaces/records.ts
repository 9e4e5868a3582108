import { choices, flag, id, list, listIfSent, number, records, shape, text } from '@/core/answerShapes'
import type { UserRef, WorkspaceRule } from '@/core/user/records'
import type { FileAttachment, SecurityLevel } from '@/services/files/attachment/records'
import type { Category } from './categories/records'
import type { Folder } from './folders/records'
import type { LevelConfig, OrganizationalUnit } from '@/services/people/organisation/records'
import { type WorkspacePostStatus, statusShape } from '@/services/posts/postStatus/records'
import { type WorkspaceReaction, reactionShape } from '@/services/reactions/records'
import type { PublicationSlot, PublicationTrack } from '@/services/slots/records'

export type WorkspaceFormInputType =
  | 'text'
  | 'long_text'
  | 'file'
  | 'files'
  | 'select'
  | 'collection'
  | 'radio'
  | 'position'
  | 'email'
  | 'date'
  | 'numeric'
  | 'title'
  | 'recipients'
  | 'page'
  | 'separator'
  | 'line_space'
  | 'image'

/** One field of a form. */
export interface WorkspaceFormInput {
  id: number
  type: WorkspaceFormInputType
  /** Its position in the form, from 1. */
  order: number
  /** The question; for a title its text, for an image its address. */
  label: string
  /** The text shown before the answer in the post. Without it, none is shown. */
  label_render?: string
  explanation?: string
  default?: string | number | null
  require?: boolean
  /** Only administrators, managers and the author see the answer. */
  hidden?: boolean
  /** Nobody sees the answer. */
  hidden_for_admin?: boolean
  /** The options of select, radio and collection fields. */
  values?: string[]
  level_config?: { id: number } | null

  // Collections
  has_dynamic_values?: boolean
  has_limited_values_count?: boolean
  limited_values_count?: number
  has_qualified_values?: boolean
  qualifications?: string[]

  // Long texts
  has_limited_character_count?: boolean
  limited_character_count?: number
  has_read_more?: boolean

  // Files
  photo_grid?: boolean
  limit_extensions?: boolean
  extensions?: string[]
  /** The same extensions, with a switch for each. */
  selected_extensions?: Record<string, boolean>

  // E-mail addresses to which the server sends messages
  opportunity_mode?: boolean
  recruiting_mode?: boolean

  /** The writer is warned if a post of the last days has the same answer. */
  duplicate?: boolean
  duplicate_days?: number

  has_condition?: boolean
  /** This field only applies if that field has one of the answers in `value_condition`. */
  input_condition?: { id: number; type?: WorkspaceFormInputType; values?: string[] } | null
  /** The accepted answers, joined by "|". */
  value_condition?: string | null

  /** The writer's answer. Its form depends on the type of the field. */
  value?: unknown
}

const texts = listIfSent(text)
/** Where a tick was stored in place of the list, nothing is limited. */
const fileTypes = { ...texts, read: (value: unknown) => (String(value) === 'true' ? [] : texts.read(value)) }

export const formInputShape = shape<WorkspaceFormInput>({
  id,
  order: number,
  require: flag,
  hidden: flag,
  hidden_for_admin: flag,
  values: choices,
  limited_values_count: number,
  qualifications: choices,
  limited_character_count: number,
  photo_grid: flag,
  limit_extensions: flag,
  extensions: fileTypes,
  opportunity_mode: flag,
  recruiting_mode: flag,
  duplicate: flag,
  duplicate_days: number,
})

/** Workspaces with a form ask for these fields instead of a plain text. */
export interface WorkspaceForm {
  id: number
  name?: string
  workspace_form_inputs: WorkspaceFormInput[]
  workspaces?: Workspace[]

  // Settings of the post being written
  push?: boolean
  email_push?: boolean
  security_level?: SecurityLevel
}

export const formShape = shape<WorkspaceForm>({
  id,
  workspace_form_inputs: list(formInputShape),
  push: flag,
  email_push: flag,
  security_level: number,
})

/** A column of the table view: "author", "status", "created_at" …, or "input:<id>" for a field of the form. */
export interface WorkspaceTableColumn {
  type: string
  name: string
  inputType?: string
}

/** A field that can be used as a filter for tiles. */
export interface TileInput {
  id: number
  label: string
  order: number
  inputType?: WorkspaceFormInputType
  /** All of its options are shown at once. */
  unfolded_filter?: boolean
}

/** A place for posts, which users know as a data feed. In the tree and in posts, only some of its members are there. */
export interface Workspace {
  id: number
  name: string
  /** HTML. */
  description?: string
  /** HTML, shown to people who write. */
  writer_description?: string
  category: Category
  icon_name?: string
  icon_color?: string
  /** The new icon while the workspace is edited. */
  icon?: Partial<FileAttachment> | null
  position?: number
  hidden?: boolean
  is_secret?: boolean
  no_index?: boolean
  archived_at?: string | null

  // Owner, readers and writers
  owner?: (Pick<UserRef, 'id'> & Partial<UserRef>) | null
  owner_id?: number | null
  has_owner?: boolean
  /** The number of readers. */
  reader?: number
  /** The number of writers. */
  writer?: number
  writers?: UserRef[]
  followers?: UserRef[]
  admins?: UserRef[]
  writers_email?: string
  followers_email?: string
  admins_email?: string
  readable_by_default?: boolean
  writable_by_default?: boolean
  readable_by_default_for_internals?: boolean
  writable_by_default_for_internals?: boolean
  readable_by_default_for_externals?: boolean
  writable_by_default_for_externals?: boolean
  subscription_management_read_by_user?: boolean
  subscription_management_write_by_user?: boolean
  subscription_management_read_by_user_ous?: OrganizationalUnit[]
  subscription_management_write_by_user_ous?: OrganizationalUnit[]
  subscription_management_half_read_by_user_ous?: OrganizationalUnit[]
  /** Readers can remove its posts from their feed. */
  silent_mode?: boolean
  force_silent_mode?: boolean
  is_user_in_ous_for_half_read_management?: boolean
  is_user_in_ous_for_read_management?: boolean
  is_user_in_ous_for_write_management?: boolean
  subscribers_manageable_by_admins?: boolean
  user_is_subscribed?: boolean
  /** Posts are sent to chosen recipients instead of all readers. */
  subscription_less?: boolean
  is_subscription_less_required?: boolean

  // How posts are written and published
  workspace_form?: WorkspaceForm | null
  post_status?: WorkspacePostStatus[]
  reactions?: WorkspaceReaction[]
  default_view_status?: number | null
  post_must_be_reviewed?: boolean
  allow_user_to_edit_after_moderation?: boolean
  send_email_to_workspace_admins_post_moderate?: boolean
  post_must_be_in_folder?: boolean
  only_owner_folder_create?: boolean
  post_can_be_backdated?: boolean
  post_can_be_postdated?: boolean
  post_can_be_outdated?: boolean
  post_can_be_planned_deleted?: boolean
  post_can_have_event?: boolean
  allow_important_post?: boolean
  allow_feedback?: boolean
  has_post_preview?: boolean
  sensitive_documents?: boolean
  allow_display_attachment_in_stacked_view?: boolean
  allow_display_attachment_full_width?: boolean
  allow_force_push?: boolean
  allow_force_email_push?: boolean
  allow_force_email_push_stacked?: boolean
  force_push_when_new_post?: boolean
  force_email_push_mentions_follow_up?: boolean
  send_email?: boolean
  /** Authors can neither change nor delete their posts. */
  not_editable?: boolean
  allow_writer_to_edit_all_posts?: boolean
  allow_workspace_admin_to_edit_all_posts?: boolean
  no_author_change_on_post_edit?: boolean
  can_writer_change_status?: boolean
  only_writer_can_comment?: boolean
  disable_attachments_in_comments?: boolean
  disable_update_date_on_comment?: boolean
  disable_update_date_on_status?: boolean
  mute_status?: boolean
  auto_delete_posts?: boolean
  auto_delete_posts_day_number?: number
  /** Points that authors get for a post. */
  rewards?: number
  custom_reward_label?: string
  custom_post_action_label?: string
  custom_filter_action_label?: string
  has_for_actions?: boolean
  allow_to_use_in_recruiting_campaign?: boolean
  recruiting_campaign_matching?: { type: string; [key: string]: unknown }[]
  tracks?: PublicationTrack[]
  slots?: PublicationSlot[]
  folders?: Folder[]

  // Views
  has_calendar_view?: boolean
  has_default_calendar_view?: boolean
  has_table_view?: boolean
  has_default_table_view?: boolean
  has_tile_view?: boolean
  has_default_tile_view?: boolean
  hide_folder_mode?: boolean
  calendar_sort_field?: string
  calendar_end_field?: string | null
  calendar_title_field?: string
  /** 1 is Monday. */
  calendar_displayed_days?: number[]
  has_calendar_background_color_as_status?: boolean
  table_configs?: WorkspaceTableColumn[]
  tile_view_inputs?: TileInput[]
  tile_view_disabled_inputs?: TileInput[]
  tile_view_default_period?: string
  tile_view_default_sorting?: string
  tile_pagination?: number
  display_title_in_tiles?: boolean
  input_title_tile?: { id: number } | null
  has_background_color_as_status?: boolean

  // Exports
  posts_pdf?: boolean
  custom_pdf_export_filename?: string
  everyone_can_export?: boolean
  writers_can_export?: boolean
  disable_dl_all_attachments?: boolean
}

export const workspaceShape = shape<Workspace>({
  id,
  position: number,
  hidden: flag,
  reader: number,
  writer: number,
  subscription_management_read_by_user: flag,
  subscription_management_write_by_user: flag,
  silent_mode: flag,
  subscribers_manageable_by_admins: flag,
  subscription_less: flag,
  workspace_form: formShape,
  post_status: listIfSent(statusShape),
  reactions: listIfSent(reactionShape),
  default_view_status: number,
  sensitive_documents: flag,
  only_owner_folder_create: flag,
  not_editable: flag,
  mute_status: flag,
  rewards: number,
  hide_folder_mode: flag,
  calendar_displayed_days: listIfSent(number),
  display_title_in_tiles: flag,
  posts_pdf: flag,
  tracks: records,
  folders: records,
  admins: records,
  table_configs: records,
})

/** The people who read or write in a workspace, with the dimensions that describe them. */
export interface WorkspaceUsers {
  users: UserRef[]
  levelConfigs: LevelConfig[]
}

export interface WorkspaceSubscription {
  workspace_id: number
  workspace_name: string
}

/** A right that people can switch on or off for themselves. */
export const WorkspaceRuleToggle = { read: 0, write: 1, silent: 2 } as const
export type WorkspaceRuleToggle = (typeof WorkspaceRuleToggle)[keyof typeof WorkspaceRuleToggle]

/** The person's rights on the workspaces of each category, by its id. */
export type AuthorizedWorkspaceRules = Record<
  string,
  { name: string; workspaceRules: (WorkspaceRule & { workspace: Workspace })[] }
>
