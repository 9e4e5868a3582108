/*
 * Picks the link and text that a person shares from a campaign, then forges the address that hands
 * both to a network. The result of getShare is the share that forgeShareAddress expects.
 */
import type { Campaign, CampaignNetwork } from '@/services/campaigns/records'

export interface Share {
  /** The person's own link, which counts their clicks. */
  link: string
  text: string
}

export function getShare({ type, title, link, user_link, share_link, catchy_social_text }: Campaign): Share {
  // A catchy text wins over this one. Otherwise a social campaign uses the title of its linked
  // page, and a recruiting campaign its own.
  const usual = type === 'social' ? link?.title : type === 'recruiting' ? title : ''
  return { link: (type === 'social' ? user_link : share_link) ?? '', text: catchy_social_text || usual || '' }
}

/** Phones also offer these applications. */
export const phoneNetworks: CampaignNetwork[] = [{ name: 'imessage' }, { name: 'email' }, { name: 'whatsapp' }]

/** Each network expects the text in another parameter. */
export function forgeShareAddress({ name, url_share = '' }: CampaignNetwork, share: Share, subject = '') {
  // Encoding keeps an "&" in the text from starting a new parameter. The phone applications come
  // without url_share, so their branches must return before it is used.
  const [link, text] = [share.link, share.text].map(encodeURIComponent)
  const message = encodeURIComponent(`${share.text} ${share.link}`)
  if (name === 'imessage') return `sms:?&body=${message}`
  if (name === 'email') return `mailto:?subject=${encodeURIComponent(subject)}&body=${message}`
  if (name === 'whatsapp') return `https://wa.me/?text=${message}`
  if (text && name === 'twitter') return `${url_share}${text}&url=${link}`
  if (text && name === 'facebook') return `${url_share}${link}&quote=${text}`
  return url_share + link
}
