/*
 * Builds the record with which the form of a new campaign opens. `createCampaign` lays three
 * layers over each other: what all kinds share, what the kind adds, and the reward values for it.
 * A later layer wins, so a default brand replaces the empty one. Questions, form inputs and steps
 * are made anew on each call, so that two forms share none of them.
 */
import { t } from '@/core/translations/translate'
import type { Brand, CampaignType } from '@/services/campaigns/records'
import { withFixedIds } from '@/services/campaigns/survey/sameQuestions'
import {
  drawParticipationCode,
  getContracts,
  getNetworkChoices,
  newFormInput,
  newQuizQuestion,
  newStep,
  newSurveyQuestion,
} from './options'
import type { CampaignModel } from './records'
import { getDefaultRewardValues } from './rewards'

const blankCampaign = (type: CampaignType): CampaignModel => ({
  type,
  title: null,
  text: null,
  image: null,
  brand: { id: null },
  workspaces_total_readers: 0,
  workspaces_target: [],
  levels_target: [],
  levels_total_users: 0,
  startDate: null,
  target: '1',
  endDate: null,
  reward: null,
  attachments: [],
  notificationText: '',
})

/**
 * Gives an empty object where no brand is the default, so that `{ id: null }` from the blank
 * campaign stays. A brand with the id 7 becomes `{ id: '7' }`, as text.
 */
function getDefaultBrand(brands: Brand[]): Partial<CampaignModel> {
  const found = brands.find((brand) => brand.default)
  return found ? { brand: { id: String(found.id) } } : {}
}

/**
 * Functions rather than plain records: `t` is then called when a form opens, not when the module
 * loads, and each survey draws its own participation code.
 */
const defaults: Record<CampaignType, (brands: Brand[]) => Partial<CampaignModel>> = {
  product: () => ({
    noQuizz: false,
    hasOpportunity: false,
    opportunity: false,
    opportunity_button_label: t('QV_POST_PRODUCT_SHARE_WITH_FRIEND'),
    questions: withFixedIds([newQuizQuestion()]),
    email_attachments: [],
    form: withFixedIds([
      newFormInput(t('QV_CREATE_CAMPAIGN_PRODUCT_FORM_OPTS_FIRSTNAME')),
      newFormInput(t('QV_CREATE_CAMPAIGN_PRODUCT_FORM_OPTS_LASTNAME')),
      newFormInput(t('QV_CREATE_CAMPAIGN_PRODUCT_FORM_OPTS_EMAIL'), 'email'),
    ]),
  }),
  social: (brands) => ({
    ...getDefaultBrand(brands),
    show_author: false,
    social_medias_attachments: [],
    socialNetworks: getNetworkChoices(),
    challengeLimit: 10,
  }),
  recruiting: (brands) => ({
    ...getDefaultBrand(brands),
    contract: getContracts()[0],
    follow_up_candidate_if_no_resume: true,
  }),
  survey: () => ({
    is_event: false,
    participation_code: drawParticipationCode(),
    questions: withFixedIds([newSurveyQuestion()]),
  }),
  mission: () => ({ steps: [newStep()], autoValidationAfterExpiredDate: true, hasSchedule: true }),
}

/** A new campaign of a kind, as its form opens. */
export const createCampaign = (type: CampaignType, brands: Brand[] = []): CampaignModel => ({
  ...blankCampaign(type),
  ...defaults[type](brands),
  ...getDefaultRewardValues(type),
})
