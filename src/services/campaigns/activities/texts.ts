import { keysValues } from './review'
import { t } from '@/core/translations/translate'
import type { CampaignKind } from '@/services/campaigns/achievement/records'
import { getModuleWords } from '@/services/campaigns/achievement/points'
import { asTyped, getTypedName } from '@/services/campaigns/typed'
import type { CampaignActivity, CampaignSubmit, RecruitingRating } from './records'

/** The name that the server gives to shares outside the known networks. */
export const otherNetwork = 'autre'

export function getActivityDate({ type, submit, created_at }: CampaignActivity) {
  if (type === 'achievement') return created_at
  const isShared = type === 'social' || type === 'recruiting_share'
  return (isShared ? submit?.created_at : submit?.row?.created_at) ?? created_at
}

const countNetworks = ({ networks = [] }: CampaignSubmit) =>
  networks.length - Number(networks.some(({ name }) => name === otherNetwork))
const countClicks = ({ networks = [] }: CampaignSubmit) =>
  networks.reduce((sum, { clicks }) => sum + (parseInt(String(clicks)) || 0), 0)

/** Shares outside the known networks count for none. */
function getSharingText(total: number) {
  if (!total) return t('UI_YOU_SHARED_LINK')
  return t(total === 1 ? 'UI_YOU_SHARED_LINK_ONE_NETWORK' : 'QV_ACTIVITY_CAMPAIGN_SOCIAL_TITLE', { total })
}

/** What somebody hands in for a product is an opportunity, or right answers to its quiz. */
function getProductTexts({ answers: given, email, show_comment }: CampaignSubmit): [string, string] {
  const answers = keysValues(given)
  const receiver = answers.length ? answers.map(({ value }) => asTyped(value)).join(' ') : asTyped(email)
  return [
    t(receiver || show_comment ? 'ACTIVITY_OPPORTUNITY_GENERATED' : 'ACTIVITY_CORRECT_PRODUCT_ANSWER'),
    receiver ? `${t('ACTIVITY_SHARED_OPPORTUNITY')} ${receiver}` : t('QV_ACTIVITY_CAMPAIGN_SURVEY_ACTION'),
  ]
}

interface Texts {
  own: (submit: CampaignSubmit) => [action: string, detail: string]
  other: (submit: CampaignSubmit) => string
}

const fromSocial = (key: string, { from_social }: CampaignSubmit) => t(from_social ? `${key}_FROM_SOCIAL` : key)

const texts: Partial<Record<CampaignActivity['type'], Texts>> = {
  product: {
    own: getProductTexts,
    other: () => t('ACTIVITY_OPPORTUNITY_OTHER_USER_GENERATED'),
  },
  social: {
    own: (submit) => [
      getSharingText(countNetworks(submit)),
      t('QV_ACTIVITY_CAMPAIGN_SOCIAL_ACTION', { clicks: countClicks(submit) }),
    ],
    other: () => t('QV_ACTIVITY_CAMPAIGN_SOCIAL_OTHER_USER_TITLE'),
  },
  recruiting: {
    own: (submit) => [
      fromSocial('QV_ACTIVITY_CAMPAIGN_RECRUITING_TITLE', submit),
      // Until the candidate has agreed, the line below says what is awaited.
      getTypedName(submit) && `${t('QV_ACTIVITY_CAMPAIGN_RECRUITING_ACTION')} ${getTypedName(submit)}`,
    ],
    other: (submit) => fromSocial('QV_ACTIVITY_CAMPAIGN_RECRUITING_OTHER_USER_TITLE', submit),
  },
  survey: {
    own: () => [t('QV_ACTIVITY_CAMPAIGN_SURVEY_TITLE'), t('QV_ACTIVITY_CAMPAIGN_SURVEY_ACTION')],
    other: () => t('QV_ACTIVITY_OTHER_USER_CAMPAIGN_SURVEY_TITLE'),
  },
  recruiting_share: {
    own: () => [t('ACTIVITY_RECRUITING_SHARE'), t('QV_ACTIVITY_CAMPAIGN_RECRUITING_SHARE_ACTION')],
    other: () => t('ACTIVITY_OTHER_USER_RECRUITING_SHARE'),
  },
}

/** What the person has done, and with which result. */
export const getOwnTexts = ({ type, submit }: CampaignActivity) => texts[type]?.own(submit ?? {}) ?? []
/** What others may read of it. */
export const getOtherText = ({ type, submit }: CampaignActivity) => texts[type]?.other(submit ?? {}) ?? ''

const getKind = (type: CampaignActivity['type']) => (type === 'recruiting_share' ? 'recruiting' : type) as CampaignKind

/** "QM" for Quorvel Market. */
export const getModuleInitials = ({ type }: CampaignActivity) =>
  getModuleWords(getKind(type))
    .map((word) => word.charAt(0))
    .join('')

export const ratingTexts: Record<RecruitingRating, string> = {
  1: 'QV_ACTIVITY_CAMPAIGN_RECRUITING_QUESTION_UNKNOWN',
  2: 'QV_ACTIVITY_CAMPAIGN_RECRUITING_QUESTION_RECOMMEND',
  3: 'QV_ACTIVITY_CAMPAIGN_RECRUITING_QUESTION_RECOMMEND_PLUS',
}

/** The possible ratings of a candidate, each with the key of its text. */
export const ratingAnswers: [RecruitingRating, string][] = [
  [1, 'QV_ACTIVITY_CAMPAIGN_RECRUITING_QUESTION_UNKNOWN_SMALL'],
  [2, 'DIALOG_YES'],
  [3, 'QV_ACTIVITY_CAMPAIGN_RECRUITING_QUESTION_RECOMMEND_YES_PLUS'],
]

/** The points earned, or those to be earned once the opportunity is confirmed. */
export function getRewardText({ type, submit }: CampaignActivity) {
  const points = submit?.rewards
  if (points == null || !texts[type]) return ''
  if (points > 0) return t('QV_POST_PTS_EARNED', { points })
  const awaited = submit?.reward_by_opportunity ?? 0
  return type === 'product' && Number(points) === 0 && awaited > 0
    ? t('DISPLAY_REWARD_WILL_EARN_POINTS', { points: awaited })
    : ''
}

/** Whether the activity can be discussed with the campaign's managers. */
export const hasComments = ({ type, light, submit }: CampaignActivity) =>
  !light && (type === 'recruiting' || (type === 'product' && Boolean(submit?.show_comment)))
