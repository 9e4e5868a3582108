import type { Badge, UserRef } from '@/core/user/records'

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

export interface BadgeCategory {
  id: number
  name: string
  position: number
  achievements: UserBadge[]
}

export type CampaignKind = 'product' | 'social' | 'recruiting' | 'survey'

/** Kinds without a rank are left out. */
export type UserPosition = Partial<Record<CampaignKind, { rank: number }>> & {
  main?: { rank: number; clicks?: number; total?: number }
}

export interface RankingEntry {
  user: UserRef
  rank: number
  clicks?: number
  points?: number | null
}

export type RankingPeriod = 'ALL' | 'YEAR' | 'QUARTER' | 'MONTH' | 'CUSTOM'
