/*
 * Joins somebody's changes with the present state of a campaign before it is saved. References are
 * put in their named form first, the changes are joined on that form, and placeReferences converts
 * the result on each way out that yields a campaign. The lock is checked after joining, because
 * questions may no longer change by then.
 */
import { joinChanges, type FieldLabels } from '@/components/ui/editing/joinChanges'
import { toReadable } from '@/components/ui/editing/values'
import { isConfirmed } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'
import { keepOwnQuestions, keepQuestions } from '@/services/campaigns/creation/joinQuestions'
import type { CampaignModel } from '@/services/campaigns/creation/records'
import { nameReferences, placeReferences } from '@/services/campaigns/creation/references'
import { isLocked } from '@/services/campaigns/creation/rewards'
import { areSameQuestions } from '@/services/campaigns/sameQuestions'
import type { Changes } from '@/services/changes'
import { nameOfQuestion, numbered } from './content/numbered'

/** What the parts of questions are called, where two people have changed the same one. */
function getQuestionLabels({ questions }: CampaignModel): FieldLabels {
  const labels: FieldLabels = {}
  const titles = new Map<unknown, string>()
  const add = (path: string, entry: object, text: string) => {
    // Titles are looked up when a value is shown, not when its label is made, so a value can point
    // to a question further down the list.
    const show = (value: unknown) => titles.get(value) ?? toReadable(value)
    for (const member of Object.keys(entry)) labels[`${path}/${member}`] = { text, show }
  }
  for (const [index, question] of (questions ?? []).entries()) {
    const name = nameOfQuestion(questions!, index)
    // With the "#" in the key, a value such as "#12" is shown as the title of question 12 instead
    // of the bare reference.
    titles.set(`#${question.id}`, question.title)
    add(`questions/${question.id}`, question, name)
    for (const [place, answer] of (question.answers ?? []).entries()) {
      titles.set(`#${answer.id}`, answer.title ?? '')
      // Places count from 0 and labels from 1: the answer at place 0 is numbered 1.
      const text = `${name}, ${numbered('QV_CREATE_CAMPAIGN_ANSWER_LABEL', place + 1)}`
      add(`questions/${question.id}/answers/${answer.id}`, answer, text)
    }
  }
  return labels
}

const isRestWanted = () =>
  isConfirmed({
    text: `${t('UI_QUESTIONS_ANSWERED')} ${t('UI_SAVE_WITHOUT_QUESTIONS')}`,
    button: { label: t('UI_SAVE_REST'), classes: ['bold'] },
    cancelButtonLabel: t('UI_BACK_TO_FORM'),
  })

/** The campaign as it is by now with somebody's changes; nothing when they would rather go on writing. */
export async function joinCampaign(now: CampaignModel, changes: Changes | null, labels: FieldLabels) {
  const current = nameReferences(now)
  // Labels are built inside a callback, from the campaign as it is now; on equal paths those of
  // the questions win.
  const joined = await joinChanges(current, keepOwnQuestions(changes, current), () => ({
    ...labels,
    ...getQuestionLabels(now),
  }))
  if (!joined) return null
  // Somebody may have answered since the form was opened.
  if (!isLocked(now) || areSameQuestions(current.questions, joined.questions)) return placeReferences(joined)
  // Reached only when the campaign is locked and the joined questions differ from the current
  // ones. Declining gives null, like an abandoned join.
  return (await isRestWanted()) ? placeReferences(keepQuestions(current, joined)) : null
}
