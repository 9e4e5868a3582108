/*
 * Builds the fields of the form's settings: audience, export, delegates, schedule and options. The
 * export and delegate groups are the same for every campaign and are made once, while the schedule
 * and options are built on each call, because labels, hints and choices there depend on the
 * campaign or on the offered workspaces. Whether a field is shown is decided from the model, and
 * the onChange handlers write to that same model, so that ticks which exclude or need each other
 * stay consistent.
 */
import { field, group, longText, picker, text, tick, type FormField } from '@/components/ui/form/fields'
import DateTimeField from '@/components/ui/controls/DateTimeField.vue'
import { Config } from '@/core/config/config'
import { toMoment } from '@/core/moments'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import { dateFormat } from '@/services/campaignManagement/create/openCampaign'
import type { CampaignModel } from '@/services/campaignManagement/create/records'
import { campaignKinds } from '@/services/campaigns/kinds'
import type { Workspace } from '@/services/workspaces/records'
import { Workspaces } from '@/services/workspaces/workspaces'
import { getAudienceFields } from './audience'
import InternalWorkspacePicker from './InternalWorkspacePicker.vue'
import type { StepFields } from './wizard'

const isMission = ({ type }: CampaignModel) => type === 'mission'
const isSurvey = ({ type }: CampaignModel) => type === 'survey'
const isRecruiting = ({ type }: CampaignModel) => type === 'recruiting'
const isRunning = ({ status }: CampaignModel) => status === 2
/**
 * Status 3 has begun but isn't running: its start date stays fixed, as with status 2, yet
 * isRunning is false for it.
 */
const hasBegun = ({ status }: CampaignModel) => status === 2 || status === 3

/** It begins by itself, later. */
export const isScheduled = ({ hasSchedule, startNow, startDate }: CampaignModel) =>
  Boolean(hasSchedule && !startNow && startDate)

const exportFields = group<CampaignModel>(
  'QV_CREATE_CAMPAIGN_EXPORT_ZIP',
  [
    tick('allow_export_zip', 'QV_CREATE_CAMPAIGN_EXPORT_ZIP_ENABLE'),
    text<CampaignModel>('export_zip_name', 'QV_CREATE_CAMPAIGN_EXPORT_ZIP_PLACEHOLDER', {
      // A name that is already there keeps its field in view after the tick is removed, so it can
      // still be read and emptied.
      isShown: ({ allow_export_zip, export_zip_name }) => Boolean(allow_export_zip || export_zip_name),
      props: { autocomplete: 'off' },
    }),
  ],
  { isShown: (model) => isSurvey(model) && Boolean(Config.allow_export_qv) },
)

/**
 * The full name wins. Otherwise a first name "Ada" without a last name gives "Ada", as trim drops
 * the space beside the empty half.
 */
const nameOf = ({ name, first_name, last_name }: UserRef) => name || `${first_name ?? ''} ${last_name ?? ''}`.trim()
const delegateFields = group<CampaignModel>(
  'QV_CREATE_CAMPAIGN_DELEGATE',
  [
    // Nobody stays in charge, unseen, of what isn't delegated any more.
    tick<CampaignModel>('show_assistants', 'QV_CREATE_CAMPAIGN_ENABLE_DELEGATE', {
      onChange: (isOn, model) => isOn || (model.assistants = []),
    }),
    picker<CampaignModel>('assistants', 'QV_CREATE_CAMPAIGN_DELEGATE_LIST', {
      isShown: ({ show_assistants }) => Boolean(show_assistants),
      hint: 'UI_ACCESS_TO_OLDER',
      props: {
        multiple: true,
        textOf: nameOf,
        // The person's own id goes along with each search, so a user has to be loaded before
        // anyone types here.
        search: (typed: string) => Workspaces.findUsersByCriteria(typed, [User.getUserObject()!.id]),
      },
    }),
  ],
  { isShown: ({ type }) => type !== 'social' && type !== 'mission' },
)

/**
 * Makes one date field with the settings that all dates of the schedule share. What is given in
 * more replaces the defaults, such as isShown, but its props are merged into the common ones
 * instead of taking their place.
 */
const date = (
  name: string,
  label: string,
  more: Pick<FormField<CampaignModel>, 'hint' | 'isShown' | 'required'> & { props: object },
) =>
  field<CampaignModel>(name, label, DateTimeField, {
    isHalf: true,
    isShown: ({ hasSchedule }) => Boolean(hasSchedule),
    ...more,
    // This has to stand after the spread of more, whose own props would otherwise remove the value
    // format and the placeholder.
    props: (model) => ({
      isWholeHours: true,
      valueFormat: dateFormat,
      placeholder: t(label),
      ...(typeof more.props === 'function' ? more.props(model) : more.props),
    }),
  })

/** The start of a running campaign can't be chosen again. It is kept, in case the dates are turned on again. */
function onChangeSchedule(isOn: unknown, model: CampaignModel) {
  // Runs when the tick is set as well as when it is removed, so dates are chosen afresh each time.
  // For status 1 both dates become null; for status 2 or 3 only the end does.
  Object.assign(model, { startNow: false, startDate: hasBegun(model) ? model.startDate : null, endDate: null })
  // Without dates nothing expires.
  if (!isOn && isMission(model)) model.autoValidationAfterExpiredDate = false
}

const getScheduleFields = ({ type, autoValidationOnceRealizationDone }: CampaignModel) => {
  // A mission that is validated once it is done gets the label
  // ENABLE_DATES_FOR_MISSION_WITHOUT_EXPIRED_DATE, as its closing date isn't shown then.
  const withoutExpiry = autoValidationOnceRealizationDone ? '_WITHOUT_EXPIRED_DATE' : ''
  const label = type === 'mission' ? `ENABLE_DATES_FOR_MISSION${withoutExpiry}` : 'QV_CREATE_CAMPAIGN_ENABLE_DATES'
  return group<CampaignModel>('QV_CREATE_CAMPAIGN_DATE_TITLE', [
    tick<CampaignModel>('autoValidationOnceRealizationDone', 'AUTO_VALIDATION_ONCE_REALIZATION_DONE', {
      isShown: isMission,
      onChange: (isOn, model) => isOn && (model.autoValidationAfterExpiredDate = false),
    }),
    tick<CampaignModel>('autoValidationAfterExpiredDate', 'AUTO_VALIDATION_AFTER_EXPIRED_DATE', {
      isShown: (model) => isMission(model) && !model.autoValidationOnceRealizationDone,
      // Expiry needs dates, so this turns the schedule on as well. It is the counterpart of the
      // tick above, which turns expiry off: the two ways of validating by itself exclude each
      // other.
      onChange: (isOn, model) =>
        isOn && Object.assign(model, { autoValidationOnceRealizationDone: false, hasSchedule: true }),
    }),
    tick<CampaignModel>('hasSchedule', label, {
      props: ({ is_event }: CampaignModel) => ({ disabled: Boolean(is_event) }),
      onChange: onChangeSchedule,
    }),
    date('startDate', 'QV_CREATE_CAMPAIGN_DATE_START_PLACEHOLDER', {
      required: true,
      // With startNow the date is filled in by that tick, and after the beginning it is fixed; in
      // both cases it is shown but can't be edited.
      props: (model: CampaignModel) => ({ disabled: Boolean(model.startNow) || hasBegun(model) }),
    }),
    date('endDate', 'QV_CREATE_CAMPAIGN_DATE_END_PLACEHOLDER', {
      required: true,
      hint: type === 'mission' ? 'UI_MISSION_END_MEANS' : undefined,
      props: ({ startDate }: CampaignModel) => ({ min: startDate, ends: 'evening' }),
    }),
    date('closingDate', 'CHOOSE_CLOSING_DATE', {
      required: ({ autoValidationAfterExpiredDate }) => Boolean(autoValidationAfterExpiredDate),
      hint: 'UI_MISSION_EXPIRY_MEANS',
      // This replaces the default condition of date, so hasSchedule has to be asked for again
      // here.
      isShown: (model) => isMission(model) && Boolean(model.hasSchedule) && !model.autoValidationOnceRealizationDone,
      props: ({ endDate }: CampaignModel) => ({ min: endDate, ends: 'evening' }),
    }),
    tick<CampaignModel>('startNow', 'QV_CREATE_CAMPAIGN_START_NOW', {
      isShown: (model) => Boolean(model.hasSchedule) && !hasBegun(model),
      // Ticking writes the present moment in the format that the date field reads. Removing the
      // tick leaves null, so a required start date has to be chosen again.
      onChange: (isOn, model) => (model.startDate = isOn ? toMoment().format(dateFormat) : null),
    }),
  ])
}

function getNotificationPlaceholder({ id, type }: CampaignModel) {
  // Only a campaign that is already stored has an id, so a new one gets no placeholder.
  if (!id) return undefined
  return punctuate(t('BY_DEFAULT'), ':', `"${t('NEW_CAMPAIGN')} ${t(campaignKinds[type].title)}"`)
}

const getOptionFields = (workspaces: Workspace[]) =>
  group<CampaignModel>(
    'QV_CREATE_CAMPAIGN_OPTIONS_TITLE',
    [
      tick<CampaignModel>('pushed', 'QV_CREATE_CAMPAIGN_PUSHED', {
        hint: 'UI_CAMPAIGN_BETWEEN_POSTS',
        isShown: (model) => !isMission(model) && !User.hasRole('HIDE_IMPORTANT_CAMPAIGN'),
      }),
      tick<CampaignModel>('useDataFeedForInternal', 'QV_CREATE_CAMPAIGN_USE_DF_FOR_INTERNAL', {
        isShown: isRecruiting,
        // The chosen workspace is cleared with the tick, since its picker is hidden from then on
        // and nobody would see that it is still set.
        onChange: (isOn, model) => isOn || (model.workspace_for_internal = null),
      }),
      field<CampaignModel>('workspace_for_internal', 'UI_CHOOSE_DATA_FEED', InternalWorkspacePicker, {
        isShown: (model) => isRecruiting(model) && Boolean(model.useDataFeedForInternal),
        props: { options: workspaces.filter((workspace) => workspace.allow_to_use_in_recruiting_campaign) },
      }),
      tick<CampaignModel>('push', 'POST_FORCE_PUSH', { isShown: (model) => isRunning(model) || !isScheduled(model) }),
      tick<CampaignModel>('push_at_launch', 'POST_FORCE_AT_LAUNCH', {
        // The exact opposite of the condition for push, so one of the two ticks is shown at any
        // time: a campaign of status 1 with a later start gets this one, and once it has status 2
        // it gets push.
        isShown: (model) => !isRunning(model) && isScheduled(model),
      }),
      tick('show_customize_notification_text', 'QV_CREATE_CAMPAIGN_CUSTOMIZE_NOTIFICATION_TEXT'),
      longText<CampaignModel>('notificationText', 'QV_CREATE_CAMPAIGN_CUSTOMIZE_NOTIFICATION_TEXT', {
        isShown: ({ show_customize_notification_text }) => Boolean(show_customize_notification_text),
        props: (model: CampaignModel) => ({
          rows: 2,
          isLabelHidden: true,
          placeholder: getNotificationPlaceholder(model),
        }),
      }),
    ],
    { isShown: ({ is_event }) => !is_event },
  )

/** Whom the campaign is for, when it runs, and who hears of it. */
export const getSettingsFields: StepFields = (wizard) => [
  getAudienceFields(wizard),
  exportFields,
  delegateFields,
  getScheduleFields(wizard.campaign),
  getOptionFields(wizard.offered.workspaces),
]
