import type { UserRef } from '@/core/user/records'
import type { Comment } from '@/services/posts/comments/records'

export type CampaignType = 'social' | 'product' | 'recruiting' | 'survey' | 'mission'

export interface Campaign {
  id: number
  type: CampaignType
  title: string
  /** 1 draft, 2 running, 3 closed. */
  status?: number
  startDate?: string | null
  endDate?: string | null
  owner?: Pick<UserRef, 'id'> & Partial<UserRef>
  comments?: Comment[]
}
