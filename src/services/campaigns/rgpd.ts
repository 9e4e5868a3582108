import { Http } from '@/core/http'

/** How the data of people who are proposed through a kind of campaign is protected. */
export interface RgpdCampaignConfig {
  id?: number
  campaignType?: string
  type?: string
  /** Asks people for their consent by e-mail. */
  active?: boolean
  /** Days without an answer. */
  retentionDelay?: number | null
  /** The e-mail; the server puts its buttons where the markers stand. */
  text?: string | null
  accept_label?: string | null
  decline_label?: string | null
  mention_email?: string | null
  mention_candidate?: string | null
  mention_coopt?: string | null
  mention_share?: string | null
  intro_text?: string | null
  website?: string | null
}

export const markers = { accept: '[[accept]]', decline: '[[decline]]' }

/** Without its buttons, nobody could answer the e-mail. One that is never sent needs none. */
export const canBeSent = ({ active, text }: RgpdCampaignConfig) =>
  !active || Object.values(markers).every((marker) => text?.includes(marker))

export const Rgpd = {
  getRgpdConfigs: () => Http.get<{ name: string; value: string }[]>('/rgpd-config'),
  getRgpdCampaignConfigs: () => Http.get<RgpdCampaignConfig[]>('/rgpd-config/campaigns'),
  postRgpdCampaignConfigs: (config: RgpdCampaignConfig) => Http.post('/rgpd-config/campaigns', config),
}
