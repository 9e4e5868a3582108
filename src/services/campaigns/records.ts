import {
  count,
  flag,
  id,
  list,
  listIfSent,
  mapById,
  maybe,
  needed,
  number,
  person,
  records,
  shape,
  text,
  type Shape,
} from '@/core/answerShapes'
import type { UserRef } from '@/core/user/records'
import { fileShape, type FileAttachment } from '@/services/files/attachment/records'
import { type Link, linkShape } from '@/services/files/links/records'
import type { MissionStep } from '@/services/missions/records'
import { type Comment, commentShape } from '@/services/posts/comments/records'
import { type UserLike, likeShape } from '@/services/reactions/records'
import type { CampaignStatus } from './statuses'
import type { Workspace } from '@/services/workspaces/records'

export type CampaignType = 'social' | 'product' | 'recruiting' | 'survey' | 'mission'

/**
 * Whom a campaign is for: 0 everyone, 1 the staff, 2 people from outside, 3 workspaces, 4 levels, 5 user groups. The
 * audiences that a manager is restricted to use the same numbers.
 */
export type CampaignTarget = 0 | 1 | 2 | 3 | 4 | 5

/** Explains how many points there are and how they are used: HTML with placeholders for the campaign's figures. */
export interface CampaignRule {
  id?: number | string
  description: string
}

export interface Brand {
  id: number | string
  name?: string
  /** Preselected in a new campaign. */
  default?: boolean
}

export type QuestionKind = 'checkbox' | 'radio' | 'text' | 'long_text' | 'range' | 'division' | 'file' | 'free_text'
export type InputKind = 'text' | 'long_text' | 'email' | 'postal_code' | 'phone_number' | 'select' | 'hidden'

export interface QuestionAnswer {
  /** Given by the client, as are those of questions and fields. Some servers don't keep it. */
  id?: number | string
  title?: string
  attachment?: FileAttachment | null
  /** A picture instead of a title. */
  document?: FileAttachment | null
  /** Of a scale: its ends. They stand on the first answer, as does the legend of every kind. */
  min?: number | string
  max?: number | string
  explanations?: string | null
}

const questionAnswerShape = shape<QuestionAnswer>({
  attachment: fileShape,
  document: fileShape,
})

/** A file that somebody sends with an answer or a referral. */
export interface CampaignAnswerFile {
  id?: number
  custom_name: string
  name: string
  hard_name: string
  type: string
  is_image: boolean
  /** In degrees. It increases by 90 with each turn. */
  rotate?: number
}

/** By the position of an answer, as text. */
export type ByPosition<Value> = Record<string, Value>
export type GivenAnswer = number | string | ByPosition<boolean> | ByPosition<number | null> | null

export interface CampaignQuestion {
  id?: number | string
  title: string
  type?: { type: QuestionKind; label?: string }
  answers?: QuestionAnswer[]

  /** For a quiz: the position of the right answer, and why it is right. */
  correct?: number | null
  explanation?: string | null

  /** Position of the "other" answer, from 1. */
  otherIndex?: number | null
  /** People give points with sliders instead of typing numbers. */
  is_range?: boolean
  points?: number
  required?: boolean
  /** Shown only when an earlier question has this answer. */
  conditional?: boolean
  conditionQuestionIndex?: number | null
  conditionValueIndex?: number | null
  extensions?: Record<string, boolean>
  selectedExtensions?: string[]
  /** For a live question, in seconds. */
  duration?: number

  /** What the participant has answered. */
  answer?: GivenAnswer
  files?: CampaignAnswerFile[]
  otherIndexValue?: string
  remaining_points?: number
  thumbPosition?: string

  /** Only while a live campaign runs. */
  index?: number
  timer?: number
  is_answered?: boolean
  is_broadcasting?: boolean
  is_broadcasted?: boolean
  is_revealed?: boolean
}

/** An answer that got no points has null. */
const pointsShape: Shape<ByPosition<number | null>> = {
  read: (given) =>
    Object.fromEntries(Object.entries(given as object).map(([rank, points]) => [rank, number.read(points) ?? null])),
}

const answersByKind: Partial<Record<QuestionKind, Shape<GivenAnswer>>> = {
  checkbox: mapById(flag),
  division: pointsShape,
  radio: number,
  range: number,
}

const questionMembers = shape<CampaignQuestion>({
  type: shape({ type: text }),
  answers: listIfSent(questionAnswerShape),
  correct: number,
  otherIndex: number,
  is_range: flag,
  points: number,
  required: flag,
  conditional: flag,
  conditionQuestionIndex: number,
  conditionValueIndex: number,
  extensions: { read: mapById(flag).read },
  selectedExtensions: listIfSent(text),
  duration: number,
  remaining_points: number,
  index: number,
  timer: number,
})

/** The kind of the question tells what its answer is. */
export const questionShape: Shape<CampaignQuestion> = {
  read(sent) {
    const question = questionMembers.read(sent)
    const kind = question?.type && answersByKind[question.type.type]
    if (question?.answer != null && kind) question.answer = kind.read(question.answer) ?? null
    return question
  },
}

/** A field of the form about an acquaintance. */
export interface CampaignFormInput {
  id?: number | string
  label: string
  type: { type: InputKind; label?: string }
  options?: string[]
  value?: string | null
  valid?: boolean
}

const formFieldShape = shape<CampaignFormInput>({
  type: shape({ type: text }),
  options: listIfSent(text),
  valid: flag,
})

/** An extra question about a candidate. */
interface CustomInput {
  label: string
  type?: 'text' | 'select'
  options?: string[]
}

export type NetworkName = 'facebook' | 'twitter' | 'linkedin' | 'autre' | 'imessage' | 'email' | 'whatsapp'

export interface CampaignNetwork {
  name: NetworkName
  shares?: number
  views?: number
  /** The beginning of the network's share address; the shared link is added to it. */
  url_share?: string
}

const networkShape = shape<CampaignNetwork>({
  shares: number,
  views: number,
})

export interface PodiumEntry extends Pick<UserRef, 'id' | 'first_name' | 'last_name' | 'job'> {
  image_name?: string | null
  /** Some servers send it as text, like the clicks of each network. */
  sumClicks: number
  networks?: { name: NetworkName; clicks: number }[]
  reward?: number
}

const podiumEntryShape = shape<PodiumEntry>({
  sumClicks: count,
  networks: listIfSent(shape({ clicks: count })),
  reward: number,
  id: id,
})

/** Somebody who has taken part, and what they have earned by it. */
interface Participation {
  id?: number
  user?: Pick<UserRef, 'id'> & Partial<UserRef>
  reward?: number | string | null
}

/** What taking part has brought just now; not every server says so. */
export interface Earned {
  totalRewards?: number
}

export const earnedShape = shape<Earned>({ totalRewards: number })

/** What somebody has answered to a survey. */
interface SurveySubmit extends Participation, Earned {
  answers?: CampaignQuestion[]
}

export const submitShape = shape<SurveySubmit>({
  answers: listIfSent(questionShape),
  id: number,
  user: person,
  reward: number,
  totalRewards: number,
})

/** One question of a survey with how often each answer was chosen. */
export interface SurveyQuestionStats extends Pick<CampaignQuestion, 'title' | 'type'> {
  answers?: (QuestionAnswer & { total_checked?: number; total?: number })[]
  max_checked?: number
  average?: number | string
  /** The anonymous participants whose answers don't count yet: too few have come to hide who has chosen what. */
  waiting?: number
}

export const surveyQuestionStatsShape = shape<SurveyQuestionStats>({
  answers: listIfSent(
    shape({
      attachment: fileShape,
      document: fileShape,
      min: number,
      max: number,
      total_checked: number,
      total: number,
    }),
  ),
  max_checked: number,
  average: number,
  waiting: number,
  title: text,
})

interface ProductMembers {
  /** People either fill in `form` about an acquaintance, or write to them. */
  opportunity?: boolean
  email_opportunity?: boolean
  opportunity_button_label?: string | null
  form?: CampaignFormInput[]
  email_subject?: string | null
  email_message?: string | null
  emails_cc?: string | null
  emails_bcc?: string | null
  email_attachments?: FileAttachment[]
  has_coupon?: boolean
  coupon_id?: string | null
  max_coupons?: string | null
  user_emails?: string[]
  reward_by_opportunity?: number | null
}

interface SocialMembers {
  networks?: CampaignNetwork[]
  social_medias?: FileAttachment[]
  social_title?: string | null
  social_text?: string | null
  catchy_social_text?: string | null
  show_author?: boolean
  /** The podium is hidden until everybody together has this many clicks. */
  challengeLimit?: number | null
  /** Clicks that a share must bring before its points count. */
  share_limit?: number
  /** Who shares, the best first. */
  users?: PodiumEntry[]
  totalUserClicks?: number
  totalPodiumClicks?: number
}

interface RecruitingMembers {
  contract?: string
  jobDescription?: string
  location?: string
  isRemote?: boolean
  experience?: string
  salary?: string
  isVariable?: boolean
  jobBenefits?: string
  jobIssues?: string
  jobSkills?: string
  coworkerName?: string
  coworkerDescription?: string
  coworkerValues?: string
  coworkerPicture?: FileAttachment | null
  resume_required?: boolean
  follow_up_candidate_if_no_resume?: boolean
  useDataFeedForInternal?: boolean
  /** The workspace in which people inside the company apply. */
  workspace_for_internal?: Workspace | null
  zones_list?: string[]
  custom_inputs?: CustomInput[]
  /** Points for sharing the offer, and for each application that comes from it. */
  reward_share?: number | null
  social_network_reward?: number | null
}

interface SurveyMembers {
  /** The survey is presented live, question by question. */
  is_event?: boolean
  participation_code?: number
  anonymous?: boolean
  allow_to_edit_answers?: boolean
  /** Participants see the results after answering. */
  live_feedback?: boolean
  allow_export_zip?: boolean
  export_zip_name?: string | null
  /** Participants only get their own. */
  submits?: SurveySubmit[]
  /** The reader's answers are stored without their name. */
  answer_anonymously?: boolean
  submits_count?: number
}

interface MissionMembers {
  steps?: MissionStep[]
  closingDate?: string | null
  autoValidationOnceRealizationDone?: boolean
  autoValidationAfterExpiredDate?: boolean
  levelsWritten?: string[]
}

/** What only the campaign's managers receive. */
interface Statistics {
  applications?: Participation[]
  participants?: Participation[]
  sharers?: { user?: Partial<UserRef>; applications_count?: number }[]
  total_clicks?: number
  total_direct_cooptation?: number
  direct_cooptations_count?: number
  total_share_rewards?: number
  total_unique_answers?: number
  total_answers_correct?: number
  total_answers_incorrect?: number
}

interface Audience {
  target?: CampaignTarget | `${CampaignTarget}`
  workspaces_target?: { id: number; name?: string }[]
  workspaces_target_selected?: number[]
  workspaces_total_readers?: number
  levels_target_index?: number | null
  levels_target?: { id: number; name?: string; users?: number }[]
  levels_target_selected?: number[]
  levels_total_users?: number
  user_organizational_units_target?: { id: number; name?: string }[]
  user_organizational_units_target_selected?: number[]
}

/** What the company asks its people to take part in. Members of other kinds are absent. */
export interface Campaign
  extends Audience, ProductMembers, SocialMembers, RecruitingMembers, SurveyMembers, MissionMembers, Statistics {
  id: number
  type: CampaignType
  title: string
  /** HTML */
  text?: string | null
  status?: CampaignStatus
  created_at?: string
  startDate?: string | null
  endDate?: string | null
  owner?: (Pick<UserRef, 'id'> & Partial<UserRef>) | null
  /** People who manage it together with its owner. */
  assistants?: UserRef[]
  show_assistants?: boolean
  is_assistant?: boolean
  image?: FileAttachment | null
  documents?: FileAttachment[]
  link?: Link | null
  brand?: Brand | null
  rule?: CampaignRule | null
  rgpdConfig?: { mention_coopt?: string } | null
  notificationText?: string | null
  push?: boolean
  push_at_launch?: boolean
  /** Shown between the posts of the feed. */
  pushed?: boolean
  questions?: CampaignQuestion[] | null

  /** Points for taking part; points earned by the reader; points earned by everybody. */
  reward?: number | null
  rewards?: number
  total_rewards?: number
  reward_message?: string | null

  canParticipate?: boolean
  user_already_answered?: boolean
  /** The reader's personal link to share, and the page of an offer. */
  user_link?: string | null
  share_link?: string | null

  likes?: UserLike[]
  alreadyLiked?: number | null
  likers?: string[]
  comments?: Comment[]

  /** Only in the client: the results of a survey, once they have been loaded. */
  statistics?: SurveyQuestionStats[]
}

/** Those whom it is for: records, or only their ids. */
const target = shape<{ id: number; users?: number }>({ id, users: number })
const targets = listIfSent({ read: (sent) => target.read(typeof sent === 'object' ? sent : { id: sent }) })

export const campaignShape = shape<Campaign>({
  id,
  status: number,
  owner: maybe(person),
  assistants: listIfSent(person),
  show_assistants: flag,
  image: fileShape,
  documents: listIfSent(fileShape),
  link: linkShape,
  push: flag,
  push_at_launch: flag,
  pushed: flag,
  questions: listIfSent(questionShape),
  reward: number,
  rewards: number,
  total_rewards: number,
  user_already_answered: flag,
  likes: list(likeShape),
  alreadyLiked: number,
  likers: listIfSent(text),
  comments: list(commentShape),
  opportunity: flag,
  email_opportunity: flag,
  form: listIfSent(formFieldShape),
  email_attachments: listIfSent(fileShape),
  user_emails: listIfSent(text),
  reward_by_opportunity: number,
  networks: listIfSent(networkShape),
  social_medias: listIfSent(fileShape),
  show_author: flag,
  challengeLimit: number,
  share_limit: number,
  users: listIfSent(podiumEntryShape),
  totalUserClicks: number,
  totalPodiumClicks: number,
  coworkerPicture: fileShape,
  resume_required: flag,
  follow_up_candidate_if_no_resume: flag,
  useDataFeedForInternal: flag,
  zones_list: listIfSent(text),
  custom_inputs: listIfSent(shape({ options: listIfSent(text) })),
  reward_share: number,
  social_network_reward: number,
  participation_code: number,
  anonymous: flag,
  live_feedback: flag,
  submits: listIfSent(submitShape),
  answer_anonymously: flag,
  submits_count: number,
  applications: listIfSent(submitShape),
  participants: listIfSent(submitShape),
  sharers: listIfSent(shape({ user: person, applications_count: number })),
  steps: records,
  autoValidationOnceRealizationDone: flag,
  autoValidationAfterExpiredDate: flag,
  levelsWritten: listIfSent(text),
  target: number,
  workspaces_target: targets,
  workspaces_target_selected: listIfSent(number),
  workspaces_total_readers: number,
  levels_target_index: number,
  levels_target: targets,
  levels_target_selected: listIfSent(number),
  levels_total_users: number,
  user_organizational_units_target: targets,
  user_organizational_units_target_selected: listIfSent(number),
})

/** The kinds that have cards; missions have screens of their own. */
export type CardType = Exclude<CampaignType, 'mission'>

export interface CampaignPage {
  campaigns: Campaign[]
  paging: { nb_pages: number; total?: number }
}

export const campaignPageShape = shape<CampaignPage>({
  campaigns: needed(list(campaignShape)),
  paging: shape({ nb_pages: count, total: number }),
})

/** How the management lists campaigns; only missions expire. */
export type CampaignFilter = 'running' | 'coming' | 'draft' | 'closed' | 'expired'

/** Points credited for a submission. */
export interface UserReward {
  reward: number
}

export const userRewardShape = shape<UserReward>({ reward: number })
