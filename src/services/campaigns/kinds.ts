import { t } from '@/core/translations/translate'
import type { CampaignType, CardType } from './records'

interface Kind {
  /** Key of the name. */
  title: string
  icon?: string
  /** The role for managing campaigns of this kind. */
  manager: string
  /** The role for seeing the results of all campaigns of this kind. */
  supervisor: string
}

export const campaignKinds: Record<CampaignType, Kind> = {
  product: {
    title: 'QV_PRODUCT_TITLE',
    icon: 'fa-cube',
    manager: 'ROLE_PRODUCT',
    supervisor: 'ROLE_SUPER_PRODUCT',
  },
  social: { title: 'QV_SOCIAL_TITLE', icon: 'fa-share-alt', manager: 'ROLE_RS', supervisor: 'ROLE_SUPER_RS' },
  recruiting: {
    title: 'QV_RECRUITING_TITLE',
    icon: 'fa-users',
    manager: 'ROLE_RECRUITING',
    supervisor: 'ROLE_SUPER_RECRUITING',
  },
  survey: { title: 'QV_SURVEY_TITLE', icon: 'fa-comment', manager: 'ROLE_SURVEY', supervisor: 'ROLE_SUPER_SURVEY' },
  mission: { title: 'MISSIONS', manager: 'ROLE_SUPER_MISSION', supervisor: 'ROLE_SUPER_MISSION' },
}

/** A server may have kinds that came after this client. */
const otherKind: Kind = {
  title: 'QV_CAMPAIGNS_WIDGET_NAME',
  icon: 'icon-megaphone',
  manager: 'ROLE_SUPER_ADMIN',
  supervisor: 'ROLE_SUPER_ADMIN',
}
export const getKind = (type: string) => (type in campaignKinds ? campaignKinds[type as CampaignType] : otherKind)

/** In the order in which their tiles stand. */
export const cardTypes: CardType[] = ['social', 'product', 'recruiting', 'survey']

/**
 * The first letter or digit of each word: "QS" for "Quorvel Spark". Accented letters don't count; without any other,
 * the title's first character is used.
 */
export const getInitials = (title: string) => title.replace(/(\w)\w*|\W/g, '$1') || title.charAt(0)

/** Names and initials in the current language. */
export const getCampaignTypes = () =>
  Object.fromEntries(
    Object.entries(campaignKinds).map(([type, { title }]) => [
      type,
      { name: t(title), firstLetters: getInitials(t(title)) },
    ]),
  ) as Record<CampaignType, { name: string; firstLetters: string }>
