import type { UserRef, WorkspaceRule } from '@/core/user/records'
import type { FileAttachment, SecurityLevel } from '@/services/files/attachment/records'
import type { Category } from './categories/records'
import type { Folder } from './folders/records'
import type { LevelConfig, OrganizationalUnit } from '@/services/people/organisation/records'
import type { WorkspacePostStatus } from '@/services/posts/postStatus/records'
import type { WorkspaceReaction } from '@/services/posts/reaction/records'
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
  /** From 1. */
  order: number
  /** What the writer is asked; a title's text; an image's address. */
  label: string
  /** Before the answer on the post; empty for none. */
  label_render?: string
  explanation?: string
  default?: string | number | null
  require?: boolean
  /** The answer is for administrators, managers and the author only. */
  hidden?: boolean
  /** The answer is for nobody. */
  hidden_for_admin?: boolean
  /** What select, radio and collection fields offer. */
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
  /** The same as one mark for each. */
  selected_extensions?: Record<string, boolean>

  // E-mail addresses of people who will be written to
  opportunity_mode?: boolean
  recruiting_mode?: boolean

  /** Warns of posts of the last days with the same answer. */
  duplicate?: boolean
  duplicate_days?: number

  has_condition?: boolean
  /** The field on whose answer it depends whether this one applies. */
  input_condition?: { id: number; type?: WorkspaceFormInputType; values?: string[] } | null
  /** The answers that let it apply, joined by "|". */
  value_condition?: string | null

  /** What the writer has answered so far; its shape depends on the type. */
  value?: unknown
}

/** Takes the place of the plain post in the workspaces that use it. */
export interface WorkspaceForm {
  id: number
  name?: string
  workspace_form_inputs: WorkspaceFormInput[]
  workspaces?: Workspace[]

  // Choices for the post being written
  push?: boolean
  email_push?: boolean
  security_level?: SecurityLevel
}

/** "author", "status", "created_at" and the like, or "input:<id>" for the answers to a field. */
export interface WorkspaceTableColumn {
  type: string
  name: string
  inputType?: string
}

/** A field by whose options the tiles can be narrowed, as administrators choose it. */
export interface TileInput {
  id: number
  label: string
  order: number
  inputType?: WorkspaceFormInputType
  /** Its options all show. */
  unfolded_filter?: boolean
}

/** Holds posts; people know it as a data feed. The tree and posts carry only some of its fields. */
export interface Workspace {
  id: number
  name: string
  /** HTML. */
  description?: string
  /** HTML, for those who write. */
  writer_description?: string
  category: Category
  icon_name?: string
  icon_color?: string
  /** The icon's replacement while it is edited. */
  icon?: Partial<FileAttachment> | null
  position?: number
  hidden?: boolean
  is_secret?: boolean
  no_index?: boolean
  archived_at?: string | null

  // Who owns, reads and writes it
  owner?: (Pick<UserRef, 'id'> & Partial<UserRef>) | null
  owner_id?: number | null
  has_owner?: boolean
  /** How many read. */
  reader?: number
  /** How many write. */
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
  /** Readers may keep its posts out of their feed. */
  silent_mode?: boolean
  force_silent_mode?: boolean
  is_user_in_ous_for_half_read_management?: boolean
  is_user_in_ous_for_read_management?: boolean
  is_user_in_ous_for_write_management?: boolean
  subscribers_manageable_by_admins?: boolean
  user_is_subscribed?: boolean
  /** Posts go to chosen recipients instead of the readers. */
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
  /** Points for a post. */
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

/** Who reads or writes a workspace, with the dimensions that describe them. */
export interface WorkspaceUsers {
  users: UserRef[]
  levelConfigs: LevelConfig[]
}

export interface WorkspaceSubscription {
  workspace_id: number
  workspace_name: string
}

/** The right that a person switches for themselves. */
export const WorkspaceRuleToggle = { read: 0, write: 1, silent: 2 } as const
export type WorkspaceRuleToggle = (typeof WorkspaceRuleToggle)[keyof typeof WorkspaceRuleToggle]

/** The own rights in one category, by its id. */
export type AuthorizedWorkspaceRules = Record<
  string,
  { name: string; workspaceRules: (WorkspaceRule & { workspace: Workspace })[] }
>
