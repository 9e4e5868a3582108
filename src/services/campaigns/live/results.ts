import type { CampaignQuestion } from '@/services/campaigns/records'

interface AnswerResults {
  title?: string
  /** Of choices: how often it was chosen, and of how many. */
  total_checked?: number
  total?: number
  /** Of points to share out: what all have given together. */
  total_points?: number
  /** Of a scale: how many have chosen each number. */
  range_result?: Record<string, number>
  total_answers?: number
}

/** What an audience has answered to one question. */
export interface LiveQuestionResults {
  total_answers: number
  /** Of texts, how often each word occurs. */
  answers: AnswerResults[] | { words: Record<string, number> }
  total_words?: number
}

/** A question with what the presenter knows of it. */
export interface LiveQuestion extends CampaignQuestion {
  results?: LiveQuestionResults
}

/** In percent; 0 as long as there is no whole. */
export const getWidth = (part = 0, whole = 0) => (whole > 0 ? (part / whole) * 100 : 0)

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
export const getAnswers = ({ answers }: LiveQuestionResults) => (Array.isArray(answers) ? answers : [])

export const getChoiceBars = (results: LiveQuestionResults) =>
  getAnswers(results).map(({ title, total_checked, total }) => toBar(title, getWidth(total_checked, total)))

/** The points that an answer has got on average, and their share of all there were to give. */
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

/** Words with their weights, and how much larger than its weight each is drawn. */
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
export const getCloudColor = (place: number) =>
  cloudColors.find(([divisor]) => Math.round(place) % divisor === 0)?.[1] ?? '#fff'
