/*
 * Works out the figures of the users' ranking from rewards, badges, campaign submits, shares,
 * activities and visits. A query first selects people, then order sorts them by a single figure,
 * and rows builds the full rows for whichever people it is given. Both order and rows get their
 * figures from measures, which prepares the data of the period once and returns one function per
 * column. The same query should go to both, since each derives the period from it.
 */
import { userFigures } from '../../src/services/metrics/userFigures'
import type { UsersRankingRow } from '../../src/services/metrics/records'
import { lookFor } from '../../src/core/simplify'
import type { Server } from '../server'
import type { Activities } from './activities'
import type { Reward } from './badges'
import { type Share, type Submit, networksOf } from './campaigns'
import { type Person, hasRole } from './people'
import { type Period, type Usage, groupBy, isWithin } from './usage'

export interface RankingQuery {
  page?: string
  count?: string
  /** "<code>:asc" or "<code>:desc" */
  sortBy?: string
  filterBy?: string
  startDate?: string
  endDate?: string
  /**
   * Only the text "false" selects people without the internal role; when it is left out, the
   * ranking shows those who have it.
   */
  onlyEmployees?: string
  /** Ids joined by ",". */
  byLevels?: string
}

/**
 * The columns that have to be computed; the excluded ones are copied from the person. As measures
 * returns a record of all these keys, a new column in UsersRankingRow doesn't compile until it has
 * a function there.
 */
type Measured = Exclude<keyof UsersRankingRow, 'id' | 'first_name' | 'last_name' | 'image_name' | 'city' | 'job'>

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)

/** The activities and points of each person in a period. */
export class UsersRanking {
  private readonly rewardsOf: (personId: number) => Reward[]

  constructor(
    private readonly server: Server,
    private readonly usage: Usage,
  ) {
    const { store } = server
    this.rewardsOf = store.collection<Reward>('rewards').groupedBy(({ userId }) => userId)
  }

  periodOf({ startDate, endDate }: RankingQuery): Period {
    return this.usage.periodOf({ period: 'custom', startDate, endDate })
  }

  people({ filterBy = '', onlyEmployees, byLevels = '' }: RankingQuery) {
    // Splitting an empty text gives one empty part, which would become level 0 and shut everybody
    // out, so empty parts are dropped. "3,7" becomes 3 and 7, and having one of them is enough.
    const levelIds = byLevels.split(',').filter(Boolean).map(Number)
    const fits = lookFor(filterBy)
    return this.server.people.all.filter(
      (person) =>
        person.enabled &&
        hasRole(person, 'ROLE_INTERNAL') === (onlyEmployees !== 'false') &&
        fits(person.full_name) &&
        (!levelIds.length || person.employee.levels.some(({ id }) => levelIds.includes(id))),
    )
  }

  /** The people of the ranking, filtered and sorted. */
  order(query: RankingQuery) {
    const people = this.people(query)
    const [code, direction] = (query.sortBy ?? '').split(':')
    // Whoever hasn't chosen a column sees those with the most points first.
    const column =
      userFigures.find((one) => String(one.code) === code) ?? userFigures.find(({ field }) => field === 'total_points')!
    const measure = this.measures(this.periodOf(query))[column.field as Measured]
    // Anything but "asc", a missing direction included, sorts from high to low.
    const factor = direction === 'asc' ? 1 : -1
    // Each value is computed once before sorting, as the comparison runs many times per person.
    const valued = people.map((person) => ({ person, value: measure(person) as number | string | boolean }))
    // Descending, 5 against 9 gives 1, so 9 goes first. Equal values give zero, and the id then
    // decides, ascending in both directions, which keeps the order of ties the same between
    // requests.
    const compare = (one: (typeof valued)[number], other: (typeof valued)[number]) =>
      one.value < other.value ? -factor : Number(one.value > other.value) * factor
    return valued
      .sort((one, other) => compare(one, other) || one.person.id - other.person.id)
      .map(({ person }) => person)
  }

  /** The rows for some people. */
  rows(people: Person[], query: RankingQuery): UsersRankingRow[] {
    const measures = Object.entries(this.measures(this.periodOf(query)))
    return people.map((person) => {
      const { id, first_name, last_name, image_profile_name: image_name, city, job } = person
      const figures = Object.fromEntries(measures.map(([field, measure]) => [field, measure(person)]))
      return { id, first_name, last_name, image_name, city, job, ...figures } as UsersRankingRow
    })
  }

  /** One function for each figure, so that sorting thousands of people only computes the figure that is needed. */
  private measures(period: Period): Record<Measured, (person: Person) => unknown> {
    const { campaigns, badges, activities } = this.server
    const visitsOf = this.usage.countVisits(period)
    // What has no date counts where no first day is chosen.
    const isMeant = ({ created_at = '1970-01-01' }: { created_at?: string }) => isWithin(created_at, period)
    // Submits and shares are filtered and grouped right here, once per call of measures, so that
    // the functions below only look up a person's own.
    const submits = groupBy(campaigns.submits.filter(isMeant), ({ personId }) => personId)
    const shares = groupBy(campaigns.shares.filter(isMeant), ({ personId }) => personId)
    // A reward without a campaign, or whose campaign can't be found, falls under "other" and so
    // shows up in other_points.
    const typeOf = ({ campaignId }: { campaignId?: number }) => campaigns.all.get(campaignId)?.type ?? 'other'
    // The order of the checks decides: a reward with both a statusId and a postId counts for the
    // status and not for the post. Each reward thus has exactly one source.
    const sourceOf = (reward: Reward) => {
      if (reward.statusId) return 'status'
      if (reward.sponsoredId) return 'sponsor'
      return reward.postId ? 'post' : typeOf(reward)
    }

    const count = (kind: keyof Activities) => (person: Person) => activities[kind](person.id).filter(isMeant).length
    // Without a type, the rewards from all sources are added up.
    const rewards = (person: Person, type?: string) =>
      sum(
        this.rewardsOf(person.id)
          .filter((one) => isMeant(one) && (!type || sourceOf(one) === type))
          .map(({ reward }) => reward),
      )
    const points = (type: string) => (person: Person) => rewards(person, type)
    // Erased earnings give nothing, and a badge that is no longer found counts as 0.
    const badgePoints = ({ id }: Person) =>
      sum(
        badges
          .earningsOf(id)
          .filter((one) => isMeant(one) && !one.isErased)
          .map(({ badgeId }) => badges.all.get(badgeId)?.points ?? 0),
      )
    const handedIn =
      (kind: Submit['kind'], isCounted = (_submit: Submit) => true) =>
      (person: Person) =>
        (submits.get(person.id) ?? []).filter((submit) => submit.kind === kind && isCounted(submit)).length
    const sharesOf = (person: Person, type: string) =>
      (shares.get(person.id) ?? []).filter((share) => typeOf(share) === type)
    // Counts networks, not clicks: a share with one click from linkedin and two from twitter makes
    // 2.
    const countShares = (person: Person, type: string) =>
      sum(sharesOf(person, type).map(({ clicks }) => networksOf(clicks).length))
    const clicks = (type: string) => (person: Person) =>
      sum(sharesOf(person, type).map((share) => campaigns.clicksOf(share)))
    // The campaign is sure to be found, because sharesOf has kept only shares whose campaign has
    // the type "recruiting"; the others would be "other".
    const pointsOfShare = (share: Share) => campaigns.rewardOf(share, campaigns.all.get(share.campaignId)!)
    // Adds up clicks by network over all social shares: linkedin 1 and twitter 2 in one, twitter 3
    // in another, give linkedin 1 and twitter 5.
    function networks(person: Person) {
      const total: Record<string, number> = {}
      for (const share of sharesOf(person, 'social'))
        for (const [name, number] of Object.entries(share.clicks)) total[name] = (total[name] ?? 0) + number
      return total
    }
    return {
      // The day on which the person was created, whatever the period.
      first_connection: ({ created_at }) => created_at.slice(0, 10),
      total_points: (person) => rewards(person) + badgePoints(person),
      social_total_points: points('social'),
      social_total_shares: (person) => countShares(person, 'social'),
      social_total_clicks: clicks('social'),
      social_more_details: networks,
      recruiting_total_points: points('recruiting'),
      recruiting_total_applications: handedIn('application'),
      // Points tell nothing of that: those who have been turned down may have brought some, too.
      recruiting_total_successful_cooptions: handedIn('application', ({ isHired }) => isHired === true),
      recruiting_social_total_shares: (person) => countShares(person, 'recruiting'),
      recruiting_social_total_clicks: clicks('recruiting'),
      // Computed from the shares themselves and not from stored rewards, so this figure is no part
      // of the sum in total_points.
      recruiting_social_total_points_shares: (person) => sum(sharesOf(person, 'recruiting').map(pointsOfShare)),
      product_total_points: points('product'),
      product_total_opportunities: handedIn('lead'),
      survey_total_points: points('survey'),
      survey_total_participations: handedIn('survey', ({ isAnonymous }) => !isAnonymous),
      posts_points: points('post'),
      sponsorship_count: count('recommendations'),
      // Recommendations by clients give no points here: they come from colleagues whom the person has brought.
      sponsorship_points: points('sponsor'),
      post_status_total_points: points('status'),
      // Badge points have no column of their own: they appear here and once in the total.
      other_points: (person) => rewards(person, 'other') + badgePoints(person),
      // One day with a visit within the period is enough.
      is_active: ({ id }) => visitsOf(id).days > 0,
      total_connection: ({ id }) => {
        const { desktop, phone } = visitsOf(id)
        return desktop + phone
      },
      total_posts: count('posts'),
      total_comments: count('comments'),
      total_likes: count('likes'),
    }
  }
}
