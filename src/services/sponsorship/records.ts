import { flag, id, listIfSent, mapById, maybe, number, person, shape, text } from '@/core/answerShapes'
import type { UserRef } from '@/core/user/records'

/** A stored file as it appears in programmes. */
export interface ProgramFile {
  custom_name: string
  hard_name: string
}

export type ContactOption = 'agency' | 'vumo' | 'other_agency'

/** The look of the page on which a recommended person accepts. */
export interface LandingTemplate {
  background_color?: string
  header_color?: string
  background_form_color?: string
  form_title_color?: string
  form_color?: string
  form_sponsor_field_color?: string
  background_text?: string
  contact_color?: string
  background_text_over_dl_image?: string
  text_color_over_dl_image?: string
  button_form_color?: string
  button_color_cta?: string
  header_landing?: string
  header_sub_title_landing?: string
  paragraph?: string
  catch_title?: string
  catch_phrase?: string
  contact_title?: string
  rgpd_phrase?: string
  logo?: ProgramFile | '' | null
  background_image?: ProgramFile | '' | null
  download_image?: ProgramFile | '' | null
}

/** A programme for which clients can recommend somebody. */
export interface SponsorshipProgram {
  id?: number
  position?: number
  label?: string
  /** The name that clients see. */
  label_public?: string
  icon?: { name: string; value: string } | null
  email_from_name?: string
  sms_content?: string
  email_content?: string
  options?: Partial<Record<ContactOption, boolean>>
  enabled?: boolean
  /** Recommended people who don't refuse in time count as having accepted. */
  is_acceptation_implicit?: boolean
  /** In hours. */
  acceptation_delay?: number | null
  program_file?: ProgramFile | null
  template?: LandingTemplate
}

export const sponsorshipProgramShape = shape<SponsorshipProgram>({
  position: number,
  icon: shape({ name: text }),
  enabled: flag,
  acceptation_delay: number,
})

/** The form in which an advisor enters a recommendation. */
export interface Recommendation {
  sponsor_gender: string | null
  sponsor_lastname: string | null
  sponsor_firstname: string | null
  sponsor_email: string | null
  sponsor_identifier: string | null
  sponsored_gender: string | null
  sponsored_lastname: string | null
  sponsored_firstname: string | null
  /** A mobile number or an e-mail address. */
  sponsored_contact: string | null
  program: string | null
}

export type Gender = 1 | 2

/**
 * A recommendation: a client (the sponsor) has recommended somebody (the sponsored person) to their advisor (the
 * owner).
 */
export interface SponsoredClient {
  sponsor_firstname?: string
  sponsor_lastname?: string
  sponsored_gender?: Gender | null
  sponsored_firstname?: string
  sponsored_lastname?: string
  sponsored_phone?: string | null
  sponsored_email?: string | null
  /** The person didn't refuse in time. */
  has_accepted_implicitly?: boolean
  owner?: UserRef
  sponsorship_client_program?: SponsorshipProgram
}

export const sponsoredClientShape = shape<SponsoredClient>({
  sponsored_gender: number,
  owner: maybe(person),
  sponsorship_client_program: sponsorshipProgramShape,
})

/** "accepted" also includes people who didn't refuse in time. */
export const clientStatus = { open: 2, accepted: 3, refused: 4, expired: 5 } as const

/** The recommendation as the recommended person sees it, without an account. */
export interface PublicClient extends Omit<SponsoredClient, 'owner'> {
  id: string | number
  status?: number
  /** The recommendation doesn't exist, or no longer. */
  error?: boolean
  sponsor_gender?: Gender | null
  owner_lastname?: string
  owner_firstname?: string
  owner_agency?: string
  /** The address for refusing. */
  delete_link?: string
  option_selected?: ContactOption | null
  rgpdChecked?: boolean
}

export const publicClientShape = shape<PublicClient>({
  status: number,
  error: flag,
  sponsor_gender: number,
  rgpdChecked: flag,
})

export interface SponsorshipLeadNote {
  content: string
  created_at: string
  owner: UserRef
}

export const sponsorshipLeadNoteShape = shape<SponsorshipLeadNote>({ content: text, owner: person })

/** An advisor's contact with a recommended person who has accepted. */
export interface SponsorshipLead {
  id: number
  status: number
  owner?: UserRef
  is_read?: boolean
  created_at: string
  re_contact_at?: string | null
  notes?: SponsorshipLeadNote[]
  sponsorship_client?: SponsoredClient
}

export const sponsorshipLeadShape = shape<SponsorshipLead>({
  id,
  status: number,
  owner: maybe(person),
  notes: listIfSent(sponsorshipLeadNoteShape),
  sponsorship_client: sponsoredClientShape,
})

/** The figures of the signed-in advisor. */
export interface SponsorshipStats {
  new?: number
  in_progress?: number
  lost?: number
  won?: number
  sponsorship_client_count?: number
  sponsorship_client_to_be_send_count?: number
  sponsorship_client_in_progress_count?: number
  sponsorship_client_rejected_count?: number
  sponsorship_client_expired_count?: number
}

export const sponsorshipStatsShape = shape<SponsorshipStats>({
  new: number,
  in_progress: number,
  lost: number,
  won: number,
  sponsorship_client_count: number,
  sponsorship_client_to_be_send_count: number,
  sponsorship_client_in_progress_count: number,
  sponsorship_client_rejected_count: number,
  sponsorship_client_expired_count: number,
})

type ByProgram = Record<string, number>

/** The figures of a sector, an agency or an advisor. Each number is also divided by programme. */
export interface SponsorshipMetricsRow {
  name: string
  levelId?: number
  numberLeads?: number
  programs?: ByProgram
  numberLeadsOpen?: number
  programsOpened?: ByProgram
  numberLeadsAccepted?: number
  programsAccepted?: ByProgram
  leadNew?: number
  leadProgramsNew?: ByProgram
  leadInProgress?: number
  leadProgramsInProgress?: ByProgram
  leadNeedsNews?: number
  leadProgramsNeedsNews?: ByProgram
  leadLost?: number
  leadProgramsLost?: ByProgram
  leadWon?: number
  leadProgramsWon?: ByProgram
}

const sponsorshipMetricsRowShape = shape<SponsorshipMetricsRow>({
  name: text,
  numberLeads: number,
  programs: maybe(mapById(number)),
  numberLeadsOpen: number,
  programsOpened: maybe(mapById(number)),
  numberLeadsAccepted: number,
  programsAccepted: maybe(mapById(number)),
  leadNew: number,
  leadProgramsNew: maybe(mapById(number)),
  leadInProgress: number,
  leadProgramsInProgress: maybe(mapById(number)),
  leadNeedsNews: number,
  leadProgramsNeedsNews: maybe(mapById(number)),
  leadLost: number,
  leadProgramsLost: maybe(mapById(number)),
  leadWon: number,
  leadProgramsWon: maybe(mapById(number)),
})

export interface SponsorshipMetricsAnswer {
  results?: SponsorshipMetricsRow[]
  /** The sector or agency to which the rows belong. */
  parentLevel?: { name: string } | null
}

export const sponsorshipMetricsAnswerShape = shape<SponsorshipMetricsAnswer>({
  results: listIfSent(sponsorshipMetricsRowShape),
  parentLevel: shape({ name: text }),
})

export interface SponsorshipMetricsQuery {
  period?: string | null
  startDate?: string | null
  endDate?: string | null
  levelId?: number | null
}
