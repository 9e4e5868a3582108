import { rankingColumns } from '../../src/services/metrics/rankingColumns'
import type { UsersRankingRow } from '../../src/services/metrics/records'
import type { Server } from '../server'
import type { Entity } from '../store'
import { type Person, hasRole, plainText } from './people'
import { type Period, type Usage, groupBy, isWithin } from './usage'

export interface RankingQuery {
  page?: string
  count?: string
  /** "<code>:asc" or "<code>:desc" */
  sortBy?: string
  filterBy?: string
  startDate?: string
  endDate?: string
  onlyEmployees?: string
  /** Ids joined by ",". */
  byLevels?: string
}

interface Reward extends Entity {
  userId: number
  campaignId?: number
  reward: number
  created_at: string
}

type Dated = Entity & { created_at?: string }

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)

/** What each person has done and earned in a period. */
export class UsersRanking {
  private readonly rewardsOf: (personId: number) => Reward[]
  private readonly recordsOf: Record<'posts' | 'comments' | 'likes', (personId: number) => Dated[]>

  constructor(
    private readonly server: Server,
    private readonly usage: Usage,
  ) {
    const { store } = server
    const grouped = (name: string, member: string) =>
      store.collection<Dated & Record<string, unknown>>(name).groupedBy((record) => record[member])
    this.rewardsOf = store.collection<Reward>('rewards').groupedBy(({ userId }) => userId)
    this.recordsOf = {
      posts: grouped('posts', 'userId'),
      comments: grouped('comments', 'personId'),
      likes: grouped('likes', 'personId'),
    }
  }

  periodOf({ startDate, endDate }: RankingQuery): Period {
    return this.usage.periodOf({ period: 'custom', startDate, endDate })
  }

  people({ filterBy = '', onlyEmployees, byLevels = '' }: RankingQuery) {
    const levelIds = byLevels.split(',').filter(Boolean).map(Number)
    const searched = plainText(filterBy.trim())
    return this.server.people.all.filter(
      (person) =>
        person.enabled &&
        hasRole(person, 'ROLE_INTERNAL') === (onlyEmployees !== 'false') &&
        plainText(person.full_name).includes(searched) &&
        (!levelIds.length || person.employee.levels.some(({ id }) => levelIds.includes(id))),
    )
  }

  /** Everybody who is meant, in the order that is wanted. */
  rows(query: RankingQuery) {
    const rows = this.toRows(this.people(query), this.periodOf(query))
    const [code, direction] = (query.sortBy ?? '').split(':')
    const column = rankingColumns.find((one) => String(one.code) === code)
    if (!column) return rows
    const factor = direction === 'asc' ? 1 : -1
    const valueOf = (row: UsersRankingRow) => row[column.field] as number | string | boolean
    const compare = (one: UsersRankingRow, other: UsersRankingRow) =>
      valueOf(one) < valueOf(other) ? -factor : Number(valueOf(one) > valueOf(other)) * factor
    return rows.sort((one, other) => compare(one, other) || one.id - other.id)
  }

  private toRows(people: Person[], period: Period): UsersRankingRow[] {
    const { campaigns, badges } = this.server
    // Likes don't know their day.
    const isMeant = ({ created_at }: { created_at?: string }) => !created_at || isWithin(created_at, period)
    const submits = groupBy(campaigns.submits.filter(isMeant), ({ personId }) => personId)
    const shares = groupBy(campaigns.shares.filter(isMeant), ({ personId }) => personId)
    const typeOf = ({ campaignId }: { campaignId?: number }) => campaigns.all.get(campaignId)?.type ?? 'other'

    return people.map((person) => {
      const { id, first_name, last_name, image_profile_name: image_name, city, job, created_at } = person
      const rewards = this.rewardsOf(id).filter(isMeant)
      const pointsOf = (type: string) => sum(rewards.filter((one) => typeOf(one) === type).map(({ reward }) => reward))
      const earned = badges.earningsOf(id).filter((one) => isMeant(one) && !one.isErased)
      const fromBadges = sum(earned.map(({ badgeId }) => badges.all.get(badgeId)?.points ?? 0))
      const handedIn = submits.get(id) ?? []
      const sharesOf = (type: string) => (shares.get(id) ?? []).filter((share) => typeOf(share) === type)
      const clicksOf = (type: string) => sum(sharesOf(type).map((share) => campaigns.clicksOf(share)))
      const networks: Record<string, number> = {}
      for (const { clicks } of sharesOf('social'))
        for (const [name, count] of Object.entries(clicks)) networks[name] = (networks[name] ?? 0) + count
      const visits = this.usage.visitsOf(id, period)
      const count = (kind: 'posts' | 'comments' | 'likes') => this.recordsOf[kind](id).filter(isMeant).length
      const applications = handedIn.filter(({ kind }) => kind === 'application')
      const fromShares = sum(
        sharesOf('recruiting').map((share) =>
          share.isRewarded ? (share.reward ?? (Number(campaigns.all.get(share.campaignId)?.reward) || 0)) : 0,
        ),
      )
      return {
        ...{ id, first_name, last_name, image_name, city, job },
        first_connection: created_at.slice(0, 10),
        total_points: sum(rewards.map(({ reward }) => reward)) + fromBadges,
        social_total_points: pointsOf('social'),
        social_total_shares: sharesOf('social').length,
        social_total_clicks: clicksOf('social'),
        social_more_details: networks,
        recruiting_total_points: pointsOf('recruiting'),
        recruiting_total_applications: applications.length,
        recruiting_total_successful_cooptions: applications.filter(({ status, reward }) => status === 2 && reward > 0)
          .length,
        recruiting_social_total_shares: sharesOf('recruiting').length,
        recruiting_social_total_clicks: clicksOf('recruiting'),
        recruiting_social_total_points_shares: fromShares,
        product_total_points: pointsOf('product'),
        product_total_opportunities: handedIn.filter(({ kind }) => kind === 'lead').length,
        survey_total_points: pointsOf('survey'),
        survey_total_participations: handedIn.filter(({ kind }) => kind === 'survey').length,
        // Nothing here gives points for these.
        posts_points: 0,
        sponsorship_count: 0,
        sponsorship_points: 0,
        post_status_total_points: 0,
        other_points: pointsOf('other') + fromBadges,
        is_active: visits.days.length > 0,
        total_connection: visits.desktop + visits.phone,
        total_posts: count('posts'),
        total_comments: count('comments'),
        total_likes: count('likes'),
      }
    })
  }
}
