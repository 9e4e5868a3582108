import { escapeHtml } from '@/core/translations/expressions'
import type { Campaign } from './records'

const gaps: [gap: string, member: 'reward' | 'social_network_reward' | 'reward_message' | 'reward_by_opportunity'][] = [
  ['%R%', 'reward'],
  ['%SNR%', 'social_network_reward'],
  ['%RM%', 'reward_message'],
  ['%RBY%', 'reward_by_opportunity'],
]

/** Replaces each placeholder of the rules with the campaign's figure, at its first place only. */
export const fillRules = (rules: string, campaign: Campaign | null) =>
  campaign
    ? gaps.reduce((text, [gap, member]) => text.replace(gap, () => escapeHtml(campaign[member] ?? '')), rules)
    : rules
