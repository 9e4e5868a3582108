/*
 * Decides which lines and buttons stand below a campaign's card. For each card type a function
 * lists rows, each a condition with a function that makes the entry, and getEntries calls the
 * second part just for the rows whose condition holds. The order of the rows is therefore the
 * order on the page. Entries carry the name of an action and no handler, so the caller has to
 * carry out the press. A type without a function here, such as a mission, gets an empty list.
 */
import { figureFormat } from '@/core/translations/figures'
import { t, tHtml } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import type { Campaign, CardType } from './records'
import { CampaignStatuses } from './statuses'
import { getEarned, hasOpportunity, hasQuiz, isAnswered, isCampaignLive, totalShares } from './status'
import { findOwnSubmit } from './survey/ownSubmit'

/** What a press on an entry does. */
export type EntryAction =
  | 'showRules'
  | 'showReward'
  | 'answer'
  | 'seeRightAnswers'
  | 'shareWithAFriend'
  | 'refer'
  | 'share'
  | 'showPodium'
  | 'showResults'
  | 'editAnswers'
  | 'showStatistics'
  | 'joinLive'
  | 'presentLive'

export interface Entry {
  text: string
  /** Markup in place of the text. */
  html?: string
  /** Without an action, the entry only informs. */
  action?: EntryAction
  /** Marks the most important entry. */
  isMain?: boolean
  /**
   * Set on the entries about points, whether they can still be earned, are pending or have been
   * given.
   */
  isPoints?: boolean
}

/**
 * The condition is tested for truthiness, so a number or a found object will do, and 0 hides the
 * row. The entry is a function so that nothing is translated or formatted for a hidden row.
 */
type Row = [condition: unknown, entry: () => Entry]

/**
 * A label of the campaign's own wins. An empty one counts as none, and the caller can name another
 * text to fall back on.
 */
export const getOpportunityButtonLabel = (
  { opportunity_button_label }: Campaign,
  usual = 'QV_POST_PRODUCT_SHARE_WITH_FRIEND',
) => opportunity_button_label || t(usual)

/**
 * The singular needs exactly the number 1. Missing points are told as 0, which matters for rows
 * that don't check the amount first.
 */
const toEarn = (points: number | null | undefined): Entry => ({
  text: t(points === 1 ? 'UI_ONE_POINT_EARN' : 'QV_POST_PTS_TO_EARN', { points: points ?? 0 }),
  action: 'showRules',
  isPoints: true,
})
/**
 * Tells what getEarned returns and not the promised reward: with a reward of 100 and 50 given, it
 * says 50.
 */
const earned = (campaign: Campaign): Entry => ({
  text: `${figureFormat(getEarned(campaign))} ${t('QV_POST_POINTS_EARNED')}`,
  action: 'showReward',
  isPoints: true,
})
/**
 * By default, having answered ends the chance to earn. A caller can pass another reason, as the
 * product does for the points of its opportunity.
 */
const mayEarn = (campaign: Campaign, isDone = isAnswered(campaign)) =>
  !isDone && campaign.status !== CampaignStatuses.closed
const main = (key: string, action: EntryAction): Entry => ({ text: t(key), action, isMain: true })
const more = (key: string, action: EntryAction): Entry => ({ text: t(key), action })
const count = (number: number | undefined, key: string): Entry => ({ text: `${figureFormat(number)} ${t(key)}` })
const noAccess = (): Entry => ({ text: t('CAMPAIGN_NO_ACCESS') })

/** A link to the results, or a text that there are none yet. Neither shows while the number is unknown. */
const statistics = (seesStats: boolean, measure: number | undefined): Row[] => [
  [seesStats && measure! > 0, () => more('SEE_THE_STATS', 'showStatistics')],
  [seesStats && measure === 0, () => ({ text: t('NO_STATS') })],
]

const rows: Record<CardType, (campaign: Campaign, seesStats: boolean) => Row[]> = {
  product(campaign, seesStats) {
    const { canParticipate, submits, reward_by_opportunity } = campaign
    // The reward is made a number before it is compared: null becomes 0 and a missing one NaN, and
    // neither is greater than 0, so the rows about points stay hidden.
    const [reward, done, asks] = [Number(campaign.reward), isAnswered(campaign), hasQuiz(campaign)]
    const offers = hasOpportunity(campaign)
    const friend = (): Entry => ({
      text: getOpportunityButtonLabel(campaign),
      action: 'shareWithAFriend',
      isMain: true,
    })
    // The quiz goes before the opportunity. The second row passes "asks" as the reason for being
    // done, so the opportunity's points are promised only where there is no quiz, and the button
    // for a friend waits until the campaign counts as answered.
    return [
      [reward > 0 && mayEarn(campaign), () => toEarn(reward)],
      [offers && reward > 0 && mayEarn(campaign, asks), () => toEarn(reward_by_opportunity)],
      [asks && reward > 0 && done && getEarned(campaign), () => earned(campaign)],
      [!done && isCampaignLive(campaign) && canParticipate, () => main('QV_POST_SURVEY_ANSWER_PANEL', 'answer')],
      [!canParticipate, noAccess],
      [asks && done, () => more('QV_POST_PRODUCT_SEE_ANSWERS', 'seeRightAnswers')],
      [done && offers && isCampaignLive(campaign), friend],
      ...statistics(seesStats, submits?.length),
    ]
  },

  recruiting(campaign, seesStats) {
    const [reward, done, isOpen] = [Number(campaign.reward), isAnswered(campaign), isCampaignLive(campaign)]
    // A missing or unreadable share reward becomes 0, as the text names both amounts.
    const points = { cooptPoints: reward, sharePoints: Number(campaign.reward_share) || 0 }
    const toEarnBoth = (): Entry => ({
      text: t('QV_RECRUITING_PTS_TO_EARN', points),
      html: tHtml('QV_RECRUITING_PTS_TO_EARN', points),
      action: 'showRules',
      isPoints: true,
    })
    // Referring and sharing depend on the campaign being live and not on an earlier answer, so
    // people can do both repeatedly.
    return [
      [reward > 0 && mayEarn(campaign), toEarnBoth],
      [reward > 0 && done && getEarned(campaign), () => earned(campaign)],
      [isOpen, () => main('QV_POST_RECRUITING_SEND_SUBMIT', 'refer')],
      [isOpen, () => more('QV_POST_SHARE_OFFER', 'share')],
      ...statistics(seesStats, campaign.total_clicks),
    ]
  },

  social(campaign, seesStats) {
    const { users = [], totalPodiumClicks, challengeLimit } = campaign
    const [reward, done] = [Number(campaign.reward), isAnswered(campaign)]
    const shares = totalShares(campaign)
    const pending = (): Entry => ({
      text: t('DISPLAY_REWARD_WILL_EARN_POINTS', { points: reward }),
      action: 'showReward',
      isPoints: true,
    })
    // The three rows about points exclude one another: not yet shared, shared with points given,
    // shared with none given so far. The podium needs three users and more clicks than the limit,
    // so with a limit of 10 it appears at 11, whereas the number of shares shows from 10 on.
    return [
      [reward > 0 && mayEarn(campaign), () => toEarn(reward)],
      [reward > 0 && done && getEarned(campaign), () => earned(campaign)],
      [reward > 0 && done && !getEarned(campaign) && isCampaignLive(campaign), pending],
      [isCampaignLive(campaign), () => main('ACTION_SHARE', 'share')],
      [
        users.length >= 3 && (totalPodiumClicks ?? 0) > (challengeLimit ?? 10),
        () => more('DISPLAY_REWARD_SHOW_PODIUM', 'showPodium'),
      ],
      ...statistics(seesStats, totalPodiumClicks),
      [shares >= 10, () => count(shares, 'QV_CAMPAIGN_SOCIAL_SHARES')],
    ]
  },

  survey(campaign, seesStats) {
    const { canParticipate, submits, submits_count = 0 } = campaign
    const [reward, done, isOpen] = [Number(campaign.reward), isAnswered(campaign), isCampaignLive(campaign)]
    // While the user is switched, editing also needs a submit that findOwnSubmit can find. The
    // result may be that submit instead of true, which is enough for a row.
    const mayEdit = isOpen && done && campaign.allow_to_edit_answers && (!User.isSwitched() || findOwnSubmit(campaign))
    const hasEarned = reward > 0 && done && getEarned(campaign)
    // Live events have rows of their own. Their points row doesn't check the reward, so "0 points"
    // can appear, and the button to join stays after an answer until the campaign is closed.
    if (campaign.is_event)
      return [
        [!done && isOpen, () => toEarn(reward)],
        [campaign.status !== CampaignStatuses.closed, () => main('QV_POST_LIVE_CAMPAIGN_JOIN', 'joinLive')],
        [hasEarned, () => earned(campaign)],
        [seesStats, () => more('QV_POST_LIVE_CAMPAIGN_BROADCAST', 'presentLive')],
        ...statistics(seesStats, submits?.length),
      ]
    // The number of answers is told from 11 on, by submits_count. The statistics rows go by the
    // length of submits instead, so the two can differ.
    return [
      [reward > 0 && mayEarn(campaign), () => toEarn(reward)],
      [hasEarned, () => earned(campaign)],
      [!done && isOpen && canParticipate, () => main('QV_POST_SURVEY_ANSWER_PANEL', 'answer')],
      [!canParticipate, noAccess],
      [campaign.live_feedback && done, () => more('SURVEY_RESULTS', 'showResults')],
      [submits_count > 10, () => count(submits_count, 'QV_POST_SURVEY_ANSWERS_TOTAL')],
      [mayEdit, () => more('SEE_MY_ANSWERS', 'editAnswers')],
      ...statistics(seesStats, submits?.length),
    ]
  },
}

/** The entries below a campaign's card, in their order. */
export const getEntries = (campaign: Campaign, seesStats: boolean) =>
  (rows[campaign.type as CardType]?.(campaign, seesStats) ?? []).flatMap(([condition, entry]) =>
    condition ? [entry()] : [],
  )
