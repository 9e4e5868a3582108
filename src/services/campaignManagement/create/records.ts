/*
 * Types for the campaign form, with nothing that runs. `CampaignModel` takes the members of the
 * stored campaign as optional, leaves out those named in `Replaced`, declares most of these again
 * with the types the form needs, and adds the switches.
 */
import type { Campaign, CampaignQuestion, CampaignTarget, CampaignType } from '@/services/campaigns/records'
import type { FileAttachment } from '@/services/files/attachment/records'
import type { Level, OrganizationalUnit } from '@/services/people/organisation/records'
import type { Workspace } from '@/services/workspaces/records'
import type { UserRef } from '@/core/user/records'
import type { MissionStep } from '@/services/missions/records'

export interface NetworkChoice {
  name: 'facebook' | 'twitter' | 'linkedin'
  label: string
  checked: boolean
}

/**
 * The template turns the values of the target into plain string literals, so the text itself can
 * be assigned.
 */
export type TargetCode = `${CampaignTarget}`

/** Members that only the form uses; they aren't sent. */
export interface Switches {
  hasSchedule?: boolean
  startNow?: boolean
  /**
   * `onChangeNoPoints` reads this after it has changed: true sets the four point members to 0,
   * false sets them to null. Setting the switch alone leaves the points as they were.
   */
  noPoints?: boolean
  /** The platform sets the points for this kind, and managers can't change them. */
  forceDefaultRewardValues?: boolean
  hasDistinguishReward?: boolean
  show_customize_notification_text?: boolean
  /** Names of levels are typed, one a line, instead of chosen. */
  levelsInTextarea?: boolean
  levelsInTextareaValue?: string | null
  noQuizz?: boolean
  hasOpportunity?: boolean
  opportunityType?: 'product' | 'email'
  locationQuestionState?: boolean
  experienceQuestionState?: boolean
  salaryQuestionState?: boolean
  benefitsQuestionState?: boolean
  issuesQuestionState?: boolean
  coworkerQuestionState?: boolean
  skillsQuestionState?: boolean
}

/**
 * An interface can only narrow the members it inherits, so one that gets a different type in
 * `CampaignModel` has to be listed here first. `documents` and `social_medias` are left out
 * without being declared again.
 */
type Replaced =
  | 'id'
  | 'type'
  | 'title'
  | 'target'
  | 'brand'
  | 'steps'
  | 'questions'
  | 'documents'
  | 'social_medias'
  | 'email_attachments'
  | 'coworkerPicture'
  | 'workspaces_target'
  | 'levels_target'
  | 'levels_target_index'
  | 'user_organizational_units_target'
  | 'assistants'
  | 'workspace_for_internal'

export type StepForm = Omit<MissionStep, 'id' | 'attachments'> & { id?: number; attachments?: FileAttachment[] }

/** A campaign as its form uses it. Dates are texts in the server's format. */
export interface CampaignModel extends Omit<Partial<Campaign>, Replaced>, Switches {
  id?: number
  type: CampaignType
  title: string | null
  target: TargetCode
  brand: { id: string | null }
  workspaces_target: Pick<Workspace, 'id' | 'name'>[]
  levels_target: Level[]
  levels_target_index?: string | null
  user_organizational_units_target?: OrganizationalUnit[]
  assistants?: UserRef[]
  workspace_for_internal?: Pick<Workspace, 'id' | 'name'> | null
  /**
   * Order matters: conditions name their question by its place in this list, so moving or removing
   * an entry calls for `followQuestions`.
   */
  questions?: CampaignQuestion[] | null
  steps?: StepForm[]
  socialNetworks?: NetworkChoice[]
  attachments?: FileAttachment[]
  documents_removed?: number[]
  social_medias_attachments?: FileAttachment[]
  social_medias_removed?: number[]
  email_attachments?: FileAttachment[]
  coworkerPicture?: FileAttachment | null
}
