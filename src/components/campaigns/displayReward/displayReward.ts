import { reactive } from 'vue'
import { ask } from '@/core/alert/questions'
import { Panel } from '@/core/modal/panel'
import type { Campaign, PodiumEntry } from '@/services/campaigns/records'
import type { Workspace } from '@/services/workspaces/records'

const nothing = {
  points: 0,
  /** What each application that comes through the shared link will bring, and what the share itself has brought. */
  socialNetworkPoints: 0,
  sharePoints: 0,
  /** Clicks that a share needs before its points count. */
  clicks: 0,
  podium: [] as PodiumEntry[],
  /** With them the panel leads to the podium. */
  myClicks: null as number | null,
  /** The points are still to come. */
  isFuture: false,
  hideClose: false,
  nominateCandidate: false as unknown,
  fromSharing: false,
  campaign: null as Campaign | null,
  workspace: null as Partial<Workspace> | null,
}
export type Reward = typeof nothing

/** Celebrates what somebody has just done, or tells what it will bring. */
class DisplayRewardService extends Panel {
  reward: Reward = nothing

  constructor() {
    super('display_reward')
  }

  createPanel(reward: Partial<Reward>) {
    const given = Object.entries(reward).filter(([, value]) => value !== undefined)
    this.reward = { ...nothing, ...Object.fromEntries(given) }
    return this.ask()
  }
}

export const DisplayReward = reactive(new DisplayRewardService()) as DisplayRewardService

/** For callers who don't wait for it to be closed. */
export const celebrate = (reward: Partial<Reward>) => void ask(DisplayReward.createPanel(reward))

/** What somebody's shares of a campaign have brought, or will bring. */
export const celebrateShare = (campaign: Campaign, isFuture = true) => {
  const { reward, share_limit, users, totalUserClicks = 0 } = campaign
  const shares = { clicks: share_limit, podium: users, myClicks: totalUserClicks }
  celebrate({ points: Number(reward) || 0, isFuture, campaign, ...shares })
}
