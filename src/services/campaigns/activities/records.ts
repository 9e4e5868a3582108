import type { Badge } from '@/core/user/records'
import type { Comment } from '@/services/posts/comments/records'

/** What somebody has handed in to a campaign. */
export interface CampaignSubmit {
  created_at?: string
  row?: { created_at?: string; [field: string]: unknown }
  /** Where it was shared. */
  networks?: { name: string; clicks: number | string }[]
  /** The candidate came through a shared link. */
  from_social?: unknown
  first_name?: string
  last_name?: string
  email?: string
  answers?: { value: string }[]
  /** Points earned. */
  rewards?: number | null
  reward_by_opportunity?: number | null
  show_comment?: boolean
  rating?: RecruitingRating | null
}

/** 1 doesn't know them, 2 recommends them, 3 strongly. */
export type RecruitingRating = 1 | 2 | 3

/** Something that somebody has done for a campaign, or a badge that they have earned. */
export interface CampaignActivity extends Partial<Omit<Badge, 'id'>> {
  id: number
  type: 'achievement' | 'product' | 'social' | 'recruiting' | 'recruiting_share' | 'survey'
  /** Somebody else's, with the least that there is to tell. */
  light?: boolean
  created_at: string
  points?: number | null
  campaign?: { id: number; type: string; title: string }
  comments?: Comment[]
  submit?: CampaignSubmit | null
}

export interface ActivityPage {
  activities: CampaignActivity[]
  paging?: { nb_pages?: number }
}
