/*
 * Checks a live question from both sides: the participant's answer, from its first state to its
 * text, and the bars and word sizes that the presenter gets. The questions come from one small
 * builder, and the results are written out by hand so that their rounding can be followed.
 */
import { expect, it } from 'vitest'
import type { CampaignQuestion, GivenAnswer, QuestionKind } from '@/services/campaigns/records'
import { begin, getAnswer, isSubmittable, shareOut } from './answers'
import { formatNumber, getChoiceBars, getCloud, getDivisionBars, getRangeBars } from './results'

/**
 * Without an answer the member is left out altogether, as on a question that nobody has touched.
 * The last parameter is spread at the end, so it can override the rest.
 */
const question = (type: QuestionKind, answer?: GivenAnswer, more: Partial<CampaignQuestion> = {}): CampaignQuestion => {
  const answers = [{ title: 'Serre' }, { title: 'Atelier' }, { title: 'Caisse' }]
  return { title: '', type: { type }, answers, points: 10, ...(answer !== undefined && { answer }), ...more }
}

it('sends an answer as soon as there is one', () => {
  const cases: [CampaignQuestion, boolean][] = [
    [question('radio'), false],
    [question('radio', 0), true],
    [question('radio', 0, { is_answered: true }), false],
    [question('checkbox', { 0: false }), false],
    [question('checkbox', { 0: false, 2: true }), true],
    [question('text', '  '), false],
    [question('range', 0), true],
    [question('division'), false],
    [question('division', { 0: null }), false],
    [question('division', { 0: 7, 1: 4 }), false],
    [question('division', { 0: 4 }), true],
    [begin(question('division', undefined, { is_range: true })), true],
  ]
  // The question stands on both sides of the comparison, so a failure shows which case it was.
  for (const [asked, isReady] of cases) expect([asked, isSubmittable(asked)]).toEqual([asked, isReady])
  expect(shareOut(question('division', { 1: 4 })).answer).toEqual({ 0: 0, 1: 4, 2: 0 })
})

it('tells what somebody has answered', () => {
  // The checked answers are listed in the order of the question, whatever the order in which they
  // were ticked.
  const texts = [question('radio', 0), question('checkbox', { 2: true, 0: true, 1: false }), question('range', 4)]
  expect(texts.map(getAnswer)).toEqual(['Serre', 'Serre, Caisse', '4'])
})

it('draws shares, and rounds them up', () => {
  const choice = {
    total_answers: 3,
    answers: [
      { title: 'a', total_checked: 1, total: 3 },
      { total_checked: 0, total: 0 },
    ],
  }
  // 1 of 3 is 33.33 percent: the bar keeps the exact width and the label is rounded up to 34. A
  // total of 0 gives 0% and no division by 0.
  expect(getChoiceBars(choice)).toMatchObject([{ width: expect.closeTo(100 / 3), label: '34%' }, { label: '0%' }])
  const division = { total_answers: 4, answers: [{ title: 'a', total_points: 25 }] }
  // 25 points from 4 people are 6.25 on average, shown as 7. The width is taken from the exact
  // average, 62.5 percent of 10 points, and becomes 63; from the rounded one it would be 70.
  expect(getDivisionBars(division, 10)).toMatchObject([{ average: 7, width: 63, label: '63%' }])
  // Sorted as numbers, 9 comes before 10; sorted as texts it would come after.
  const range = { total_answers: 4, answers: [{ range_result: { 10: 1, 9: 3 }, total_answers: 4 }] }
  expect(getRangeBars(range)[0].map(({ title, label }) => [title, label])).toEqual([
    ['9', '75%'],
    ['10', '25%'],
  ])
  // The product is slightly above 7 in floating point, and rounding it up directly would give 8.
  expect(formatNumber((0.07 / 1) * 100)).toBe(7)
})

it('draws rare words large enough to be read', () => {
  // Out of 100 words the count is also the weight in percent. The factor grows as the largest
  // weight falls below 50, 20 and 10.
  const factorOf = (count: number) =>
    getCloud({ total_answers: 1, answers: { words: { a: count } }, total_words: 100 }).factor
  expect([60, 30, 15, 5].map(factorOf)).toEqual([2, 4, 10, 20])
})
