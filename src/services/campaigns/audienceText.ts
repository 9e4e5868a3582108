/*
 * Puts into words whom a campaign is for and who owns it. The target number picks a text, and for
 * chosen workspaces, levels or units the names found in the given records follow in brackets.
 */
import { t } from '@/core/translations/translate'
import type { Campaign } from './records'

type Named = { id: number | string; name: string }
/** The records whose names describe an audience. */
export interface AudienceRecords {
  workspaces: Named[]
  levels: Named[]
  organizationalUnits: Named[]
}

/** Without the names that the reader may not know. */
function addNames(text: string, ids: (number | string)[] = [], entries: Named[]) {
  // Ids are compared as text, so 7 finds "7", and names keep the order of the ids. With ids 7 and
  // 9 and only 7 known as "Sales", the text ends in "(Sales)".
  const names = ids.flatMap((id) => entries.find((entry) => String(entry.id) === String(id))?.name ?? []).join(', ')
  return names ? `${text} (${names})` : text
}

/** Whom a campaign is for, in words. */
export function getCampaignTarget(campaign: Campaign, { workspaces, levels, organizationalUnits }: AudienceRecords) {
  const texts: Record<string, () => string> = {
    0: () => t('QV_CREATE_CAMPAIGN_TARGET_ALL'),
    1: () => t('QV_CREATE_CAMPAIGN_TARGET_INTERNAL_ONLY'),
    2: () => t('QV_CREATE_CAMPAIGN_TARGET_EXTERNAL_ONLY'),
    3: () => addNames(t('QV_CREATE_CAMPAIGN_TARGET_WORKSPACE'), campaign.workspaces_target_selected, workspaces),
    4: () => addNames(t('BY_LEVEL'), campaign.levels_target_selected, levels),
    5: () =>
      addNames(
        t('QV_CREATE_CAMPAIGN_TARGET_USER_ORGANIZATIONAL_UNITS'),
        campaign.user_organizational_units_target_selected,
        organizationalUnits,
      ),
  }
  // Target 0 is kept as "0", while a missing or unlisted one gives an empty text.
  return texts[String(campaign.target ?? '')]?.() ?? ''
}

/**
 * Without a last name the e-mail address is used, even if there is a first name.
 */
export const getCampaignAuthor = ({ owner }: Campaign) =>
  owner?.last_name ? `${owner.first_name ?? ''} ${owner.last_name}`.trim() : (owner?.email ?? '')
