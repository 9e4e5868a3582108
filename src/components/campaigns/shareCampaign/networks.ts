/*
 * Gives a network its icon class and its label, with brand names fixed and the others translated.
 */
import { t } from '@/core/translations/translate'
import type { NetworkName } from '@/services/campaigns/records'

export const networkIcons: Partial<Record<NetworkName, string>> = {
  facebook: 'icon-social-facebook',
  twitter: 'icon-social-twitter',
  linkedin: 'icon-social-linkedin',
  whatsapp: 'icon-social-whatsapp',
  imessage: 'icon-messages-bubble-double',
  email: 'icon-email',
}

const names: Partial<Record<NetworkName, string>> = {
  facebook: 'Facebook',
  twitter: 'X (ex-Twitter)',
  linkedin: 'LinkedIn',
  whatsapp: 'WhatsApp',
}
/**
 * Whatever has no brand name and isn't `email` counts as a text message, so `imessage` gives
 * `UI_TEXT_MESSAGE`.
 */
export const getNetworkName = (name: NetworkName) =>
  names[name] ?? t(name === 'email' ? 'QV_CREATE_CAMPAIGN_EMAIL' : 'UI_TEXT_MESSAGE')
