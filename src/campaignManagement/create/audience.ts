/*
 * Builds the form fields with which a campaign's audience is chosen. The target code held by the
 * model decides which picker is shown: workspaces, levels of one dimension, or groups. Missions
 * get no choice of target, and their levels can also be typed as text. Options come from what the
 * wizard offers, while the change handlers write totals and cleared selections back into the
 * model.
 */
import { compareTexts } from '@/core/compareTexts'
import { choices, field, group, longText, picker, select, tick } from '@/components/ui/form/fields'
import { figureFormat } from '@/core/translations/figures'
import { t } from '@/core/translations/translate'
import {
  canChangeTarget,
  canChangeTargetUserOrganizationalUnits,
  canChangeTargetWorkspaces,
  countUsers,
  hasPermissionToTarget,
} from '@/services/campaignManagement/create/audience'
import type { CampaignModel, TargetCode } from '@/services/campaignManagement/create/records'
import { getLevelName } from '@/services/people/organisation/names'
import type { Level } from '@/services/people/organisation/records'
import type { Workspace } from '@/services/workspaces/records'
import AudiencePicker from './AudiencePicker.vue'
import type { CampaignWizard } from './wizard'

/** Each with its name, and what it means. */
const codes: [TargetCode, string, string][] = [
  ['1', 'QV_CREATE_CAMPAIGN_TARGET_INTERNAL_ONLY', 'UI_EVERYBODY_COMPANY'],
  ['2', 'QV_CREATE_CAMPAIGN_TARGET_EXTERNAL_ONLY', 'UI_PARTNERS_CLIENTS_OTHER_GUESTS'],
  ['3', 'QV_CREATE_CAMPAIGN_TARGET_WORKSPACE', 'UI_SUBSCRIBERS_DATA_FEEDS_CHOOSE'],
  ['4', 'QV_CREATE_CAMPAIGN_SELECT_TARGET_BY_SEGMENTATION', 'UI_PEOPLE_REGION_STORE_TRADE'],
  ['5', 'QV_CREATE_CAMPAIGN_TARGET_USER_ORGANIZATIONAL_UNITS', 'UI_MEMBERS_GROUPS_CHOOSE'],
]

/**
 * Missions differ in most conditions below: who sets the dimension, whether levels may be typed,
 * and when levels are required.
 */
const isMission = ({ type }: CampaignModel) => type === 'mission'
/**
 * Takes the code first and the model later, so isFor('3') can be handed over directly as a
 * condition.
 */
const isFor =
  (code: TargetCode) =>
  ({ target }: CampaignModel) =>
    target === code

/**
 * A missing or unreadable total is shown as 0. The plural starts above 1, so 0 and 1 both take the
 * singular word, and 2 takes the plural.
 */
const count = (total: unknown, one: string, several: string) =>
  `${figureFormat(Number(total) || 0)} ${t(Number(total) > 1 ? several : one)}`
const sizeOfWorkspace = ({ reader }: Workspace) => count(reader, 'WORKSPACE_READER', 'WORKSPACE_READERS')
const sizeOfLevel = ({ users }: Level) =>
  count(users, 'QV_CREATE_CAMPAIGN_LEVEL_USER', 'QV_CREATE_CAMPAIGN_LEVEL_USERS')
const byName = (one: Level, other: Level) => compareTexts(one.name, other.name)

/** Missions are for stores, for groups, or for both. */
const needsLevels = (model: CampaignModel) => !isMission(model) || !model.user_organizational_units_target?.length

/** The levels of one dimension. For missions, the platform sets the dimension. */
function getLevelFields({ offered, selectedMissionLevel, campaign }: CampaignWizard) {
  // These are read when the fields are built, as are the name and the options below; only the
  // functions inside the fields look at the model later.
  const { levels, levelConfigs } = offered
  // For a mission the index comes from the wizard, otherwise from the campaign's own selection.
  const index = campaign.type === 'mission' ? selectedMissionLevel : campaign.levels_target_index
  // Indexes are compared as numbers because the select below stores them as text: '2' has to match
  // 2. The filter returns a new array, so sorting leaves the offered levels in their order.
  const ofDimension = levels.filter((level) => Number(level.index) === Number(index)).sort(byName)
  // Stores the total in the model, where the picker's summary line reads it.
  const countLevels = (_: unknown, model: CampaignModel) => (model.levels_total_users = countUsers(model.levels_target))
  // Without an index there is no dimension to name, and the picker below stays hidden.
  const name = index ? getLevelName(levelConfigs, index) : ''
  return [
    select<CampaignModel>(
      'levels_target_index',
      'QV_CREATE_CAMPAIGN_SELECT_LEVELS',
      levelConfigs.map((config) => ({ name: `${t('UI_BY_LABEL')} ${config.name}`, value: String(config.index) })),
      {
        required: true,
        // Missions never see this select, as their dimension is set elsewhere.
        isShown: (model) => isFor('4')(model) && !isMission(model),
        props: { emptyText: t('ADMIN_MENU_HELPDESK_COMMON_CHOOSE_LEVEL_CRITERA_LABEL') },
        // Levels already chosen belong to the former dimension, so they and their user total are
        // cleared together.
        onChange: (_, model) => Object.assign(model, { levels_target: [], levels_total_users: 0 }),
      },
    ),
    field<CampaignModel>(
      'levels_target',
      campaign.type === 'mission' ? `${name} (${campaign.levels_target.length})` : name,
      AudiencePicker,
      {
        required: needsLevels,
        // Needs a dimension, and gives way to the text box when a mission's levels are typed.
        isShown: (model) => isFor('4')(model) && Boolean(index) && !(isMission(model) && model.levelsInTextarea),
        props: (model) => ({
          options: ofDimension,
          sizeOf: sizeOfLevel,
          placeholder: t('QV_CREATE_CAMPAIGN_CHOOSE_LEVEL'),
          total: t('QV_CREATE_CAMPAIGN_LEVEL_INFOS', {
            levels: model.levels_target.length,
            users: model.levels_total_users ?? 0,
          }),
        }),
        onChange: countLevels,
      },
    ),
    tick<CampaignModel>('levelsInTextarea', 'ADD_LEVEL_IN_TEXTAREA', {
      hint: 'UI_TYPED_STORES_REPLACE',
      isShown: isMission,
      // Runs for ticking and unticking alike, so no names typed earlier remain in either mode.
      onChange: (_, model) => Object.assign(model, { levelsInTextareaValue: '', levelsWritten: [] }),
    }),
    longText<CampaignModel>('levelsInTextareaValue', 'ONE_LEVEL_BY_LINE_IN_TEXTAREA', {
      required: needsLevels,
      // The counterpart of the picker's condition: a mission shows one or the other.
      isShown: (model) => isMission(model) && Boolean(model.levelsInTextarea),
      props: { rows: 8 },
      // Keeps the text and its lines in step: 'North' and 'South' on two lines give two names, an
      // emptied box gives an empty list rather than one empty name.
      onChange: (names, model) => (model.levelsWritten = names ? String(names).split('\n') : []),
    }),
  ]
}

/** Whom the campaign is for. */
export function getAudienceFields(wizard: CampaignWizard) {
  const { workspaces, levels, organizationalUnits } = wizard.offered
  const { type } = wizard.campaign
  return group<CampaignModel>('QV_CREATE_CAMPAIGN_TARGET_TITLE', [
    choices<CampaignModel>(
      'target',
      'QV_CREATE_CAMPAIGN_TARGET_TITLE',
      codes
        .filter(([code]) => hasPermissionToTarget(code, type, levels))
        .map(([value, name, hint]) => ({ value, name: t(name), hint: t(hint) })),
      { isShown: (model) => !isMission(model) && canChangeTarget(model, levels), props: { isLabelHidden: true } },
    ),
    field<CampaignModel>('workspaces_target', 'QV_CREATE_CAMPAIGN_SELECT_WORKSPACES', AudiencePicker, {
      required: true,
      isShown: isFor('3'),
      // As a function of the model, this gives totals and the disabled state that follow the
      // current selection.
      props: (model) => ({
        options: workspaces,
        // Workspaces without a category share the group with the empty name.
        groupOf: ({ category }: Workspace) => category?.name ?? '',
        sizeOf: sizeOfWorkspace,
        disabled: !canChangeTargetWorkspaces(model),
        placeholder: t('QV_CREATE_CAMPAIGN_CHOOSE_WORKSPACE'),
        total: t('QV_CREATE_CAMPAIGN_WORKSPACE_INFOS', {
          workspaces: model.workspaces_target.length,
          readers: model.workspaces_total_readers ?? 0,
        }),
      }),
      // The count runs in the background, and the catch keeps a failure from surfacing as an
      // unhandled rejection.
      onChange: () => void wizard.countReaders().catch(() => {}), // the former number stays
    }),
    ...getLevelFields(wizard),
    picker<CampaignModel>('user_organizational_units_target', 'QV_CREATE_CAMPAIGN_SELECT_USER_ORGANIZATIONAL_UNITS', {
      required: isFor('5'),
      isShown: isFor('5'),
      props: (model: CampaignModel) => ({
        multiple: true,
        options: organizationalUnits,
        disabled: !canChangeTargetUserOrganizationalUnits(model),
        placeholder: t('QV_CREATE_CAMPAIGN_CHOOSE_USER_ORGANIZATIONAL_UNITS'),
      }),
    }),
  ])
}
