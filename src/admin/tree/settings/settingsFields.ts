/*
 * Describes the form for the settings of a workspace as a list of fields, in groups by subject.
 * getSettingsFields puts it together from constant groups and from functions that need the offered
 * choices or the workspace as it was opened. Small helpers turn the name of a setting into a tick
 * box and other settings into the condition for showing it. Conditions get the workspace as it is
 * being edited, so one tick can reveal further fields. Whether the workspace has an id decides how
 * the groups are laid out.
 */
import WorkspacePicture from '@/components/posts/workspace/WorkspacePicture.vue'
import {
  choices,
  color,
  field,
  folded,
  group,
  number,
  picker,
  richText,
  select,
  text,
  tick,
  translated,
  type FormField,
} from '@/components/ui/form/fields'
import { RoleStore } from '@/core/roles'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { getFoundPicture, getFullName } from '@/presentation/foundPerson'
import { tagColors } from '@/services/colors'
import type { OrganizationalUnit } from '@/services/people/organisation/records'
import type { Category } from '@/services/workspaces/categories/records'
import type { Workspace } from '@/services/workspaces/records'
import { Workspaces } from '@/services/workspaces/workspaces'
import { toolbar, toolbarWithoutImages } from '@/admin/tree/toolbar'
import FileNameHelp from './FileNameHelp.vue'
import RecruitingField from './RecruitingField.vue'
import TableColumnsField from './TableColumnsField.vue'
import TileFiltersField from './TileFiltersField.vue'
import TileStatusesField from './TileStatusesField.vue'
import {
  getEnabledFilters,
  getEndFields,
  getRecruitingSources,
  getStartFields,
  getTableColumns,
  getTileFilters,
  getTitleFields,
  getTitleInputs,
  type WorkspaceModel,
} from './viewRules'

type Field = FormField<WorkspaceModel>
/**
 * Names of settings are checked against the record, so a misspelt one in an option does not
 * compile.
 */
type Setting = keyof Workspace
/**
 * May return whatever the setting holds, such as a form or null; toCondition makes a boolean of
 * it.
 */
type Condition = (workspace: WorkspaceModel) => unknown

/** What the form offers for choice. */
export interface Offers {
  /**
   * Offered for the one category that a workspace belongs to.
   */
  categories: Category[]
  /**
   * Offered by the three fields that limit a subscription setting to some units.
   */
  units: OrganizationalUnit[]
}

/**
 * All the names must hold something truthy. With has_tile_view on and display_title_in_tiles off,
 * the choice of the title field stays hidden.
 */
const isOn =
  (...names: Setting[]): Condition =>
  (workspace) =>
    names.every((name) => workspace[name])
/**
 * A list that is missing counts like an empty one, so there is no field for ordering nothing.
 */
const hasSome = (name: 'tile_view_inputs' | 'post_status') => (workspace: WorkspaceModel) =>
  Boolean(workspace[name]?.length)
/**
 * A function, so that the user is looked at when the field is shown and not when this module is
 * loaded.
 */
const forSuperAdmins = () => User.isSuperAdmin()
/**
 * Without a condition it returns undefined rather than a function, which leaves the field without
 * a rule of its own. Otherwise the result becomes a real boolean: a workspace_form that is an
 * object gives true, null gives false.
 */
const toCondition = (isShown?: Condition) => isShown && ((workspace: WorkspaceModel) => Boolean(isShown(workspace)))
/**
 * The usual tick box of this form, at half width. The condition only governs whether it is shown;
 * nothing here resets the setting when the box disappears.
 */
const option = (name: Setting, label: string, isShown?: Condition): Field =>
  tick(name, label, { isHalf: true, isShown: toCondition(isShown) })

/**
 * These fields stay outside the folded part, because a new workspace can't do without a name and a
 * category.
 */
const identity = ({ categories }: Offers): Field[] => [
  text('name', 'WORKSPACE_ADD_INPUT_NAME', { required: true }),
  picker('category', 'WORKSPACE_LINK_TO_CATEGORY', { required: true, isHalf: true, props: { options: categories } }),
  picker('owner', 'WORKSPACE_ADMIN', {
    isHalf: true,
    // A function, so the placeholder is translated when the props are asked for.
    props: () => ({
      placeholder: t('CHOOSE_WORKSPACE_ADMIN'),
      // Owners are searched by what is typed, while categories are handed over as a complete list.
      search: (typed: string) => Workspaces.findUsersByCriteria(typed),
      textOf: getFullName,
      pictureOf: getFoundPicture,
    }),
  }),
]

/**
 * Built once, when the module is loaded. Whatever depends on roles or on the language must
 * therefore stay inside a function, as isShown and the placeholder below do; a value read directly
 * here would be kept until the page is loaded again.
 */
const presentation: Field[] = [
  richText('description', 'WORKSPACE_ADD_INPUT_DESCRIPTION', { props: { toolbar } }),
  richText('writer_description', 'WORKSPACE_ADD_INPUT_WRITER_DESCRIPTION', {
    props: { toolbar: toolbarWithoutImages },
  }),
  number('rewards', 'WORKSPACE_ADD_INPUT_REWARDS_QV', {
    isHalf: true,
    isShown: () => RoleStore.has('HAS_QV'),
    props: { min: 0 },
  }),
  text('custom_reward_label', 'WORKSPACE_CUSTOM_REWARD_LABEL', {
    isHalf: true,
    // The number may be missing or arrive as text: null and '0' both become 0 and hide the label,
    // '5' shows it.
    isShown: ({ rewards }) => RoleStore.has('HAS_QV') && Boolean(Number(rewards ?? 0)),
    props: () => ({ placeholder: t('WORKSPACE_REWARD_LABEL') }),
  }),
  text('custom_post_action_label', 'WORKSPACE_CUSTOM_POST_ACTION_LABEL', { isHalf: true }),
  text('custom_filter_action_label', 'WORKSPACE_CUSTOM_FILTER_ACTION_LABEL', { isHalf: true }),
]

/**
 * A choice of several units that depends on another setting. The condition is required here,
 * unlike in option, since each of these lists only refines a tick box.
 */
const unitsField = (name: Setting, label: string, { units }: Offers, isShown: Condition) =>
  picker<WorkspaceModel>(name, label, { isShown: toCondition(isShown), props: { multiple: true, options: units } })

/** The options by subject, each in its order. */
const options = (offers: Offers): Field[] => [
  group('UI_POSTING', [
    option('only_owner_folder_create', 'WORKSPACE_ONLY_OWNER_CREATE_FOLDER'),
    option('post_must_be_in_folder', 'WORKSPACE_POST_MUST_BE_IN_FOLDER'),
    option('post_can_be_backdated', 'WORKSPACE_POST_CAN_BE_BACKDATED'),
    option('post_can_be_postdated', 'WORKSPACE_POST_CAN_BE_POSTDATED'),
    option('post_must_be_reviewed', 'WORKSPACE_POST_MUST_BE_REVIEWED'),
    option('post_can_have_event', 'POST_CAN_HAVE_EVENT'),
    option('not_editable', 'STUCK_THE_POSTS'),
    option('post_can_be_outdated', 'WORKSPACE_POSTS_CAN_BE_OUTDATED'),
    option('post_can_be_planned_deleted', 'WORKSPACE_POSTS_CAN_BE_PLANNED_DELETED'),
    option('allow_feedback', 'ALLOW_FEEDBACK'),
    option('auto_delete_posts', 'ALLOW_AUTO_DELETE'),
    number('auto_delete_posts_day_number', 'ALLOW_AUTO_DELETE_DAY_NUMBER', {
      isHalf: true,
      isShown: toCondition(isOn('auto_delete_posts')),
      props: { placeholder: '180', min: 1 },
    }),
    option('allow_to_use_in_recruiting_campaign', 'ALLOW_AS_RECRUITING_FORM', isOn('workspace_form')),
    option('has_for_actions', 'ADMIN_WORKSPACE_ENABLE_FOR_ACTIONS'),
  ]),
  group('UI_NOTIFYING', [
    option('allow_force_push', 'WORKSPACE_ALLOW_FORCE_PUSH'),
    option('allow_force_email_push', 'WORKSPACE_ALLOW_FORCE_EMAIL_PUSH'),
    option(
      'allow_force_email_push_stacked',
      'WORKSPACE_ALLOW_FORCE_EMAIL_PUSH_STACKED',
      isOn('allow_force_email_push'),
    ),
    option('force_push_when_new_post', 'WORKSPACE_FORCE_PUSH_WHEN_NEW_POST'),
    option('send_email', 'WORKSPACE_SEND_EMAIL_ON_NEW_POST'),
    option('silent_mode', 'ADMIN_SILENT_MODE'),
    option('force_silent_mode', 'ADMIN_FORCE_SILENT_MODE'),
    unitsField(
      'subscription_management_half_read_by_user_ous',
      'SUBSCRIPTION_MANAGEMENT_HALF_READ_BY_USER_OUS',
      offers,
      isOn('silent_mode'),
    ),
    option('force_email_push_mentions_follow_up', 'MENTIONS_FOLLOW_UP_EMAIL_PUSH'),
    option('send_email_to_workspace_admins_post_moderate', 'SEND_EMAIL_TO_WORKSPACE_ADMIN_POST_MODERATE'),
  ]),
  group('UI_SHOWING_FINDING', [
    option('is_secret', 'WORKSPACE_IS_SECRET'),
    option('disable_update_date_on_comment', 'APP_PARAMETERS_NO_UPDATE_POST_DATE_ON_COMMENT'),
    option('disable_update_date_on_status', 'APP_PARAMETERS_NO_UPDATE_POST_DATE_ON_STATUS'),
    option('no_index', 'DISABLE_INDEX_WS'),
    option('hidden', 'HIDDEN_WORKSPACE', forSuperAdmins),
    option('has_calendar_view', 'WORKSPACE_HAS_CALENDAR_VIEW'),
    option('has_default_calendar_view', 'WORKSPACE_HAS_DEFAULT_CALENDAR_VIEW', isOn('has_calendar_view')),
    option('has_table_view', 'WORKSPACE_HAS_TABLE_VIEW'),
    option('has_default_table_view', 'WORKSPACE_HAS_DEFAULT_TABLE_VIEW', isOn('has_table_view')),
    option('has_tile_view', 'WORKSPACE_HAS_TILE_VIEW'),
    option('has_default_tile_view', 'WORKSPACE_HAS_DEFAULT_TILE_VIEW', isOn('has_tile_view')),
    option('display_title_in_tiles', 'WORKSPACE_DISPLAY_TILE_IN_TILE_VIEW', isOn('has_tile_view')),
    select(
      'input_title_tile.id',
      'WORKSPACE_FORM_INPUT_TILE_IN_TILE_VIEW',
      (workspace) => getTitleInputs(workspace).map(({ id, label }) => ({ value: Number(id), name: label })),
      { isHalf: true, isShown: toCondition(isOn('has_tile_view', 'display_title_in_tiles')) },
    ),
    option('hide_folder_mode', 'HIDE_FOLDER_MODE'),
    option('allow_display_attachment_in_stacked_view', 'ALLOW_DISPLAY_ATTACHMENT_IN_STACKED_VIEW'),
    option(
      'allow_display_attachment_full_width',
      'ALLOW_DISPLAY_ATTACHMENT_FULL_WIDTH',
      isOn('allow_display_attachment_in_stacked_view'),
    ),
    option('mute_status', 'ADMIN_WORKSPACE_MUTE_STATUS'),
  ]),
  group('UI_FILES_PDF', [
    option('sensitive_documents', 'WORKSPACE_SENSITIVE_DOCUMENTS', () => RoleStore.has('HAS_PDF_TRACING')),
    option('disable_attachments_in_comments', 'WORKSPACE_DISABLE_ATTACHMENTS_IN_COMMENTS'),
    option('posts_pdf', 'WORKSPACE_POST_PDF'),
    text('custom_pdf_export_filename', 'WORKSPACE_CUSTOM_PDF_EXPORT_FILENAME', {
      // Without the PDF export the name stays visible but can't be edited. The props take the
      // workspace as an argument, so they follow the tick box above.
      props: ({ posts_pdf }: WorkspaceModel) => ({ disabled: !posts_pdf }),
    }),
    field('', 'custom_pdf_export_filename', FileNameHelp),
  ]),
]

/**
 * The values follow the numbering of getDay in JavaScript, while the list starts with Monday:
 * index 0 gives 1, Saturday at index 5 gives 6, and Sunday at index 6 gives 7 % 7 = 0. Changing
 * the order of the names would change which number each day gets.
 */
const days = ['UI_MONDAY', 'UI_TUESDAY', 'UI_WEDNESDAY', 'UI_THURSDAY', 'UI_FRIDAY', 'UI_SATURDAY', 'UI_SUNDAY'].map(
  (name, index) => ({
    name,
    value: (index + 1) % 7,
  }),
)
/**
 * These values are stored as they stand and also form the translation keys: '7d' is looked up as
 * UI_TILE_PERIOD_7D. A new period needs a translation under such a key.
 */
const periods = ['1d', '7d', '1m', '3m', '6m', '1y', 'start']
/**
 * The key is what gets stored, the value is the end of the translation key. They differ: 'view' is
 * stored, and its name is found under TILE_ORDER_VIEWS.
 */
const sortings = { recent: 'RECENT', view: 'VIEWS', comment: 'COMMENT', like: 'LIKE' }

/** `stored` is the workspace as it was opened: columns that are chosen again have the names stored for them. */
const views = (stored: WorkspaceModel): Field[] => [
  group(
    'UI_HOW_REFERRAL_FORM_CORRESPONDS_DATA',
    [
      field('recruiting_campaign_matching', 'UI_LIST_FORM_FIELDS', RecruitingField, {
        props: { options: getRecruitingSources(stored), placeholder: t('UI_LIST_FORM_FIELDS') },
      }),
    ],
    { isShown: toCondition(isOn('allow_to_use_in_recruiting_campaign')) },
  ),
  group(
    'UI_OPTIONS_CALENDAR_VIEW',
    [
      select('calendar_sort_field', 'UI_SELECT_FIELD_HOLDS_START_DATE', getStartFields),
      select('calendar_end_field', 'UI_SELECT_FIELD_HOLDS_END_DATE', getEndFields),
      select('calendar_title_field', 'UI_SELECT_FIELD_HOLDS_TITLE', getTitleFields),
      choices('calendar_displayed_days', 'UI_CHOOSE_WHICH_DAYS_WEEK_SHOWN', translated(days), {
        props: { multiple: true },
      }),
      tick('has_calendar_background_color_as_status', 'CALENDAR_BG_AS_STATUS'),
    ],
    { isShown: toCondition(isOn('has_calendar_view')) },
  ),
  group(
    'UI_OPTIONS_TABLE_VIEW',
    [
      field('table_configs', 'UI_COLUMNS', TableColumnsField, {
        hint: 'UI_CHOOSE_RENAME_MOVE_COLUMNS',
        // The columns come from the workspace as it was opened, not from the edited one that a
        // props function could take as its argument.
        props: () => ({ options: getTableColumns(stored), placeholder: t('QV_CREATE_CAMPAIGN_CHOOSE_LEVEL') }),
      }),
    ],
    { isShown: toCondition(isOn('has_table_view')) },
  ),
  group(
    'WORKSPACE_TILE_VIEW_OPTIONS',
    [
      select(
        'tile_view_default_period',
        'TILE_VIEW_DEFAULT_PERIOD_FILTER',
        () => periods.map((value) => ({ value, name: t(`UI_TILE_PERIOD_${value.toUpperCase()}`) })),
        { isHalf: true },
      ),
      select(
        'tile_view_default_sorting',
        'TILE_VIEW_DEFAULT_SORTING',
        () => Object.entries(sortings).map(([value, name]) => ({ value, name: t(`TILE_ORDER_${name}`) })),
        { isHalf: true },
      ),
      picker('tile_view_disabled_inputs', 'TILE_VIEW_DISABLED_FIELDS', {
        props: { multiple: true, options: getTileFilters(stored) },
        // The list for ordering has to follow the list of disabled fields, or it would still offer
        // a field that was just switched off. The new value itself is not needed, as
        // getEnabledFilters works from the whole workspace. When nothing is left enabled, the list
        // is empty and hasSome hides the field below.
        onChange: (_disabled, workspace: WorkspaceModel) => (workspace.tile_view_inputs = getEnabledFilters(workspace)),
      }),
      field('tile_view_inputs', 'TILE_VIEW_FIELDS_ORDER', TileFiltersField, { isShown: hasSome('tile_view_inputs') }),
      field('post_status', 'TILE_VIEW_STATUS_ORDER', TileStatusesField, { isShown: hasSome('post_status') }),
      number('tile_pagination', 'TILE_VIEW_PAGINATION', { isHalf: true, props: { min: 0 } }),
      tick('has_background_color_as_status', 'TILES_BG_AS_STATUS'),
    ],
    { isShown: toCondition(isOn('has_tile_view')) },
  ),
]

/** People get their rights by name once the workspace is stored. */
const participation = (offers: Offers): Field[] => [
  option('readable_by_default', 'WORKSPACE_READABLE_DEFAULT', forSuperAdmins),
  option('writable_by_default', 'WORKSPACE_WRITABLE_DEFAULT', forSuperAdmins),
  option('readable_by_default_for_internals', 'WORKSPACE_READABLE_INTERNALS_DEFAULT', forSuperAdmins),
  option('writable_by_default_for_internals', 'WORKSPACE_WRITABLE_INTERNALS_DEFAULT', forSuperAdmins),
  option('readable_by_default_for_externals', 'WORKSPACE_READABLE_EXTERNALS_DEFAULT'),
  option('writable_by_default_for_externals', 'WORKSPACE_WRITABLE_EXTERNALS_DEFAULT'),
  option('subscription_management_read_by_user', 'SUBSCRIPTION_MANAGEMENT_READ_BY_USER'),
  unitsField(
    'subscription_management_read_by_user_ous',
    'SUBSCRIPTION_MANAGEMENT_READ_BY_USER_OUS',
    offers,
    isOn('subscription_management_read_by_user'),
  ),
  option('subscription_management_write_by_user', 'SUBSCRIPTION_MANAGEMENT_WRITE_BY_USER'),
  unitsField(
    'subscription_management_write_by_user_ous',
    'SUBSCRIPTION_MANAGEMENT_WRITE_BY_USER_OUS',
    offers,
    isOn('subscription_management_write_by_user'),
  ),
]

/**
 * Also built once, so the conditions are functions. The option about keeping the author has two
 * ways to appear: writers may edit all posts in this workspace, or the user has the role that lets
 * administrators edit posts. The first follows the tick box in the form, the second does not
 * depend on the workspace.
 */
const permissions: Field[] = [
  option('disable_dl_all_attachments', 'DISABLE_DL_ALL_ATTACHMENTS'),
  option('allow_writer_to_edit_all_posts', 'AUTHORIZE_WRITERS_TO_UPDATE_POSTS'),
  option('allow_workspace_admin_to_edit_all_posts', 'AUTHORIZE_WORKSPACE_ADMINS_TO_UPDATE_POSTS'),
  option('subscribers_manageable_by_admins', 'AUTHORIZE_WORKSPACE_ADMINS_TO_MANAGE_SUBSCRIBERS'),
  option(
    'no_author_change_on_post_edit',
    'NO_AUTHOR_CHANGE_ON_POST_EDIT',
    ({ allow_writer_to_edit_all_posts }) =>
      allow_writer_to_edit_all_posts || User.hasRole('HAS_ALLOW_ADMIN_TO_EDIT_POST'),
  ),
  option('only_writer_can_comment', 'WORKSPACE_ONLY_CONTRIBUTORS_COMMENTS'),
  tick('subscription_less', 'SUBLESS', { isHalf: true, hint: 'UI_AUTHORS_CHOOSE_RECIPIENTS' }),
  option('is_subscription_less_required', 'SUBLESS_REQUIRED', isOn('subscription_less')),
  option('everyone_can_export', 'ALL_READERS_CAN_EXPORT'),
  option('writers_can_export', 'WRITERS_CAN_EXPORT'),
  option('allow_user_to_edit_after_moderation', 'AUTHORIZE_UPDATE_AFTER_MODERATION_AND_PUBLICATION'),
  option('allow_important_post', 'WORKSPACE_ALLOW_IMPORTANT_POST'),
  option('has_post_preview', 'WORKSPACE_PREVIEW_POST'),
  option('can_writer_change_status', 'WORKSPACE_CAN_WRITER_CHANGE_STATUS'),
]

/**
 * Kept apart from the statuses below, which have a condition of their own; both end up in the same
 * group.
 */
const appearance: Field[] = [
  color('icon_color', 'WORKSPACE_ADD_INPUT_COLOR', { props: { palette: tagColors } }),
  field('icon', 'WORKSPACE_ADD_ICON', WorkspacePicture),
]

/**
 * A new workspace has no id until it has been saved.
 */
const isStored = ({ id }: WorkspaceModel) => Boolean(id)
/**
 * The choices come from the post_status of the edited workspace, by id. A workspace without
 * statuses gives an empty list instead of an error.
 */
const statuses: Field[] = [
  select(
    'default_view_status',
    'UI_CHOOSE_DEFAULT_STATUS_VIEW',
    ({ post_status }) => (post_status ?? []).map(({ id, label }) => ({ value: id, name: label })),
    { isShown: isStored, props: { emptyText: '–' } },
  ),
]

/** Everything that can be set about a workspace. What a new one seldom needs is folded. */
export function getSettingsFields(stored: WorkspaceModel, offers: Offers): Field[] {
  // The same groups serve both new and stored workspaces, in this order. The views add four groups
  // of their own, and each is shown only while the setting it belongs to is on, so they are spread
  // into the list rather than wrapped in another group.
  const others = [
    group('UI_PRESENTATION', presentation),
    group('UI_OPTIONS', options(offers)),
    ...views(stored),
    group('PERMISSIONS', permissions),
    group('UI_APPEARANCE', [...appearance, ...statuses]),
  ]
  // Name, category, owner and participation come first in both cases. A stored workspace shows the
  // other groups openly, a new one has them in a single folded part. The hint differs as well: for
  // a stored workspace it speaks of unticking, for a new one of who reads and who posts. The
  // fields are built for the workspace passed in, so another workspace needs a new call.
  return [
    ...identity(offers),
    group('UI_WHO_READS_WHO_WRITES', participation(offers), {
      hint: stored.id ? 'UI_UNTICKING_REMOVES_NOBODY' : 'UI_SUBSCRIBERS_READ_CONTRIBUTORS_POST_NAME',
    }),
    ...(stored.id ? others : [folded('UI_ADVANCED_OPTIONS', others)]),
  ]
}
