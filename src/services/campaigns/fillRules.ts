import { escapeHtml } from '@/core/translations/expressions'
import type { Campaign } from './records'

const places: [
  place: string,
  member: 'reward' | 'social_network_reward' | 'reward_message' | 'reward_by_opportunity',
][] = [
  ['%R%', 'reward'],
  ['%SNR%', 'social_network_reward'],
  ['%RM%', 'reward_message'],
  ['%RBY%', 'reward_by_opportunity'],
]

/** Puts the campaign's figures into its rules, each in its first place. */
export const fillRules = (rules: string, campaign: Campaign | null) =>
  campaign
    ? places.reduce((text, [place, member]) => text.replace(place, () => escapeHtml(campaign[member] ?? '')), rules)
    : rules
