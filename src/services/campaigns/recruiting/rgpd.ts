import { flag, list, number, shape, text } from '@/core/answerShapes'
import { Http } from '@/core/http'

/** How the personal data of candidates and acquaintances is protected, for one kind of campaign. */
export interface RgpdCampaignConfig {
  id?: number
  campaignType?: string
  type?: string
  /** Asks people for their consent by e-mail. */
  active?: boolean
  /** Days after which data is deleted if the person doesn't answer. */
  retentionDelay?: number | null
  /** The text of the e-mail. The server replaces the markers with buttons. */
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

const rgpdCampaignConfigShape = shape<RgpdCampaignConfig>({ active: flag, retentionDelay: number })

export const markers = { accept: '[[accept]]', decline: '[[decline]]' }

/**
 * The e-mail must contain the markers of its buttons, since nobody could answer without them. That doesn't matter while
 * it is switched off.
 */
export const canBeSent = ({ active, text }: RgpdCampaignConfig) =>
  !active || Object.values(markers).every((marker) => text?.includes(marker))

export const Rgpd = {
  getRgpdConfigs: () =>
    Http.get<{ name: string; value: string }[]>('/rgpd-config', { reads: list(shape({ name: text })) }),
  getRgpdCampaignConfigs: () => Http.get('/rgpd-config/campaigns', { reads: list(rgpdCampaignConfigShape) }),
  postRgpdCampaignConfigs: (config: RgpdCampaignConfig) =>
    Http.post('/rgpd-config/campaigns', config, { doubles: false }),
}
