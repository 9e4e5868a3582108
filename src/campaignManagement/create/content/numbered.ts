import { t } from '@/core/translations/translate'
import { getQuestionNumber } from '@/services/campaignManagement/create/questions'
import type { CampaignQuestion } from '@/services/campaigns/records'

/** "Question n°2": what stands at that place of a list, counted from 1. */
export const numbered = (key: string, number: number) => t('UI_NUMBERED', { name: t(key), number })

export const nameOfQuestion = (questions: CampaignQuestion[], index: number) =>
  questions[index]?.type?.type === 'free_text'
    ? t('UI_FREE_TEXT')
    : numbered('SURVEY_QUESTION', getQuestionNumber(questions, index))
