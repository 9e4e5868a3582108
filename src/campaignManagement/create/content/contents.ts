import type { StepFields } from '@/campaignManagement/create/wizard'
import type { CampaignType } from '@/services/campaigns/records'
import { getMissionFields } from './mission'
import { getProductFields } from './product'
import { getRecruitingFields } from './recruiting'
import { getSocialFields } from './social'
import { getSurveyFields } from './survey'

/** What is written for each kind of campaign. */
export const contents: Record<CampaignType, StepFields> = {
  product: getProductFields,
  social: getSocialFields,
  recruiting: getRecruitingFields,
  survey: getSurveyFields,
  mission: getMissionFields,
}
