/*
 * Describes the fields of a survey, which can also be run as a live event. The event box drives
 * the rest: its handler adjusts dates, questions and participation code in the model, and the
 * conditions then show the code and hide the options that do not apply. The event group appears
 * only for users with the live voting role.
 */
import { field, group, number, tick } from '@/components/ui/form/fields'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import type { StepFields } from '@/campaignManagement/create/wizard'
import { drawParticipationCode } from '@/services/campaignManagement/create/options'
import { keepLiveQuestions } from '@/services/campaignManagement/create/questions'
import type { CampaignModel } from '@/services/campaignManagement/create/records'
import { isLocked } from '@/services/campaignManagement/create/rewards'
import { noPoints, points } from './rewards'
import SurveyQuestions from './SurveyQuestions.vue'

/**
 * Shared by the boxes that may not change once the campaign is locked.
 */
const locked = (model: CampaignModel) => ({ disabled: isLocked(model) })

/** An event always has dates, which are to be chosen anew. */
function onChangeEvent(isEvent: unknown, model: CampaignModel) {
  // Runs in both directions, so dates never carry over between an event and an ordinary survey.
  Object.assign(model, { hasSchedule: Boolean(isEvent), startNow: false, startDate: null, endDate: null })
  // On the way back, questions and code are left as they are.
  if (!isEvent) return
  // Replaces the list, so questions dropped here do not return when the box is unticked.
  model.questions = keepLiveQuestions(model.questions ?? [])
  // Draws only if there is no code yet; ticking again keeps the first one.
  model.participation_code ||= drawParticipationCode()
}

/** The questions of a survey, asked of everybody alone or live in front of an audience. */
export const getSurveyFields: StepFields = () => [
  group<CampaignModel>(
    'QV_CREATE_CAMPAIGN_SURVEY_EVENT_MODE_TITLE',
    [
      tick<CampaignModel>('is_event', 'QV_CREATE_CAMPAIGN_SURVEY_EVENT_MODE_LABEL', {
        hint: 'QV_CREATE_CAMPAIGN_SURVEY_EVENT_MODE_TIPS',
        props: locked,
        onChange: onChangeEvent,
      }),
      number<CampaignModel>('participation_code', 'QV_CREATE_CAMPAIGN_SURVEY_PARTICIPATION_CODE_TITLE', {
        hint: 'QV_CREATE_CAMPAIGN_SURVEY_PARTICIPATION_CODE_TIPS',
        // Read-only, because the code is drawn by onChangeEvent.
        isShown: ({ is_event }) => Boolean(is_event),
        props: { readonly: true, placeholder: t('UI_6_DIGIT_PARTICIPATION_CODE'), max: 999999 },
      }),
    ],
    { isShown: () => User.hasRole('HAS_LIVE_VOTING') },
  ),
  field<CampaignModel>('questions', 'QV_CREATE_CAMPAIGN_PRODUCTS_CREATE_QUIZZ', SurveyQuestions, {
    // The editor learns of both the lock and the event mode.
    props: (model) => ({ isFixed: isLocked(model), isEvent: Boolean(model.is_event) }),
  }),
  group('QV_CREATE_CAMPAIGN_REWARD_TITLE', [
    points('reward', 'QV_CREATE_CAMPAIGN_REWARD_UNIQUE_PLACEHOLDER'),
    noPoints,
  ]),
  group<CampaignModel>(
    'QV_CREATE_CAMPAIGN_OPTIONS_TITLE',
    [
      tick<CampaignModel>('anonymous', 'QV_CREATE_CAMPAIGN_ANONYMOUS_LABEL', { props: locked }),
      tick('allow_to_edit_answers', 'QV_CREATE_CAMPAIGN_EDIT_ANSWERS_LABEL'),
      tick('live_feedback', 'LIVE_FEEDBACK'),
    ],
    { isShown: ({ is_event }) => !is_event },
  ),
]
