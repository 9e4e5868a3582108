/*
 * Checks how a survey's answers are started, hidden, counted, sent and found again after its
 * questions have changed. Questions come from two small builders, and the functions under test are
 * called on them directly, without a server or a component. Several cases depend on the order of
 * their steps: givePoints and forgetHidden change the question objects in place, so later
 * expectations build on earlier calls.
 */
import { expect, it } from 'vitest'
import { t } from '@/core/translations/translate'
import { questionShape, type Campaign, type CampaignQuestion, type QuestionKind } from '@/services/campaigns/records'
import { areSameQuestions } from './sameQuestions'
import {
  findMissingAnswer,
  forgetHidden,
  getMiddle,
  getQuestionNumber,
  getGiven,
  getQuestionsFullyConditional,
  givePoints,
  startAnswers,
  toSurveyAnswers,
} from './survey'

/**
 * The kind doubles as the title, so questions without ids can still be matched by their words, as
 * "radio" is further down.
 */
const question = (kind: QuestionKind, more: Partial<CampaignQuestion> = {}): CampaignQuestion => ({
  title: kind,
  type: { type: kind },
  ...more,
})
/**
 * Makes a question depend on an earlier one. Both numbers count from 0: after(1, 1) needs the
 * second answer of the second question.
 */
const after = (conditionQuestionIndex: number, conditionValueIndex: number) => ({
  conditional: true,
  conditionQuestionIndex,
  conditionValueIndex,
})

it('shows what an earlier answer calls for, and forgets the answers of what it hides', () => {
  // A chain: the text depends on the checkbox, which itself depends on the radio.
  const questions = [
    question('free_text'),
    question('radio', { answer: 1 }),
    question('checkbox', { ...after(1, 1), answer: { 0: true } }),
    question('text', { ...after(2, 0), answer: 'oui' }),
    question('range'),
  ]
  // Not a pure reading: each call also deletes the answers of what is hidden at that moment, which
  // the last step below relies on.
  const getNumbers = () => {
    const shown = getQuestionsFullyConditional(questions)
    forgetHidden(questions, shown)
    return shown.map((each) => getQuestionNumber(each, shown))
  }
  // A free_text is left out of the count, so indexOf gives -1 and its number is 0.
  expect(getNumbers()).toEqual([0, 1, 2, 3, 4])
  questions[1].answer = 0
  // With the radio at 0 the checkbox vanishes, and the text with it, though its own condition
  // still names a ticked box. Left are the free_text, the radio and the range.
  expect(getNumbers()).toEqual([0, 1, 2])
  questions[1].answer = 1
  // The checkbox is back but its tick was deleted, so the text that depends on it stays hidden:
  // four questions instead of five.
  expect(getNumbers()).toEqual([0, 1, 2, 3])
  expect(questions[2].answer).toBeUndefined()
  // A condition on a removed question doesn't hide anything.
  expect(getQuestionsFullyConditional([question('text', after(7, 0))])).toHaveLength(1)
})

// Each row holds the expected result, the kind and the rest of the question. The radio with answer
// 0 guards against taking the first choice for no answer, and boxes that are all false count as
// unanswered.
it.each<[string | false, QuestionKind, Partial<CampaignQuestion>]>([
  ['UI_MAKE_CHOICE', 'radio', {}],
  [false, 'radio', { answer: 0 }],
  ['UI_MAKE_CHOICE', 'checkbox', { answer: { 0: false, 1: false } }],
  ['UI_FILL_IN', 'text', { answer: '  ' }],
  ['UI_ADD_FILE_FIRST', 'file', { files: [] }],
  [t('UI_SHARE_OUT_X_POINTS', { points: 10 }), 'division', { points: 10, answer: { 0: 5, 1: 3 } }],
  [false, 'division', { points: 10, answer: { 0: 5, 1: 5 } }],
  [false, 'free_text', {}],
])('%s is missing in a required %s with %o', (missing, kind, more) => {
  expect(findMissingAnswer(question(kind, { required: true, ...more }))).toBe(missing)
  // Without "required" the same rows lack nothing. Even 5 + 3 of 10 points passes, since only a
  // surplus is reported then.
  expect(findMissingAnswer(question(kind, more))).toBe(false)
})

it('shares out no more than there is with sliders, and tells a surplus of numbers', () => {
  const sliders = question('division', { points: 10, is_range: true })
  givePoints(sliders, 0, 7)
  // The first slider holds 7 of 10, so 6 is cut down to the 3 that are left.
  givePoints(sliders, 1, 6)
  expect(sliders).toMatchObject({ answer: { 0: 7, 1: 3 }, remaining_points: 0 })
  const numbers = question('division', { points: 10, answer: { 0: 5, 1: 3 } })
  // Typed numbers aren't capped: 5 + 3 + 4 = 12, which is 2 more than the 10 there are.
  givePoints(numbers, 2, 4)
  expect(numbers.remaining_points).toBe(-2)
  // The question isn't required, yet a surplus is reported all the same.
  expect(findMissingAnswer(numbers)).toBe(t('UI_SHARE_OUT_X_POINTS', { points: 10 }))
  // A negative number becomes 0, which leaves 10 - 5 - 3 = 2.
  givePoints(numbers, 2, -2)
  expect(numbers).toMatchObject({ answer: { 2: 0 }, remaining_points: 2 })
})

it('begins a scale in its middle', () => {
  // The limits arrive as strings and are turned into numbers first: 1 + round(9 / 2) = 1 + 5 = 6.
  expect(getMiddle(question('range', { answers: [{ min: '1', max: '10' }] }))).toBe(6)
})

it('sends the words of another answer in its place, and leaves the campaign as it is', () => {
  // otherIndex counts from 1 and answer from 0, so otherIndex 3 and answer 2 both mean "Autre".
  const answers = ['a', 'b', 'Autre'].map((title) => ({ title }))
  const campaign = { id: 3, anonymous: true, questions: [question('radio', { answers, otherIndex: 3 })] } as Campaign
  const given = startAnswers(campaign.questions!, [{ title: 'radio', answer: 2, otherIndexValue: ' Un thé ' }])
  const sent = toSurveyAnswers(campaign, given, true)
  expect(sent).toMatchObject({ id: 3, answer_anonymously: true })
  expect(sent.questions[0]).toMatchObject({
    answer: 2,
    otherIndexValue: 'Un thé',
    answers: [{}, {}, { title: 'Un thé' }],
  })
  // Holds because startAnswers copies the questions and toSent builds new answers instead of
  // renaming the old ones.
  expect(campaign.questions![0].answers![2].title).toBe('Autre')
  // When the answers are changed later, the "other" answer has its usual name again.
  const [again] = startAnswers(campaign.questions!, sent.questions)
  // The answers come from the campaign's question, and the choice is found by otherIndex, since
  // "Un thé" matches no title there.
  expect(again).toMatchObject({ answer: 2, otherIndexValue: 'Un thé', answers })
  // An answer of a draft is dropped if its question was replaced.
  expect(startAnswers(campaign.questions!, [{ title: 'avant', answer: 2 }])[0].answer).toBeUndefined()
})

it('sends nothing that was written for a question that has vanished, and keeps it in the form', () => {
  const written = { files: [{ name: 'note.pdf' }] as never, otherIndexValue: 'Un thé', otherIndex: 1 }
  const questions = [
    question('radio', { answer: 0 }),
    question('radio', { ...after(0, 1), ...written, answers: [{ title: 'Autre' }] }),
  ]
  const send = () => toSurveyAnswers({ id: 3 } as Campaign, questions).questions[1]
  // The emptied fields are still there as undefined. Only turning them into JSON drops them, as
  // happens to a request's body.
  expect(JSON.parse(JSON.stringify(send()))).not.toHaveProperty('files')
  expect(send().answers).toEqual([{ title: 'Autre' }])
  questions[0].answer = 1
  // The form's own questions were never emptied, so the file and the words are sent once the
  // condition is met.
  expect(send()).toMatchObject({ files: [{ name: 'note.pdf' }], answers: [{ title: 'Un thé' }] })
})

it.each(['with ids', 'on servers that keep none'])('keeps each answer with its question, %s', (server) => {
  const withIds = server === 'with ids'
  // By default the id equals the title. A second argument gives the same words another id, and has
  // no effect without ids.
  const name = (title: string, id = title) => ({ title, ...(withIds && { id }) })
  const offer = (...titles: string[]) => titles.map((title) => name(title))
  const colour = question('radio', { ...name('Couleur ?'), answers: offer('Rouge', 'Vert', 'Bleu') })
  const snacks = question('checkbox', { ...name('Avec ?'), answers: offer('Thé', 'Café') })
  const words = question('text', name('Un mot ?'))
  const given = getGiven([
    { ...colour, answer: 2 },
    { ...snacks, answer: { 0: true, 1: false } },
    { ...words, answer: 'Oui' },
  ])

  // The first answer and the second question are gone, and something new comes first.
  const now = [question('text', name('Qui ?')), words, { ...colour, answers: offer('Vert', 'Bleu') }]
  // "Bleu" was at 2 and is now at 1, so the choice moves along with it.
  expect(startAnswers(now, given).map(({ answer }) => answer)).toEqual([undefined, 'Oui', 1])
  const reordered = [{ ...snacks, answers: offer('Jus', 'Café', 'Thé') }]
  // The ticks are filed under new positions: "Thé" goes from 0 to 2, while "Café" stays at 1.
  expect(startAnswers(reordered, given)[0].answer).toEqual({ 1: false, 2: true })
  // "Bleu" is no longer offered, so the choice is dropped rather than passed on to "Vert".
  expect(startAnswers([{ ...colour, answers: offer('Vert') }], given)[0].answer).toBeUndefined()
  expect(areSameQuestions([colour, words], [words, colour])).toBe(false)
  expect(areSameQuestions([colour], [{ ...colour, answers: offer('Vert', 'Rouge', 'Bleu') }])).toBe(false)
  // Who deletes a question and asks it anew asks something new.
  const [again] = startAnswers([{ ...words, ...name('Un mot ?', 'anew') }], given)
  // Two different ids outweigh equal words. Without ids, the words are all there is to compare.
  expect(again.answer).toBe(withIds ? undefined : 'Oui')
  // Who corrects a word asks nothing else.
  expect(areSameQuestions([colour], [{ ...colour, title: 'Couleur préférée ?' }])).toBe(withIds)
})

it.each<[QuestionKind, unknown, unknown]>([
  ['checkbox', { 0: 1, 1: '0' }, { 0: true, 1: false }],
  ['division', { 0: '5', 1: null }, { 0: 5, 1: null }],
  ['radio', '0', 0],
  ['text', '12', '12'],
  ['text', undefined, undefined],
])('reads what somebody has answered to a %s: %o', (type, answer, read) => {
  // Values are read according to the question's kind: "0" is an unticked box or the first choice,
  // whereas "12" stays text.
  expect(questionShape.read({ type: { type }, answer })?.answer).toEqual(read)
})
