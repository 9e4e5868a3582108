/*
 * Supplies the choices of the campaign forms and the blank entries for their lists. Kinds of
 * inputs and questions are kept as tables from kind to text key, from which both the choices and
 * the types of new entries are made. New questions, answers and inputs get an id at once, while
 * steps and their answers get none.
 */
import { t } from '@/core/translations/translate'
import type {
  CampaignFormInput,
  CampaignQuestion,
  InputKind,
  QuestionAnswer,
  QuestionKind,
} from '@/services/campaigns/records'
import { createId } from '@/services/campaigns/survey/sameQuestions'
import type { NetworkChoice, StepForm } from './records'

/** What the forms offer, and what a new entry of their lists looks like; each call gives texts and entries anew. */

const contractKeys = ['CDI', 'CDD', 'INTERNSHIP', 'PARTTIME', 'TEMPWORK', 'INDEPENDENT']
export const getContracts = () => contractKeys.map((key) => t(`QV_CREATE_CAMPAIGN_RECRUITING_CONTRACT_${key}`))

/**
 * One year has a text of its own; the others share one that takes the number.
 */
export const getExperiences = () => [
  t('QV_CREATE_CAMPAIGN_RECRUITING_ONE_YEAR'),
  ...[2, 3, 5, 10].map((years) => t('QV_CREATE_CAMPAIGN_RECRUITING_X_YEAR', { years })),
]

/**
 * The order here is the order in which the kinds are offered. The type demands a key for each
 * kind, so a new kind can't be forgotten.
 */
const inputKeys: Record<InputKind, string> = {
  text: 'SIMPLE_TEXT',
  long_text: 'LONG_TEXT',
  email: 'EMAIL',
  postal_code: 'POSTAL_CODE',
  phone_number: 'PHONE_NUMBER',
  select: 'SELECT',
  hidden: 'HIDDEN',
}
const toInputType = (type: InputKind) => ({ type, label: t(`QV_CREATE_CAMPAIGN_PRODUCT_FORM_OPTS_${inputKeys[type]}`) })
export const getInputTypes = () => (Object.keys(inputKeys) as InputKind[]).map(toInputType)

/**
 * Only the common start of the keys is left out, so 'file' and 'free_text' can use texts of the
 * product form.
 */
const questionKeys: Record<QuestionKind, string> = {
  checkbox: 'SURVEY_QUIZZ_OPTS_CHECKBOX',
  radio: 'SURVEY_QUIZZ_OPTS_RADIO',
  text: 'SURVEY_QUIZZ_OPTS_TEXT',
  long_text: 'SURVEY_QUIZZ_OPTS_LONG_TEXT',
  range: 'SURVEY_QUIZZ_OPTS_RANGE',
  division: 'SURVEY_QUIZZ_OPTS_DIVISION',
  file: 'PRODUCT_FORM_OPTS_FILE',
  free_text: 'PRODUCT_FORM_OPTS_FREE_TEXT',
}
const toQuestionType = (type: QuestionKind) => ({ type, label: t(`QV_CREATE_CAMPAIGN_${questionKeys[type]}`) })
/** Whether a question of this kind can be asked live. */
export const isLiveKind = (type?: QuestionKind) => type !== 'file' && type !== 'free_text'
/**
 * For an event, 'file' and 'free_text' are left out, which leaves six of the eight kinds.
 */
export const getQuestionTypes = (isEvent?: boolean) =>
  (Object.keys(questionKeys) as QuestionKind[]).filter((type) => !isEvent || isLiveKind(type)).map(toQuestionType)

export const newAnswer = (title = ''): QuestionAnswer => ({ id: createId(), title })
/**
 * `correct` is the place of the right answer, counted from 0: at first the only one there is.
 */
export const newQuizQuestion = (): CampaignQuestion => ({
  id: createId(),
  title: '',
  correct: 0,
  answer: null,
  answers: [newAnswer()],
})
/**
 * The type is the whole choice with its label, as getInputTypes gives it, not just the name of the
 * kind.
 */
export const newFormInput = (label = '', type: InputKind = 'text'): CampaignFormInput => ({
  id: createId(),
  label,
  type: toInputType(type),
  value: null,
})
export const newSurveyQuestion = (): CampaignQuestion => ({
  id: createId(),
  title: '',
  type: toQuestionType('checkbox'),
  answer: null,
  answers: [newAnswer()],
})
/** The texts of its actions are fixed, not translated. */
export const newStep = (): StepForm => ({
  title: '',
  description: '',
  allowCommentSystem: false,
  canAddFileToStep: true,
  mandatoryFile: false,
  answer: null,
  answers: [{ title: 'Fait' }, { title: 'Pas concerné' }, { title: 'Autre proposition' }],
})

/**
 * The keys are the names that are stored, the values those that people see.
 */
const networks = { facebook: 'Facebook', twitter: 'X (ex-Twitter)', linkedin: 'LinkedIn' }
/**
 * All networks come back, whatever was chosen: ['twitter'] gives three entries with the second one
 * checked. Names that aren't in the table are ignored.
 */
export const getNetworkChoices = (chosen: string[] = []): NetworkChoice[] =>
  Object.entries(networks).map(([name, label]) => ({
    name: name as NetworkChoice['name'],
    label,
    checked: chosen.includes(name),
  }))

/** Six digits that people type to join an event. */
export const drawParticipationCode = () => 111111 + Math.floor(Math.random() * (999999 - 111111))
