import { count, flag, id, listIfSent, maybe, number, person, shape, text } from '@/core/answerShapes'
import type { UserRef } from '@/core/user/records'
import { fileShape, videoFileShape, type FileAttachment } from '@/services/files/attachment/records'
import { commentShape, type Comment } from '@/services/posts/comments/records'

/** Of a realization, or of one of its steps. */
export type MissionStatus = 'WAITING_FOR_REVIEW' | 'UPDATED' | 'TO_BE_IMPROVED' | 'VALIDATED' | 'TIMEOUT'
export type Verdict = 'VALIDATED' | 'TO_BE_IMPROVED'

export interface HistoryEntry {
  status?: MissionStatus | ''
  created_at?: string
}

/** A record that has a status once it has a history. */
export interface WithStatus {
  last_history?: HistoryEntry | null
}

/** A file that somebody sends with a step. */
export interface AnswerFile extends FileAttachment {
  /** The file is part of the mission's step, so it can't be removed. */
  step_attachment?: boolean
}

const answerFileShape = shape<AnswerFile>({ step_attachment: flag }, fileShape)

/** One step of a mission, and what the store has answered to it. */
export interface MissionStep extends WithStatus {
  id: number
  title: string
  /** HTML */
  description?: string | null
  /** Without answers, the step only asks for files. */
  answers?: { title: string }[]
  attachments?: FileAttachment[]
  /** Older missions have only this one file. */
  attachment?: FileAttachment | null
  canAddFileToStep?: boolean
  mandatoryFile?: boolean
  allowCommentSystem?: boolean
  /** The only extensions accepted, each with its dot. */
  selectedExtensions?: string[]

  /** The position of the chosen answer. */
  answer?: number | null
  answer_files?: AnswerFile[]
  comment?: string | null
  comments?: Comment[]
  /** The person who has answered; missing until somebody has. */
  user?: UserRef | null
  file?: FileAttachment | null

  /** Members that only the client uses: what is being written. */
  showCommentTextarea?: boolean
  feedback?: string
  showFeedbackTextarea?: boolean
}

const missionStepShape = shape<MissionStep>({
  id,
  title: text,
  answers: listIfSent(shape({ title: text })),
  attachments: listIfSent(fileShape),
  attachment: fileShape,
  mandatoryFile: flag,
  selectedExtensions: listIfSent(text),
  answer: number,
  answer_files: listIfSent(answerFileShape),
  comments: listIfSent(commentShape),
  user: maybe(person),
  file: fileShape,
})

/** A task for a store or a team, and what it has done so far. */
export interface Mission extends WithStatus {
  id: number
  title: string
  /** HTML */
  text?: string | null
  documents?: FileAttachment[]
  steps?: MissionStep[]
  /** The store that carries out the mission; missing when the reader has none. */
  submit_level?: { id: number; name: string } | null
  comments?: Comment[]
  /** The last dates for submitting and for correcting. */
  end_at?: string | null
  closed_at?: string | null

  /** Members that only the client uses: the comment being written. */
  feedback?: string
  showFeedbackTextarea?: boolean
}

export const missionShape = shape<Mission>({
  id,
  title: text,
  documents: listIfSent(fileShape),
  steps: listIfSent(missionStepShape),
  submit_level: shape({ id, name: text }),
  comments: listIfSent(commentShape),
})

/** A row of the reviewer's inbox. */
export interface MissionRealization {
  missionId: number
  levelId: number
  /** The names of the mission and of the store. */
  title: string
  name: string
  status: MissionStatus
}

export type FullRealization = { realizations?: Record<string, Record<string, Mission>> }

export interface MissionStepSubmit {
  missionId: number
  stepIndex: number
  userLevelId: number
  answer: number | null
  file?: FileAttachment | null
  answer_files: AnswerFile[]
  removed_files?: number[]
  comment: string | null
}

export interface MissionStepReply {
  mission_campaign_submit: {
    answer?: number | null
    attachment?: FileAttachment | null
    comments?: Comment[]
    user?: UserRef | null
    attachments?: AnswerFile[]
  }
  last_history?: HistoryEntry | null
}

export const stepReplyShape = shape<MissionStepReply>({
  mission_campaign_submit: shape({
    answer: number,
    attachment: fileShape,
    comments: listIfSent(commentShape),
    user: maybe(person),
    attachments: listIfSent(answerFileShape),
  }),
})

export interface StepVerdict {
  missionId: number
  stepIndex: number
  submitLevelId: number
  status: Verdict
}

export interface RealizationVerdict {
  missionId: number
  levelId: number
  nextStatus: Verdict
}

interface FilterMission {
  id: number
  title: string
}

export const filterMissionShape = shape<FilterMission>({ id, title: text })
export interface FilterLevel {
  id: number
  name: string
}

export const filterLevelShape = shape<FilterLevel>({ id, name: text })

type Counted = 'empty' | 'total_sent' | 'waiting_for_review' | 'to_be_improved' | 'validated' | 'timeout'

/** How many stores are in which state of a mission. */
export type MissionRealizationCounts = {
  id: number
  name: string
  count_total_realizations: number
  levels_who_not_sent_any_realization?: string[]
  levels_who_sent_realizations?: string[]
} & Record<`${'count' | 'percent'}_${Counted}_realizations`, number>

export interface ReviewerStatistics {
  count_reviewed_realizations?: number
  count_waiting_for_review_realizations?: number
  realizations_counts_filtered_by_mission?: Record<string, MissionRealizationCounts> | MissionRealizationCounts[]
}

export const reviewerStatisticsShape = shape<ReviewerStatistics>({
  count_reviewed_realizations: number,
  count_waiting_for_review_realizations: number,
})

/** A visit report ("post") or a realization. */
export interface StoreActivityItem {
  id: number
  type: string
  created_at: string
  status?: string
  owner?: string
  campaign_mission_id?: number
  campaign_mission_title?: string
  level_id?: number
}

const storeActivityItemShape = shape<StoreActivityItem>({ id })

export interface StoreLevelDetail {
  items?: StoreActivityItem[]
  compliance_forms_last_one?: string
}

export const storeLevelDetailShape = shape<StoreLevelDetail>({ items: listIfSent(storeActivityItemShape) })

export interface StoreStatistics extends StoreLevelDetail {
  level_id: number
  level_name: string
  /** The period that these figures cover. */
  start_date: string
  end_date: string
  total_missions: number
  participation_percent: number
  validation_percent: number
  sent_average: number
  compliance_forms_count: number
  compliance_forms_ok_count?: number
  compliance_forms_percent?: number
}

export const storeStatisticsShape = shape<StoreStatistics>(
  {
    total_missions: count,
    participation_percent: count,
    validation_percent: count,
    sent_average: count,
    compliance_forms_count: count,
    compliance_forms_ok_count: number,
    compliance_forms_percent: number,
  },
  storeLevelDetailShape,
)

export interface PhotoLibraryItem {
  attachment: FileAttachment & {
    campaign_mission_submit?: {
      level?: { name: string }
      user?: { first_name?: string; last_name?: string }
    }
  }
  mission_name: string
  step?: { title: string }
}

const photoLibraryItemShape = shape<PhotoLibraryItem>({
  attachment: shape({
    name: text,
    read_only: flag,
    thumbnail: flag,
    full_width: flag,
    video: shape({ state: number, streaming_playlists: listIfSent(shape({ files: listIfSent(videoFileShape) })) }),
    campaign_mission_submit: shape({ level: shape({ name: text }) }),
  }),
  step: shape({ title: text }),
})

interface PhotoLibraryPage {
  library?: PhotoLibraryItem[]
  total_pages?: number
}

export const photoLibraryPageShape = shape<PhotoLibraryPage>({
  library: listIfSent(photoLibraryItemShape),
  total_pages: number,
})

export interface PhotoLibraryFilters {
  missions?: (FilterMission & { created_at: string; steps?: { title: string }[] })[]
  realizationsLevels?: FilterLevel[]
}

export const photoLibraryFiltersShape = shape<PhotoLibraryFilters>({
  missions: listIfSent(shape({ id, title: text, created_at: text, steps: listIfSent(shape({ title: text })) })),
  realizationsLevels: listIfSent(filterLevelShape),
})
