/*
 * Derives from a workspace's form what its settings can offer: columns, filters, calendar fields,
 * titles and matches for referrals. `getInputs` picks the fields that suit a use, and small
 * mappers turn them into options or entries. `completeViews` builds on those lists to replace
 * missing or outdated settings, so a change to what is offered also changes what survives there.
 * The functions return new objects and leave the workspace they are given as it was.
 */
import { Config } from '@/core/config/config'
import { translated, type Option } from '@/components/ui/form/fields'
import { fixedColumns } from '@/components/views/table/filters'
import { t } from '@/core/translations/translate'
import type {
  TileInput,
  Workspace,
  WorkspaceFormInput,
  WorkspaceFormInputType,
  WorkspaceTableColumn,
} from '@/services/workspaces/records'

/** A field of the form that fills one of a referral's. */
export interface RecruitingMatch {
  /**
   * `input:` and the id of the field, as `toEntry` writes it.
   */
  type: string
  name: string
  inputType: string
  /** The field of the referral. */
  match?: string
}

export type WorkspaceModel = Partial<Workspace>

const withChoices: WorkspaceFormInputType[] = ['select', 'radio', 'collection']
/**
 * `satisfies` checks the types in each list while keeping the keys exact, so `getInputs` accepts
 * only a use that is named here.
 */
const types = {
  recruiting: [...withChoices, 'text', 'long_text', 'email', 'files', 'numeric'],
  column: [...withChoices, 'recipients', 'text', 'date', 'numeric'],
  calendarDate: ['date'],
  calendarTitle: [...withChoices, 'text', 'long_text', 'recipients', 'position', 'numeric'],
  filter: withChoices,
} satisfies Record<string, WorkspaceFormInputType[]>

/**
 * Keeps the order of the form. A workspace without a form has no fields rather than an error.
 */
const getInputs = ({ workspace_form }: WorkspaceModel, use: keyof typeof types) =>
  (workspace_form?.workspace_form_inputs ?? []).filter(({ type }) => types[use].some((each) => each === type))

/**
 * This list excludes, while `types` includes: a type of field that is in neither can head a tile
 * but is offered nowhere else.
 */
const withoutTitle: WorkspaceFormInputType[] = [
  ...(['file', 'files', 'position', 'image', 'collection'] as const),
  ...(['page', 'separator', 'line_space'] as const),
]
/** What can head a tile. */
export const getTitleInputs = ({ workspace_form }: WorkspaceModel) =>
  (workspace_form?.workspace_form_inputs ?? []).filter(({ type }) => !withoutTitle.includes(type))

/**
 * Field 6 becomes `input:6`. `followForm` looks for the same prefix to tell whether a stored entry
 * still has its field, so both must change together.
 */
const toEntry = ({ id, label, type }: WorkspaceFormInput) => ({ type: `input:${id}`, name: label, inputType: type })

export const getRecruitingSources = (workspace: WorkspaceModel): RecruitingMatch[] =>
  getInputs(workspace, 'recruiting').map(toEntry)

const customFields = () => {
  // The setting may hold something other than a list, which counts as no fields. Values are
  // positions, `custom_input_0` being the first, so reordering the setting changes what a stored
  // match points to.
  const fields = Config.qv_recruiting_custom_inputs
  return Array.isArray(fields)
    ? fields.map(({ label }, index) => ({ value: `custom_input_${index}`, name: label }))
    : []
}
const recruitingFields = [
  { value: 'last_name', name: 'UI_LAST_NAME' },
  { value: 'first_name', name: 'UI_FIRST_NAME' },
  { value: 'email', name: 'UI_EMAIL_ADDRESS' },
  { value: 'phone', name: 'UI_PHONE_NUMBER' },
  { value: 'presentation', name: 'UI_INTRODUCTION_CANDIDATE' },
  { value: 'city', name: 'UI_CITY' },
  { value: 'region', name: 'UI_REGION' },
  { value: 'jobs', name: 'UI_JOB' },
  { value: 'relationship', name: 'UI_RELATIONSHIP_PERSON' },
  { value: 'linked_in', name: 'UI_LINKEDIN_LINK' },
  { value: 'attachments', name: 'UI_FILES_CV_COVER_LETTER' },
]
/** The fields of a referral. */
export const getRecruitingFields = (): Option[] => [...translated(recruitingFields), ...customFields()]

/** A column of the form has the name that was stored for it. */
export function getTableColumns(workspace: WorkspaceModel): WorkspaceTableColumn[] {
  // Gives undefined when no name was stored, and the label of the field is then used. An empty
  // stored name is kept, because `??` only replaces null and undefined.
  const nameOf = (type: string) => workspace.table_configs?.find((column) => column.type === type)?.name
  const own = getInputs(workspace, 'column').map(toEntry)
  return [...fixedColumns, ...own.map((column) => ({ ...column, name: nameOf(column.type) ?? column.name }))]
}

/**
 * The calendar settings name a field `custom:3`, whereas columns and matches use `input:3`.
 */
const toCustom = ({ id, label }: WorkspaceFormInput) => ({ value: `custom:${id}`, name: label })
const postDates = [
  { value: 'createdAt', name: 'UI_DATE_WHICH_POST_WAS_CREATED' },
  { value: 'editedAt', name: 'UI_DATE_WHICH_POST_WAS_EDITED' },
  { value: 'updatedAt', name: 'UI_DATE_WHICH_POST_WAS_UPDATED' },
]
/**
 * The first option is also the default: `completeViews` falls back to `createdAt`.
 */
export const getStartFields = (workspace: WorkspaceModel): Option[] => [
  ...translated(postDates),
  ...getInputs(workspace, 'calendarDate').map(toCustom),
]
/**
 * Null comes first so that an end field that is gone turns into no end at all, not into another
 * date.
 */
export const getEndFields = (workspace: WorkspaceModel): Option[] => [
  { value: null, name: t('UI_IGNORE_END_DATE') },
  ...getStartFields(workspace),
]
/**
 * Fields of the form come first, so the default title is the first suitable one, and `content`
 * only if there is none.
 */
export const getTitleFields = (workspace: WorkspaceModel): Option[] => [
  ...getInputs(workspace, 'calendarTitle').map(toCustom),
  { value: 'content', name: t('UI_CONTENT_POST') },
  { value: 'author', name: t('UI_AUTHOR_POST') },
]

/** What the tiles can be narrowed by. */
export const getTileFilters = (workspace: WorkspaceModel): TileInput[] =>
  getInputs(workspace, 'filter').map(({ id, label, type }, order) => ({ id, label, order, inputType: type }))

/** The filters of the tiles, without those that are turned off. */
export function getEnabledFilters(workspace: WorkspaceModel) {
  const disabled = (workspace.tile_view_disabled_inputs ?? []).map(({ id }) => Number(id))
  // Filtering comes after numbering, which leaves gaps: with the first of two filters turned off,
  // the other still has order 1. `followForm` numbers them anew.
  return getTileFilters(workspace).filter(({ id }) => !disabled.includes(Number(id)))
}

const findById = (filters: TileInput[], { id }: TileInput) => filters.find((each) => Number(each.id) === Number(id))

/** What was stored about the fields of the form, as far as the form still has them, and with what is new in it. */
function followForm(workspace: WorkspaceModel): WorkspaceModel {
  // Without a form the result is empty, and spreading it in `completeViews` leaves the stored
  // settings alone. A form with an empty list of fields does go on, and drops every `input:`
  // entry.
  const fields = workspace.workspace_form?.workspace_form_inputs
  if (!fields) return {}
  const { tile_view_inputs, tile_view_disabled_inputs, table_configs, recruiting_campaign_matching } = workspace
  // Entries without the prefix, such as `author`, don't belong to the form and stay.
  const isThere = ({ type }: { type: string }) =>
    !type.startsWith('input:') || fields.some(({ id }) => type === `input:${id}`)
  const stored = tile_view_inputs ?? []
  // A filter without a stored order gets Infinity. Two of those subtract to NaN, which the `|| 0`
  // below turns into a tie, and a stable sort keeps them in form order.
  const orderOf = (filter: TileInput) => findById(stored, filter)?.order ?? Infinity
  // In each filter the form's label and type overwrite the stored ones, while extras such as
  // `unfolded_filter` survive. The other three settings are only returned if they were stored, so
  // that none is set to undefined.
  return {
    tile_view_inputs: getEnabledFilters(workspace)
      .sort((one, other) => orderOf(one) - orderOf(other) || 0) // new ones stay together at the end
      .map((filter, order) => ({ ...findById(stored, filter), ...filter, order })),
    ...(tile_view_disabled_inputs && {
      tile_view_disabled_inputs: getTileFilters(workspace).filter((each) => findById(tile_view_disabled_inputs, each)),
    }),
    ...(table_configs && { table_configs: table_configs.filter(isThere) }),
    ...(recruiting_campaign_matching && {
      recruiting_campaign_matching: recruiting_campaign_matching.filter(isThere),
    }),
  }
}

const allDays = [1, 2, 3, 4, 5, 6, 0]
/**
 * Keeps a value that is among the options, else takes the first option, so `options` must not be
 * empty. Undefined counts as null here but is returned as it is, which is why the end field below
 * still needs its `?? null`.
 */
const orFirst = <Value>(value: Value, options: Option[]) =>
  (options.some((option) => option.value === (value ?? null)) ? value : options[0].value) as Value

/** Each status has its place above the tiles. */
export const completeStatuses = (workspace: WorkspaceModel): WorkspaceModel => ({
  ...workspace,
  ...(workspace.post_status && {
    post_status: workspace.post_status.map((status) => ({ ...status, tile_order: status.tile_order ?? status.order })),
  }),
})

/** Fills in settings of the views that are missing, and lets them follow the form, which may have changed since. */
export function completeViews(workspace: WorkspaceModel): WorkspaceModel {
  // An empty list of days counts as missing, and days stored as strings become numbers.
  const { calendar_displayed_days: days } = workspace
  // `followForm` has to come last, or the stored lists from `completeStatuses` would overwrite the
  // ones it has adapted to the form.
  return {
    ...completeStatuses(workspace),
    calendar_sort_field: orFirst(workspace.calendar_sort_field, getStartFields(workspace)),
    calendar_end_field: orFirst(workspace.calendar_end_field, getEndFields(workspace)) ?? null,
    calendar_title_field: orFirst(workspace.calendar_title_field, getTitleFields(workspace)),
    calendar_displayed_days: days?.length ? days.map(Number) : allDays,
    tile_view_default_sorting: workspace.tile_view_default_sorting || 'recent',
    ...followForm(workspace),
  }
}
