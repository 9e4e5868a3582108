import { flag, id, list, listIfSent, maybe, needed, number, person, records, shape, text } from '@/core/answerShapes'
import type { Badge, UserRef } from '@/core/user/records'
import { userRewardShape, type UserReward } from '@/services/campaigns/records'
import { fileShape, type FileAttachment } from '@/services/files/attachment/records'
import { commentShape, type Comment } from '@/services/posts/comments/records'

/** The stored submission as its manager sees it. */
interface SubmitRow {
  id?: number
  /** 1 means that it waits for a decision. */
  status?: number
  created_at?: string
  user?: UserRef
  first_name?: string
  last_name?: string
  relationship?: string
  email?: string
  linked_in?: string
  phone?: string
  region?: string
  city?: string
  jobs?: string
  zone?: string
  custom_inputs?: { label: string; value?: string }[]
  attachments?: FileAttachment[]
  attachment?: FileAttachment | null
  [field: string]: unknown
}

/** What somebody has submitted to a campaign. */
export interface CampaignSubmit {
  created_at?: string
  row?: SubmitRow
  user?: UserRef
  /** Whether the reader may see its details. */
  hasAuthorization?: boolean
  user_reward?: UserReward | null
  /** Where it was shared. */
  networks?: { name: string; clicks: number | string }[]
  /** The candidate came through a shared link. */
  from_social?: unknown
  first_name?: string
  last_name?: string
  email?: string
  answers?: { label?: string; value: string }[] | Record<string, string>
  /** Points earned. */
  rewards?: number | null
  reward_by_opportunity?: number | null
  show_comment?: boolean
  rating?: RecruitingRating | null
}

const campaignSubmitShape = shape<CampaignSubmit>({
  row: shape({
    status: number,
    user: maybe(person),
    custom_inputs: listIfSent(shape({ label: text })),
    attachments: listIfSent(fileShape),
    attachment: fileShape,
  }),
  user: maybe(person),
  user_reward: userRewardShape,
  networks: listIfSent(shape({ name: text, clicks: number })),
  answers: { read: (sent) => records.read(sent) ?? (sent as Record<string, string>) },
  rewards: number,
  reward_by_opportunity: number,
  show_comment: flag,
  rating: number,
})

/** 1 doesn't know them, 2 recommends them, 3 strongly. */
export type RecruitingRating = 1 | 2 | 3

/** Something that somebody has done for a campaign, or a badge that they have earned. */
export interface CampaignActivity extends Partial<Omit<Badge, 'id'>> {
  id: number
  type: 'achievement' | 'product' | 'social' | 'recruiting' | 'recruiting_share' | 'survey'
  /** Belongs to somebody else: only a summary is there. */
  light?: boolean
  created_at: string
  points?: number | null
  campaign?: { id: number; type: string; title: string; reward?: number | null; has_coupon?: boolean }
  /** Whether the manager has opened it. */
  is_read?: boolean
  /** Only for surveys, which have one entry for all their answers: the id of the first. */
  first_submit_id?: number
  title?: string
  submits_count?: number
  total_rewards?: number
  last_submit_date?: string
  comments?: Comment[]
  submit?: CampaignSubmit | null
}

export const campaignActivityShape = shape<CampaignActivity>({
  id,
  type: needed(text),
  light: flag,
  points: number,
  campaign: shape({ id, title: text, reward: number }),
  submits_count: number,
  total_rewards: number,
  comments: listIfSent(commentShape),
  submit: campaignSubmitShape,
})

export interface ActivityPage {
  activities: CampaignActivity[]
  paging?: { nb_pages?: number }
}

export const activityPageShape = shape<ActivityPage>({
  activities: needed(list(campaignActivityShape)),
  paging: shape({ nb_pages: number }),
})
