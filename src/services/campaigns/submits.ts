import { listIfSent, shape, text } from '@/core/answerShapes'
import {
  earnedShape,
  type Campaign,
  type CampaignAnswerFile,
  type CampaignFormInput,
  type CampaignQuestion,
  type Earned,
} from './records'

/** The campaign with its form filled in for an acquaintance. */
export interface ProductLead extends Campaign {
  form: CampaignFormInput[]
}

interface ProductMail {
  id: number
  /** HTML */
  message: string
  subject: string
}

export interface ProductEmails extends ProductMail {
  emails: string[]
}

export interface ProductCoupon extends ProductMail {
  email: string
  firstname: string | null
  lastname: string | null
  city: string | null
  postalCode: string | null
}

export interface EmailsAnswer extends Earned {
  /** Addresses whose owners refuse e-mails. */
  emailsBlacklisted?: string[]
  /** Addresses to which nothing could be sent. */
  emailsBlocked?: string[]
}

export const emailsAnswerShape = shape<EmailsAnswer>(
  { emailsBlacklisted: listIfSent(text), emailsBlocked: listIfSent(text) },
  earnedShape,
)

export type Relation = 'family' | 'friend' | 'work' | 'other'

/** Somebody whom a colleague refers for a job. */
export interface Candidate {
  first_name: string | null
  last_name: string | null
  email: string | null
  phone: string | null
  image: null
  relation: Relation | null
  /** "-1" until one is chosen. */
  zone: string
  informations: string | null
  linkedin: string | null
  files: CampaignAnswerFile[]
  region?: string
  city?: string
  jobs?: string
  /** By the position of the campaign's own question. */
  custom_inputs?: Record<string, { label: string; options?: string[]; value?: string }>
}

export interface Application extends Candidate {
  recruitmentCampaignId: number
}

/** The campaign with its questions answered. */
export interface SurveyAnswers extends Campaign {
  questions: CampaignQuestion[]
}

/** An earlier submission for the same person. */
export interface Duplicate {
  email: string
}

export const duplicateShape = shape<Duplicate>({ email: text })
