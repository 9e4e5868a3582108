/*
 * Checks how the edits of two people to one survey are joined, and what may still change once
 * people have answered. The joining tests start from a common state, `was`, from which `own` and
 * `now` have each moved on. The later tests compare questions with and without ids.
 */
import { expect, test } from 'vitest'
import { findFixed } from '@/services/campaigns/begun'
import type { CampaignQuestion } from '@/services/campaigns/records'
import { applyChanges, findChanges } from '@/services/differences'
import { keepOwnQuestions, keepQuestions } from './joinQuestions'
import type { CampaignModel } from './records'
import { nameReferences, resolveReferences } from './references'

/**
 * The id is the title too, and the answers of 'a' get the ids 'a1' and 'a2', so expected results
 * can be written with the same call.
 */
const ask = (id: string, more: Partial<CampaignQuestion> = {}): CampaignQuestion => ({
  id,
  title: id,
  type: { type: 'radio' },
  answers: ['1', '2'].map((place) => ({ id: id + place, title: place })),
  ...more,
})
/**
 * Both places count from 0: after(1, 1) waits for the second answer of the second question.
 */
const after = (conditionQuestionIndex: number, conditionValueIndex: number) => ({
  conditional: true,
  conditionQuestionIndex,
  conditionValueIndex,
})
const model = (...questions: CampaignQuestion[]) => ({ type: 'survey', questions }) as CampaignModel

/**
 * Places shift when questions come or go, so all three states go through nameReferences before
 * they are compared or changed, and the result gets its places back at the end. `was` and `own`
 * must differ, as the changes are taken to be there.
 */
function join(was: CampaignModel, own: CampaignModel, now: CampaignModel) {
  const changes = findChanges(nameReferences(was), nameReferences(own))
  const current = nameReferences(now)
  return resolveReferences(applyChanges(current, keepOwnQuestions(changes, current)!)).questions!
}

test('two managers change different questions of one survey, and conditions follow theirs', () => {
  const was = model(ask('a'), ask('b'), ask('c', after(1, 1)))
  const own = model(ask('a'), ask('new'), ask('b', { title: 'B ?' }), ask('c', after(2, 1)))
  const now = model(ask('b'), ask('c', { ...after(0, 1), required: true }))
  const joined = join(was, own, now)
  expect(joined.map(({ id, title }) => [id, title])).toEqual([
    ['new', 'new'],
    ['b', 'B ?'],
    ['c', 'c'],
  ])
  // The awaited 'b' is at place 1 in `was`, 2 in `own` and 0 in `now`. In the joined list 'new',
  // 'b', 'c' it is at 1 again, while `required` comes from the colleague.
  expect(joined[2]).toMatchObject({ ...after(1, 1), required: true })
  // The question that it waits for is gone.
  const unconditional = model(ask('a'), ask('b'), ask('c'))
  // Here `was` plays the current state, in which 'c' waits for the 'b' that this person deletes.
  // The condition stays switched on, but points nowhere.
  expect(join(unconditional, model(ask('a'), ask('c')), was)).toMatchObject([
    ask('a'),
    ask('c', { conditional: true, conditionQuestionIndex: null, conditionValueIndex: null }),
  ])
})

test('what somebody has written in a question stays although a colleague has deleted it', () => {
  const was = model(ask('a'), ask('b'))
  const joined = join(was, model(ask('a', { title: 'Pourquoi ?' }), ask('b')), model(ask('b'), ask('c')))
  expect(joined.map(({ title }) => title)).toEqual(['Pourquoi ?', 'b', 'c'])
})

test('once people have answered, corrected words are all that changes', () => {
  const now = model(ask('a'), ask('b', after(0, 1)))
  const changed = model(ask('b', { title: 'B ?' }), ask('a', { answers: [{ id: 'a1' }] }), ask('c'))
  // The new order, the shortened answers of 'a', the added 'c' and the missing condition of 'b'
  // are all dropped; only the new title of 'b' gets through.
  expect(keepQuestions(now, changed).questions).toEqual([ask('a'), ask('b', { title: 'B ?', ...after(0, 1) })])
})

test('words of answered questions can be corrected where the server keeps no ids, too', () => {
  const unnamed = (title: string, ...answers: string[]): CampaignQuestion => ({
    title,
    type: { type: 'radio' },
    answers: answers.map((each) => ({ title: each })),
  })
  const [where, when] = [unnamed('Où ?', 'Dedans', 'Dehor'), unnamed('Quand ?', 'À midi')]
  const change = (...questions: CampaignQuestion[]) => findFixed({ questions: [where, when] }, { questions }, true)
  // Without ids, a question with one corrected title and one corrected answer still counts as the
  // same, as the rest is in its place.
  expect(change(unnamed('Où exactement ?', 'Dedans', 'Dehors'), when)).toBeUndefined()
  // These are refused: swapped questions, a removed one, swapped answers, another type, and a new
  // question in the place of an old one.
  for (const changed of [
    [when, where],
    [where],
    [unnamed('Où ?', 'Dehor', 'Dedans'), when],
    [where, { ...when, type: { type: 'text' as const } }],
    [where, { ...unnamed('Pourquoi ?', 'Par envie'), id: 'new' }],
  ])
    expect(change(...changed)).toBe('UI_QUESTIONS_ANSWERED')
})
