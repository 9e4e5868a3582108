import {
  count,
  flag,
  id,
  list,
  listIfSent,
  mapById,
  number,
  person,
  shape,
  text,
  type Shape,
} from '@/core/answerShapes'
import { badgeShape, type Badge, type UserRef } from '@/core/user/records'

/** A badge with what one person has done for it. */
export interface UserBadge extends Badge {
  id: number
  position?: number
  category?: { id?: number; name?: string; position?: number } | null
  /** Credited when it is unlocked. */
  points?: number | null
  /** Listed among those still to unlock. */
  unlockable?: boolean
  enabled?: boolean
  /** 0 everybody, 1 the staff, 2 people from outside. */
  target?: number | string
  condition?: string
  progress?: string | null
  routes_name?: string[]

  unlocked?: boolean
  /** `result` is a percentage. */
  progress_result?: { result: number; count: number; total: number } | null
  /** The person's own record of it. */
  user_achievement_id?: number | null
}

export const userBadgeShape = shape<UserBadge>(
  {
    position: number,
    category: shape({ position: number }),
    points: number,
    unlockable: flag,
    enabled: flag,
    routes_name: listIfSent(text),
    unlocked: flag,
    progress_result: shape({ result: number, count, total: count }),
  },
  badgeShape,
)

export interface BadgeCategory {
  id: number
  name: string
  position: number
  achievements: UserBadge[]
}

export const badgeCategoryShape = shape<BadgeCategory>({
  id,
  name: text,
  position: number,
  achievements: list(userBadgeShape),
})

export type CampaignKind = 'product' | 'social' | 'recruiting' | 'survey'

/** Kinds without a rank are left out. */
export type UserPosition = Partial<Record<CampaignKind, { rank: number }>> & {
  main?: { rank: number; clicks?: number; total?: number }
}

const standing = shape<{ rank: number; clicks?: number; total?: number }>({
  rank: number,
  clicks: number,
  total: number,
})
export const positionShape = mapById(standing) as Shape<UserPosition>

export interface RankingEntry {
  user: UserRef
  rank: number
  clicks?: number
  points?: number | null
}

export const rankingEntryShape = shape<RankingEntry>({ user: person, rank: number, clicks: number, points: number })

export type RankingPeriod = 'ALL' | 'YEAR' | 'QUARTER' | 'MONTH' | 'CUSTOM'
