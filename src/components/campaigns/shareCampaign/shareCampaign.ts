import { copyText } from '@/services/clipboard'
import { isPhoneShell } from '@/core/config/browser'
import { Phone } from '@/core/device/phone'
import { Panel } from '@/core/modal/panel'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import type { Campaign, CampaignNetwork } from '@/services/campaigns/records'
import { forgeShareAddress, getShare, phoneNetworks, type Share } from '@/services/campaigns/social/share'
import { celebrate, celebrateShare } from '@/components/campaigns/displayReward/displayReward'

/** Passes on somebody's own address of a campaign, wherever they want. */
class ShareCampaignService extends Panel {
  campaign: Campaign | null = null
  share: Share = { link: '', text: '' }

  /** The device's own share sheet has all that is installed. Some browsers open it as well. */
  get hasSheet() {
    return isPhoneShell() || 'share' in navigator
  }

  createPanel({ campaign }: { campaign: Campaign }) {
    Object.assign(this, { campaign, share: getShare(campaign) })
    return this.ask()
  }

  get networks() {
    const { type, networks = [] } = this.campaign ?? {}
    const shown = networks.filter(({ name }) => name !== 'autre')
    return isPhoneShell() && type === 'recruiting' ? [...shown, ...phoneNetworks] : shown
  }

  /** The network's page opens in a window of its own, where nobody hears what becomes of it. */
  shareOn(network: CampaignNetwork) {
    const subject = this.campaign?.link?.title || this.campaign?.title
    window.open(forgeShareAddress(network, this.share, subject), '_blank', 'noopener')
    this.displayReward()
  }

  async shareElsewhere() {
    if (await openShareSheet(this.share)) this.displayReward()
  }

  async copy() {
    const { text, link } = this.share
    await copyText(`${text} ${link}`.trim(), 'SHARE_CAMPAIGN_LINK_COPIED')
  }

  displayReward() {
    const { campaign } = this
    this.cancel()
    if (campaign) celebrateSharing(campaign)
  }
}

export const ShareCampaign = new ShareCampaignService('share_campaign')

/** Returns whether something was shared. */
export const openShareSheet = ({ link, text }: Share) =>
  Phone.share({ title: text, text, url: link, dialogTitle: t('WHICH_NETWORK_YOUD_LIKE_TO_SHARE') }).then(
    () => true,
    () => false, // they have closed the sheet, or the phone can't share
  )

export function celebrateSharing(campaign: Campaign) {
  const { type, social_network_reward, reward_share, users = [] } = campaign
  const points = Number(campaign.reward) || 0
  // Only the first share brings points.
  const hasEarned = users.some(({ id, reward }) => User.isMe(id) && Number(reward) > 0)
  if (type === 'social') celebrateShare(campaign, true)
  if (type === 'recruiting')
    celebrate({
      fromSharing: true,
      points,
      socialNetworkPoints: social_network_reward || points,
      sharePoints: hasEarned ? 0 : (reward_share ?? 0),
    })
}
