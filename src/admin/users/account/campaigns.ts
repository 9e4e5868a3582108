/** Kinds of campaigns, each with a role for those who run them. */
export const campaignKinds = [
  { name: 'RS', label: 'QV_SOCIAL_TITLE' },
  { name: 'RECRUITING', label: 'QV_RECRUITING_TITLE' },
  { name: 'PRODUCT', label: 'QV_PRODUCT_TITLE' },
  { name: 'SURVEY', label: 'QV_SURVEY_TITLE' },
  { name: 'MISSION', label: 'MISSIONS' },
]

/** Whom a manager's campaigns may be meant for. */
export const audiences: Record<string, string> = {
  0: 'QV_CREATE_CAMPAIGN_TARGET_ALL',
  1: 'QV_CREATE_CAMPAIGN_TARGET_INTERNAL_ONLY',
  2: 'QV_CREATE_CAMPAIGN_TARGET_EXTERNAL_ONLY',
  3: 'QV_CREATE_CAMPAIGN_TARGET_WORKSPACE',
  4: 'BY_LEVEL',
  5: 'QV_CREATE_CAMPAIGN_TARGET_USER_ORGANIZATIONAL_UNITS',
}
