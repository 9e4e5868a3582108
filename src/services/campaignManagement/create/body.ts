import { beyond } from '@/core/sending/beyond'
import { toMoment } from '@/core/moments'
import { toBody } from '@/services/campaigns/body'
import type { Campaign, CampaignFilter, CampaignQuestion } from '@/services/campaigns/records'
import { createId } from '@/services/campaigns/survey/sameQuestions'
import type { FileAttachment } from '@/services/files/attachment/records'
import { dropVainCondition } from './questions'
import type { CampaignModel, Switches } from './records'

/** How a campaign is saved: as a draft, started now, or started at its dates. */
export type Saving = 'draft' | 'launch' | 'save'

const switches: Record<keyof Switches, true> = {
  hasSchedule: true,
  startNow: true,
  noPoints: true,
  forceDefaultRewardValues: true,
  hasDistinguishReward: true,
  show_customize_notification_text: true,
  levelsInTextarea: true,
  levelsInTextareaValue: true,
  noQuizz: true,
  hasOpportunity: true,
  opportunityType: true,
  locationQuestionState: true,
  experienceQuestionState: true,
  salaryQuestionState: true,
  benefitsQuestionState: true,
  issuesQuestionState: true,
  coworkerQuestionState: true,
  skillsQuestionState: true,
}

/** Campaigns from before there were ids get them when they are saved. Those that the server has given are numbers. */
const withId = <Entry extends { id?: number | string }>({ id, ...entry }: Entry) => ({
  ...entry,
  ...(Number(id) ? { id } : beyond({ id: id ?? createId() })),
})
const withIds = (questions: CampaignQuestion[]) =>
  questions.map((question) => ({ ...withId(question), answers: question.answers?.map(withId) }))

const isStored = ({ id }: FileAttachment) => Boolean(id)
const isNew = (file: FileAttachment) => !isStored(file)

/** The campaign as it is sent. The form's own record isn't changed, so that it can be sent again. */
export function toCampaignBody(model: CampaignModel, saving: Saving) {
  const sent = Object.fromEntries(Object.entries(model).filter(([name]) => !(name in switches))) as CampaignModel
  const { id, type, attachments = [], social_medias_attachments: medias = [] } = model
  // A colleague may have launched it meanwhile: then it is no draft any more.
  const isDraft = saving === 'draft' && (model.status ?? 1) === 1
  const hasDates = model.hasSchedule && !isDraft
  return toBody({
    ...sent,
    attachments: attachments.filter((file) => !id || isNew(file)),
    ...(type === 'social' && { social_medias_attachments: medias.filter((file) => !id || isNew(file)) }),
    ...(id && { documents: attachments.filter(isStored), social_medias: medias.filter(isStored) }),
    startDate: hasDates ? model.startDate : null,
    endDate: hasDates ? model.endDate : null,
    ...(type === 'mission' && { closingDate: (hasDates && model.closingDate) || null }),
    ...(type === 'product' && {
      questions: model.noQuizz ? null : withIds(model.questions ?? []),
      form: model.form?.map(withId),
    }),
    ...(type === 'survey' && {
      questions: withIds(model.questions ?? []).map((question, index, all) => ({
        // Whoever prepares a draft may go on with what is half chosen.
        ...(isDraft && question.conditional ? question : dropVainCondition(question, all)),
        index,
      })),
    }),
    ...(saving === 'launch' && { status: 2 }),
    notificationText: model.show_customize_notification_text ? model.notificationText : '',
  } as unknown as Campaign)
}

type Standing = Partial<Pick<Campaign, 'status' | 'startDate' | 'closingDate'>>

/** The list in which the campaign appears once it is saved. */
export function getListOf({ status, startDate, closingDate }: Standing): CampaignFilter {
  const isPast = (date?: string | null) => Boolean(date) && !toMoment(date).isAfter(toMoment())
  if (status === 3) return isPast(closingDate) ? 'expired' : 'closed'
  if (status === 2 || isPast(startDate)) return 'running'
  return startDate ? 'coming' : 'draft'
}
