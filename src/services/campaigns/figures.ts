/*
 * Turns the counts of a campaign into the lines that tell its results. getFigures picks a function
 * by the campaign's type, which puts its lines in display order and leaves out those that don't
 * apply. Counts pass through toCount on the way, so missing values read as 0, and the helpers for
 * texts choose between singular and plural. A line may name a list to open, but whether that list
 * has entries is asked separately through canOpen. The formatter for money is made once and shared
 * by later calls.
 */
import { Config } from '@/core/config/config'
import { figureFormat } from '@/core/translations/figures'
import { byNumber } from '@/core/translations/plural'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import type { Campaign, CampaignType, NetworkName } from './records'

/** The lists of people that open below a campaign. */
export type PanelName = 'points' | 'applications' | 'shares' | 'answers'

/** A line about the results of a campaign. */
export interface Figure {
  text: string
  network?: NetworkName
  /** Opens or closes a list. */
  panel?: PanelName
  /**
   * Names a place to go to instead of a list to open. No line here sets both this and a panel.
   */
  leadsTo?: 'activities' | 'respondents' | 'clicks'
}

/**
 * Accepts numbers and numeric strings and cuts off decimals: "12" gives 12 and 3.9 gives 3.
 * Whatever can't be read as a number gives 0, so one bad value doesn't spoil a sum.
 */
const toCount = (value: unknown) => Math.trunc(Number(value)) || 0
const sum = <Entry>(entries: Entry[] = [], read: (entry: Entry) => unknown) =>
  entries.reduce((total, entry) => total + toCount(read(entry)), 0)

/**
 * The conversion matters for strings: "0" would be truthy by itself, but counts as no reward here.
 */
export const isRewarded = ({ reward }: { reward?: unknown }) => Boolean(Number(reward))

/** Of the page. */
let money: Intl.NumberFormat | undefined

/** What the clicks on people's shares would have cost as advertisements. */
export function getROI({ users = [] }: Campaign) {
  // Read from the configuration at each call. A network that is not listed costs nothing, so its
  // clicks are left out of the amount.
  const costs: Partial<Record<NetworkName, number>> = {
    facebook: Config.facebookCostPerClick,
    linkedin: Config.linkedInCostPerClick,
    twitter: Config.twitterCostPerClick,
    autre: Config.otherCostPerClick,
  }
  const clicks = users.flatMap(({ networks = [] }) => networks)
  const amount = clicks.reduce((total, each) => total + toCount(each.clicks) * (costs[each.name] ?? 0), 0)
  // Format and currency are fixed, whatever the language of the page.
  money ??= new Intl.NumberFormat('fr-FR', { style: 'currency', currency: 'EUR' })
  // Rounds to whole cents. The tiny addition lifts half cents that floating point has put just
  // below the half: 1.005 * 100 is 100.49999999999999, which would round down to 1.00 and now
  // gives 1.01.
  return money.format(Math.round(amount * 100 + 1e-7) / 100)
}

/** Some texts contain line breaks for narrow columns. */
const withoutBreaks = (text: string) => text.replace(/<br\s*\/?>/g, ' ')
const average = (value: number) => figureFormat(value, 2)
/** What stands behind a single one. */
const singulars: Record<string, string> = {
  QV_CAMPAIGN_POINTS_GIVEN: 'UI_ONE_POINT_GIVEN',
  QV_CAMPAIGN_POINTS_GIVEN_SHARE: 'UI_ONE_POINT_GIVEN_SHARE',
  QV_CAMPAIGN_PRODUCT_TOTAL_SUBMITS: 'UI_ONE_OPPORTUNITY',
  QV_CAMPAIGN_RECRUITING_CLICKS: 'UI_ONE_CLICK_SHARED_LINKS',
  QV_CAMPAIGN_RECRUITING_TOTAL_SUBMITS: 'UI_ONE_APPLICATION',
  QV_CAMPAIGN_SOCIAL_CLICKS: 'QV_ACTIVITY_CAMPAIGN_SOCIAL_CLICK',
  QV_CAMPAIGN_SOCIAL_SHARES: 'UI_ONE_SHARE',
  QV_CAMPAIGN_SURVEY_ANSWERS: 'UI_ONE_RESPONSE',
}
/**
 * A key without an entry among the singulars is used for one as well. Which form 0 takes is left
 * to byNumber.
 */
const line = (count: unknown, key: string) =>
  `${figureFormat(toCount(count))} ${t(byNumber(toCount(count), singulars[key] ?? key, key))}`
/** The same for a text that holds its number. */
const sentence = (count: unknown, one: string, several: string) =>
  t(byNumber(toCount(count), one, several), { count: figureFormat(toCount(count)) })
const getPoints = ({ total_rewards }: Campaign, panel?: PanelName): Figure => ({
  text: line(total_rewards, 'QV_CAMPAIGN_POINTS_GIVEN'),
  panel,
})

function getQuizFigures(campaign: Campaign): Figure[] {
  const people = toCount(campaign.total_unique_answers)
  const right = toCount(campaign.total_answers_correct)
  const attempts = right + toCount(campaign.total_answers_incorrect)
  // Without people there is nothing to tell, and the averages below would divide by 0.
  if (!people) return []
  // The third line tells tries per person and is left out while nobody was right. With 40 right,
  // 60 wrong and 50 people it says 100 / 50 = 2, and the last one 40 / 50 = 80 percent.
  return [
    { text: t('PRODUCT_CORRECT_ANSWERS', { number: figureFormat(right) }) },
    { text: t('PRODUCT_UNIQUE_ANSWERS', { number: figureFormat(people) }), leadsTo: 'respondents' },
    ...(right ? [{ text: t('PRODUCT_INCORRECT_ANSWERS', { number: average(attempts / people) }) }] : []),
    { text: withoutBreaks(t('PRODUCT_PARTICIPATION_RATE', { number: average((right / people) * 100) })) },
  ]
}

/**
 * The type of this record demands a function for each campaign type, so a new type has to be added
 * here as well.
 */
const figures: Record<CampaignType, (campaign: Campaign) => Figure[]> = {
  // The line about opportunities depends on the campaign offering them and not on their number, so
  // it can tell 0.
  product: (campaign) => [
    ...(isRewarded(campaign) ? [getPoints(campaign, 'points')] : []),
    ...getQuizFigures(campaign),
    ...(campaign.opportunity || campaign.email_opportunity
      ? [
          {
            text: line(campaign.submits?.length, 'QV_CAMPAIGN_PRODUCT_TOTAL_SUBMITS'),
            leadsTo: 'activities' as const,
          },
        ]
      : []),
  ],
  social: (campaign) => {
    const { networks, users } = campaign
    // Missing networks mean no figures at all, while an empty list still gives the totals.
    if (!networks) return []
    // One line per network comes first, then the totals. The clicks per network are its views, but
    // their total adds up sumClicks of the users, so the two need not agree.
    return [
      ...networks.map(({ name, shares, views }) => ({
        text: `${line(shares, 'QV_CAMPAIGN_SOCIAL_SHARES')}, ${line(views, 'QV_CAMPAIGN_SOCIAL_CLICKS')}`,
        network: name,
      })),
      getPoints(campaign),
      {
        text: line(
          sum(networks, ({ shares }) => shares),
          'QV_CAMPAIGN_SOCIAL_SHARES',
        ),
        panel: 'shares',
      },
      {
        text: line(
          sum(users, ({ sumClicks }) => sumClicks),
          'QV_CAMPAIGN_SOCIAL_CLICKS',
        ),
      },
      { text: punctuate('ROI', ':', getROI(campaign)) },
      users?.length
        ? { text: t('CAMPAIGN_SOCIAL_DOWNLOAD_CLICK_STATS'), leadsTo: 'clicks' }
        : { text: t('CAMPAIGN_SOCIAL_NO_CLICK_STATS') },
    ]
  },
  recruiting: (campaign) => {
    const direct = sentence(campaign.total_direct_cooptation, 'UI_ONE_DIRECT_REFERRAL', 'DIRECT_APPLICATIONS_COUNT')
    const applications = line(campaign.applications?.length, 'QV_CAMPAIGN_RECRUITING_TOTAL_SUBMITS')
    const shared = sentence(
      campaign.direct_cooptations_count,
      'UI_ONE_APPLICATION_SHARED_LINKS',
      'QV_CAMPAIGN_RECRUITING_SHARING_COOPTATIONS',
    )
    // These lines are spread in just for campaigns with a reward. Shares are among them, so
    // without a reward the number of shares isn't told either.
    const rewarded: Figure[] = [
      getPoints(campaign),
      { text: line(campaign.total_share_rewards, 'QV_CAMPAIGN_POINTS_GIVEN_SHARE'), panel: 'shares' },
      {
        text: line(
          sum(campaign.networks, ({ shares }) => shares),
          'QV_CAMPAIGN_SOCIAL_SHARES',
        ),
        panel: 'shares',
      },
    ]
    return [
      ...(isRewarded(campaign) ? rewarded : []),
      { text: `${applications} (${direct})`, leadsTo: 'activities' },
      { text: shared, panel: 'applications' },
      { text: line(campaign.total_clicks, 'QV_CAMPAIGN_RECRUITING_CLICKS'), panel: 'shares' },
      { text: punctuate('ROI', ':', getROI(campaign)) },
    ]
  },
  // The line shows even for 0 answers. Its number is submits_count, while canOpen looks at
  // submits, so a number above 0 doesn't ensure that the list opens.
  survey: (campaign) => [
    ...(isRewarded(campaign) ? [getPoints(campaign)] : []),
    { text: line(campaign.submits_count, 'QV_CAMPAIGN_SURVEY_ANSWERS'), panel: 'answers' },
  ],
  // Missions have no figures, but the record needs the member.
  mission: () => [],
}

/**
 * A type that the record doesn't know gives an empty list instead of an error.
 */
export const getFigures = (campaign: Campaign) => figures[campaign.type]?.(campaign) ?? []

/** Whether the list has entries: empty lists can't be opened. */
export const canOpen = ({ total_rewards, users, applications, submits }: Campaign, panel: PanelName) =>
  ({
    points: Number(total_rewards) > 0,
    shares: Boolean(users?.length),
    applications: Boolean(applications?.length),
    answers: Boolean(submits?.length),
  })[panel]
