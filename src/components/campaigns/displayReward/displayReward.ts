import { Alert } from '@/core/alert/alert'
import { ask } from '@/core/alert/questions'
import { later, wait } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { Panel } from '@/core/modal/panel'
import { isWriting } from '@/core/page/quiet'
import { watchPerson } from '@/core/user/person'
import type { Campaign, PodiumEntry } from '@/services/campaigns/records'
import { getEarned } from '@/services/campaigns/status'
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

/**
 * What is told at the same time, such as that a post waits for its moderator, is read first. Whoever writes by then, or
 * fills in the next form, goes on with that.
 */
const isTaken = () =>
  isWriting() || Alert.dialog || Alert.alerts.some(({ type }) => type !== 'toast') || Modal.isOpen('campaign_form')

/** Celebrates what somebody has just done, or tells what it will bring. */
class DisplayRewardService extends Panel {
  reward: Reward = nothing

  createPanel(reward: Partial<Reward>) {
    const given = Object.entries(reward).filter(([, value]) => value !== undefined)
    this.reward = { ...nothing, ...Object.fromEntries(given) }
    const answer = this.ask(false)
    later(() => this.openWhenFree(this.reward, watchPerson()))
    return answer
  }

  private async openWhenFree(reward: Reward, isSame: () => boolean) {
    while (isTaken()) await wait(250)
    if (reward === this.reward && isSame()) this.open()
  }
}

export const DisplayReward = new DisplayRewardService('display_reward')

/** For callers who don't wait for it to be closed. */
export const celebrate = (reward: Partial<Reward>) => void ask(DisplayReward.createPanel(reward))

/**
 * What somebody's shares of a campaign have brought, or will bring once enough people have followed them. One more share
 * brings nothing more.
 */
export function celebrateShare(campaign: Campaign, isNew = false) {
  const { reward, share_limit = 0, users: podium, totalUserClicks: myClicks = 0 } = campaign
  const [earned, promised] = [getEarned(campaign), Number(reward) || 0]
  const isFuture = !earned && promised > 0
  celebrate({
    points: isFuture ? promised : earned,
    isFuture,
    fromSharing: isNew && !isFuture,
    clicks: Math.max(0, share_limit - myClicks),
    podium,
    myClicks,
    campaign,
  })
}
