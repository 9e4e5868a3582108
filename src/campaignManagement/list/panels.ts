/*
 * Turns a campaign into the tables behind its figures, and corrects the points of somebody in
 * them. Each entry of `panels` takes the campaign and returns translated headings with a row for
 * each person. Rows whose points may be changed carry the campaign's own record, not a copy.
 * rewardUser takes such a record, and writes the server's answer into it and into the campaign's
 * total.
 */
import { askForPoints } from '@/components/campaigns/askForPoints'
import type { UserRef } from '@/core/user/records'
import { figureFormat } from '@/core/translations/figures'
import { punctuate } from '@/core/translations/punctuation'
import { byNumber } from '@/core/translations/plural'
import { t } from '@/core/translations/translate'
import { capitalize } from '@/presentation/text'
import { Campaigns } from '@/services/campaigns/campaigns'
import { isRewarded, type PanelName } from '@/services/campaigns/figures'
import type { Campaign } from '@/services/campaigns/records'

/** Whoever has taken part: their points can be corrected. */
interface Rewarded {
  id?: number | null
  /**
   * May come as text, so sums go through toPoints first.
   */
  reward?: number | string | null
}
interface PanelRow {
  person: Partial<UserRef>
  hasNoPicture?: boolean
  /** Beside the person, each with what it consists of. */
  cells: { text: string; details?: string }[]
  /**
   * Left out where the table has no column for editing; null where it has one but this person has
   * no points to correct.
   */
  rewarded?: Rewarded | null
}
interface Panel {
  title: string
  columns: string[]
  rows: PanelRow[]
}

const heading = (key: string) => capitalize(t(key))
/**
 * The picture can come under either name. Only null or undefined falls back to `image_name`; an
 * empty text stays.
 */
const toPerson = (person: Partial<UserRef> & { image_name?: string | null } = {}): Partial<UserRef> => ({
  ...person,
  image_profile_name: person.image_profile_name ?? person.image_name,
})

/** People with the points that they have got, which a manager may change. */
function getParticipants(title: string, campaign: Campaign, entries: Campaign['participants'] = []): Panel {
  // Decides on columns and cells together, which must match: with points there are three columns,
  // for the person, the cell and the edit; without them only the person's.
  const hasPoints = isRewarded(campaign)
  return {
    title: t(title),
    columns: [
      t('QV_CAMPAIGN_PARTICIPANTS'),
      ...(hasPoints ? [t('UI_REWARD'), heading('ADMIN_CAMPAIGNS_EDIT_REWARD')] : []),
    ],
    rows: entries.map((entry) => ({
      person: toPerson(entry.user),
      cells: hasPoints ? [{ text: `${figureFormat(entry.reward ?? 0)} ${t('POINTS')}` }] : [],
      ...(hasPoints && { rewarded: entry }),
    })),
  }
}

export const panels: Record<PanelName, (campaign: Campaign) => Panel> = {
  // Applications stand in only where participants are missing: an empty list of participants stays
  // empty.
  points: (campaign) => getParticipants('UI_POINTS_GIVEN', campaign, campaign.participants ?? campaign.applications),
  answers: (campaign) => getParticipants('UI_ANSWERS_LABEL', campaign, campaign.submits),
  applications: ({ sharers = [] }) => ({
    title: t('QV_CAMPAIGN_RECRUITING_APPLICATIONS_FROM_SHARING'),
    columns: [t('QV_CAMPAIGN_SHARERS'), heading('QV_CAMPAIGN_RECRUITING_APPLICATIONS_FROM_SHARING_COUNT')],
    rows: sharers.map(({ user = {}, applications_count = 0 }) => ({
      person: user,
      hasNoPicture: true,
      cells: [{ text: figureFormat(applications_count) }],
    })),
  }),
  shares: (campaign) => {
    // Other kinds show their shares without a way to edit points.
    const mayEdit = campaign.type === 'social' && isRewarded(campaign)
    return {
      title: t('UI_SHARES'),
      columns: [
        t('QV_CAMPAIGN_PARTICIPANTS'),
        heading('QV_CAMPAIGN_SOCIAL_SHARES'),
        heading('QV_CAMPAIGN_SOCIAL_CLICKS'),
        ...(mayEdit ? [heading('ADMIN_CAMPAIGNS_EDIT_REWARD')] : []),
      ],
      rows: (campaign.users ?? []).map((user) => {
        // For somebody on two networks the first cell shows 2, with both names as details. The
        // second shows sumClicks as it came: it isn't added up from the clicks of each network.
        const { networks = [], sumClicks = 0 } = user
        return {
          person: toPerson(user),
          cells: [
            { text: String(networks.length), details: networks.map(({ name }) => name).join(', ') },
            {
              text: figureFormat(sumClicks),
              details: networks.map(({ name, clicks = 0 }) => punctuate(name, ':', figureFormat(clicks))).join(', '),
            },
          ],
          ...(mayEdit && { rewarded: isRewarded(user) ? user : null }),
        }
      }),
    }
  },
}

/**
 * Gives whole points: '12.7' becomes 12, and null, undefined or words become 0.
 */
const toPoints = ({ reward }: Rewarded) => Math.trunc(Number(reward)) || 0

/** Asks for the points that somebody is to have for the campaign. */
export function rewardUser(campaign: Campaign, userId: number, row: Rewarded, subject: string) {
  const question = {
    title: t('UI_CHANGE_REWARD'),
    subject,
    text: t(byNumber(toPoints(row), 'UI_PERSON_ONE_POINT_CAMPAIGN', 'UI_PERSON_X_POINTS_CAMPAIGN'), {
      points: toPoints(row),
    }),
  }
  return askForPoints(row, question, async (points) => {
    const answer = await Campaigns.postRewardUser(points, campaign, userId, row.id ?? null)
    // Must come before the row is changed, as it takes off the old points. With a total of 100, a
    // row of 20 and an answer of 35 it gives 115; the other way round, 35 would be taken off and
    // added again, leaving 100.
    campaign.total_rewards = (Number(campaign.total_rewards) || 0) - toPoints(row) + toPoints(answer)
    row.reward = answer.reward
  })
}
