/*
 * Opens the action sheet of a campaign: copying its link, and following or unfollowing, whichever
 * fits the subscription at the time of opening. Choosing to follow leads to a second sheet, whose
 * cancel calls showActions again and so works the entries out anew.
 */
import { copyText } from '@/services/clipboard'
import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { href } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import type { Campaign } from '@/services/campaigns/records'
import { chooseFollowing, unSubscribe } from './following'

async function copyLinkAddress({ type, id }: Campaign) {
  const path = href('auth.campaigns.campaign', { type, id })
  // The first base that isn't empty is used. Without a path the result is the base address itself.
  const address = new URL(path ?? '', Config.frontUrl || Config.serverUrl || location.href).href
  await copyText(address, 'POST_LINK_COPIED')
}

export function showActions(campaign: Campaign) {
  const following = User.isSubscribedToCampaign(campaign.id)
    ? { label: t('POST_UNFOLLOW'), classes: ['red'], callback: () => void unSubscribe(campaign) }
    : { label: t('CAMPAIGN_FOLLOW'), callback: () => chooseFollowing(campaign, () => showActions(campaign)) }
  Alert.showActionSheet({
    title: t('CHAT_DETAILS_PANEL_ACTIONS_TITLE_LABEL'),
    buttons: [{ label: t('COPY_LINK_ADDRESS_CAMPAIGN'), callback: () => void copyLinkAddress(campaign) }, following],
  })
}
