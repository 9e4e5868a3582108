import { count, list, mapById, number, shape, text, type Shape } from '@/core/answerShapes'
import type { CampaignQuestion } from '@/services/campaigns/records'

interface AnswerResults {
  title?: string
  /** For choices: how often this answer was chosen, and the number of all choices. */
  total_checked?: number
  total?: number
  /** For points to share out: the sum that all participants gave. */
  total_points?: number
  /** For a scale: how many participants chose each number. */
  range_result?: Record<string, number>
  total_answers?: number
}

/** What an audience has answered to one question. */
export interface LiveQuestionResults {
  total_answers: number
  /** For texts: how often each word occurs. */
  answers: AnswerResults[] | { words: Record<string, number> }
  total_words?: number
  /** Anonymous answers that are only counted, as they are too few to hide who has chosen what. */
  waiting?: number
}

const answersShape = list(
  shape<AnswerResults>({
    title: text,
    total_checked: number,
    total: number,
    total_points: number,
    range_result: mapById(number),
    total_answers: number,
  }),
)
const wordsShape = shape<{ words: Record<string, number> }>({ words: mapById(number) })

export const liveResultsShape = shape<LiveQuestionResults>({
  total_answers: count,
  answers: {
    read: (answers) => (Object.hasOwn(answers as object, 'words') ? wordsShape : answersShape).read(answers),
  } as Shape<LiveQuestionResults['answers']>,
  total_words: number,
  waiting: number,
})

/** A question with its results, as the presenter sees it. */
export interface LiveQuestion extends CampaignQuestion {
  results?: LiveQuestionResults
}

/** A share in percent; 0 while the whole is 0. */
const getWidth = (part = 0, whole = 0) => (whole > 0 ? (part / whole) * 100 : 0)

/** Rounds up, except for the tiny error of a floating-point sum: 30.0000000000004 is 30. */
export const formatNumber = (number: number) => Math.ceil(Number(number.toFixed(6)))

export interface ResultBar {
  title: string
  width: number
  label: string
}

const toBar = (title = '', width: number, shown = width): ResultBar => {
  return { title, width: shown, label: `${formatNumber(width)}%` }
}
const getAnswers = ({ answers }: LiveQuestionResults) => (Array.isArray(answers) ? answers : [])

export const getChoiceBars = (results: LiveQuestionResults) =>
  getAnswers(results).map(({ title, total_checked, total }) => toBar(title, getWidth(total_checked, total)))

/** The average points of each answer, and their share of all points. */
export function getDivisionBars(results: LiveQuestionResults, points = 0) {
  return getAnswers(results).map(({ title, total_points = 0 }) => {
    const average = results.total_answers > 0 ? total_points / results.total_answers : 0
    const width = getWidth(average, points)
    return { ...toBar(title, width, formatNumber(width)), average: formatNumber(average) }
  })
}

/** One bar for each number that somebody has chosen. */
export const getRangeBars = (results: LiveQuestionResults) =>
  getAnswers(results).map(({ range_result = {}, total_answers }) =>
    Object.entries(range_result)
      .sort(([one], [other]) => Number(one) - Number(other))
      .map(([value, count]) => toBar(value, getWidth(count, total_answers))),
  )

/** The words with their weights and the size in which each is drawn. */
export function getCloud({ answers, total_words = 0 }: LiveQuestionResults) {
  const words = Array.isArray(answers) ? {} : (answers?.words ?? {})
  const list = Object.entries(words).map(([word, count]): [string, number] => [word, getWidth(count, total_words)])
  const largest = Math.max(0, ...list.map(([, weight]) => weight))
  const factor = largest >= 50 ? 2 : largest >= 20 ? 4 : largest >= 10 ? 10 : 20
  return { list, factor }
}

const cloudColors: [divisor: number, color: string][] = [
  [3, '#11012D'],
  [5, '#041c6f'],
  [4, '#101c46'],
  [2, '#E63312'],
]
export const getCloudColor = (index: number) =>
  cloudColors.find(([divisor]) => Math.round(index) % divisor === 0)?.[1] ?? '#fff'
