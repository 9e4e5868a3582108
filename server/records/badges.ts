import type { UserPosition } from '../../src/services/campaigns/achievement/records'
import type { Entity, Store } from '../store'
import type { Activities } from './activities'
import { type People, type Person, hasRole } from './people'
import type { Settings } from './settings'

interface BadgeCategory extends Entity {
  id: number
  name: string
  position: number
}

export interface StoredBadge extends Entity {
  id: number
  categoryId: number
  name: string
  description: string
  position: number
  color: string
  icon: string
  shape: 'octagram' | 'hexagon'
  /** 0 everybody, 1 the staff, 2 people from outside. */
  target: number
  points: number | null
  /** A measure and the value to reach, such as "posts >= 5". */
  condition: string
  progress: string
  routes_name: string[]
  unlockable: boolean
  enabled: boolean
}

export interface Earning extends Entity {
  id: number
  personId: number
  badgeId: number
  created_at: string
  /** An administrator has deleted the person's points since then. */
  isErased?: boolean
}

/** Points that don't come from badges: from a campaign, a post, the status of a post, a colleague whom one has brought here, or an administrator. */
export interface Reward extends Entity {
  userId: number
  campaignId?: number
  postId?: number
  statusId?: number
  sponsoredId?: number
  reward: number
  created_at: string
}

const monthsOf = new Map([
  ['YEAR', 12],
  ['QUARTER', 3],
  ['MONTH', 1],
])

type Measure = (person: Person) => number
/** People's ids with their points, the best ones first. */
type Ranked = [id: number, points: number][]

/** Whoever has as many points has the same rank. */
const findRank = (ranked: Ranked, own: number) => 1 + ranked.findIndex(([, points]) => points === own)

/** Badges, and everybody's points. */
export class Badges {
  readonly earningsOf
  private readonly measures: Record<string, Measure>

  constructor(
    private readonly store: Store,
    private readonly people: People,
    private readonly settings: Settings,
    activities: Activities,
    private readonly now: () => string,
  ) {
    this.earningsOf = this.earnings.groupedBy(({ personId }) => personId)
    this.measures = {
      posts: ({ id }) => activities.posts(id).length,
      comments: ({ id }) => activities.comments(id).length,
      likes: ({ id }) => activities.likes(id).length,
      picture: ({ image_profile_name }) => Number(!image_profile_name.startsWith('initials')),
    }
  }

  get all() {
    return this.store.collection<StoredBadge>('achievements')
  }
  get categories() {
    return this.store.collection<BadgeCategory>('achievement_categories')
  }
  get earnings() {
    return this.store.collection<Earning>('user_achievements')
  }
  private get rewards() {
    return this.store.collection<Reward>('rewards')
  }

  give(badge: StoredBadge, person: Person) {
    const known = this.earningsOf(person.id).find(({ badgeId }) => badgeId === badge.id)
    return known ?? this.earnings.insert({ personId: person.id, badgeId: badge.id, created_at: this.now() })
  }

  /** The badges with a person's progress. Badges that they have reached are awarded first. */
  listFor(person: Person) {
    const isMeant = ({ target }: StoredBadge) => !target || hasRole(person, 'ROLE_INTERNAL') === (target === 1)
    return this.all
      .filter((badge) => badge.enabled && isMeant(badge))
      .map((badge) => {
        const progress = this.progressOf(badge, person)
        const earned = progress?.result === 100 ? this.give(badge, person) : this.find(badge, person)
        return {
          ...this.toWire(badge, person),
          unlocked: Boolean(earned),
          user_achievement_id: earned?.id ?? null,
          progress_result: earned ? null : progress,
        }
      })
  }

  /** What earns a badge is for those who set it up. */
  toWire({ categoryId, ...badge }: StoredBadge, reader: Person | null) {
    const { condition: _condition, progress: _progress, routes_name: _routes, ...shown } = badge
    const isEditor = hasRole(reader, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN')
    return { ...(isEditor ? badge : shown), category: this.categories.get(categoryId) ?? null }
  }

  /** Deletes a person's points. They keep their badges. */
  erasePoints({ id }: Person) {
    for (const reward of this.rewards.filter(({ userId }) => userId === id)) this.rewards.remove(reward.id)
    for (const earning of this.earningsOf(id)) this.earnings.update(earning.id, { isErased: true })
  }

  /** Deletes everybody's points since a date. They keep their badges. */
  resetPoints(since: string) {
    this.rewards.removeWhere(({ created_at }) => created_at >= since)
    for (const { id, created_at } of this.earnings.all())
      if (created_at >= since) this.earnings.update(id, { isErased: true })
  }

  /** Adds points that an administrator gives, or that a post brings. */
  credit({ id }: Pick<Person, 'id'>, reward: number, reason: Partial<Reward> = {}) {
    if (reward) this.rewards.insert({ userId: id, reward, created_at: this.now(), ...reason } as never)
  }

  /** Each status gives its points only once for a post, even if it is set again. */
  creditStatus(post: { id: number; userId: number }, status: { id: number; has_points: boolean; points: number }) {
    const isGiven = this.rewards.find(({ postId, statusId }) => postId === post.id && statusId === status.id)
    if (status.has_points && status.points && !isGiven)
      this.credit({ id: post.userId }, status.points, { postId: post.id, statusId: status.id })
  }

  /** Nobody keeps points for a post that is taken back. */
  forgetPost({ id }: { id: number }) {
    this.rewards.removeWhere(({ postId }) => postId === id)
  }

  /** The days of a ranking: those of the platform's own period, unless somebody asks for another one. */
  private readPeriod(filter = this.settings.text('GLOBAL_RANK_FILTER')) {
    const ownDay = (end: string) => this.settings.text(`HAS_RANK_CURRENT_CUSTOM_${end}_DATE`).slice(0, 10)
    if (filter === 'CUSTOM') return { from: ownDay('START'), to: ownDay('END') }
    const months = monthsOf.get(filter)
    if (!months) return { from: '', to: '' }
    const [year, month] = this.now().split('-').map(Number)
    return { from: `${year}-${`${month - ((month - 1) % months)}`.padStart(2, '0')}`, to: '' }
  }

  private rank(filter?: string, kind?: string): Ranked {
    const { from, to } = this.readPeriod(filter)
    const isWithin = (date: string) => date >= from && (!to || date.slice(0, 10) <= to)
    const points = new Map<number, number>()
    const add = (id: number, more: number) => points.set(id, (points.get(id) ?? 0) + more)
    const campaigns = this.store.collection<Entity & { type: string }>('campaigns')
    const isMeant = ({ campaignId }: Reward) => !kind || campaigns.get(campaignId)?.type === kind
    for (const { personId, badgeId, created_at, isErased } of kind ? [] : this.earnings.all()) {
      if (isWithin(created_at) && !isErased) add(personId, this.all.get(badgeId)?.points ?? 0)
    }
    for (const reward of this.rewards.all())
      if (isWithin(reward.created_at) && isMeant(reward)) add(reward.userId, reward.reward)
    return [...points]
      .filter(([id, total]) => total > 0 && this.people.all.get(id)?.enabled)
      .sort(([, one], [, other]) => other - one)
  }

  /** The first so many. */
  ranking(count: number, filter?: string) {
    const ranked = this.rank(filter)
    return ranked.slice(0, count).map(([id, total]) => ({
      user: this.people.ref(id),
      rank: findRank(ranked, total),
      clicks: 0,
      points: total,
    }))
  }

  positionOf(person: Person): UserPosition {
    const all = this.rank()
    const findOwn = (ranked: Ranked) => ranked.find(([id]) => id === person.id)
    const own = findOwn(all)
    if (!own) return {}
    const ranks = ['product', 'social', 'recruiting', 'survey'].flatMap((kind) => {
      const ranked = this.rank(undefined, kind)
      const [, total] = findOwn(ranked) ?? []
      return total ? [[kind, { rank: findRank(ranked, total) }]] : []
    })
    return { main: { rank: findRank(all, own[1]), clicks: 0, total: own[1] }, ...Object.fromEntries(ranks) }
  }

  find(badge: StoredBadge, person: Person) {
    return this.earningsOf(person.id).find(({ badgeId }) => badgeId === badge.id)
  }

  private progressOf({ condition }: StoredBadge, person: Person) {
    const [, measure, wanted] = condition.match(/^(\w+) >= (\d+)$/) ?? []
    if (!(measure in this.measures)) return null
    const total = Number(wanted)
    const count = Math.min(total, this.measures[measure](person))
    return { result: Math.round((100 * count) / total), count, total }
  }
}
