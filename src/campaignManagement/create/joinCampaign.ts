/*
 * Merges one person's changes into the campaign as it is stored by now, and settles what comes too
 * late. Both sides are compared with their references named, and the references are resolved again
 * just before a result is returned. When findFixed gives a reason, the person chooses between
 * saving the rest, where keepFixed puts the fixed values back, and returning to the form, which
 * gives null.
 */
import { joinChanges, type FieldLabels } from '@/components/ui/editing/joinChanges'
import { toReadable } from '@/components/ui/editing/values'
import { isConfirmed } from '@/core/alert/questions'
import { askOnce } from '@/core/sending/readAnew'
import { t } from '@/core/translations/translate'
import { findFixed, fixed } from '@/services/campaigns/begun'
import { keepOwnQuestions, keepQuestions } from '@/services/campaignManagement/create/joinQuestions'
import type { CampaignModel } from '@/services/campaignManagement/create/records'
import { nameReferences, resolveReferences } from '@/services/campaignManagement/create/references'
import { isLocked } from '@/services/campaignManagement/create/rewards'
import { areSameSteps } from '@/services/campaigns/survey/sameQuestions'
import type { Changes } from '@/services/differences'
import { nameOfQuestion, numbered } from './content/numbered'

/** What the parts of questions are called, where two people have changed the same one. */
function getQuestionLabels({ questions }: CampaignModel): FieldLabels {
  const labels: FieldLabels = {}
  const titles = new Map<unknown, string>()
  const add = (path: string, entry: object, text: string) => {
    // Titles are looked up when a value is shown, not while the labels are built, so a value can
    // name a question further down the list. With question 12 called "Lunch", "#12" shows "Lunch";
    // what isn't in the map goes to toReadable.
    const show = (value: unknown) => titles.get(value) ?? toReadable(value)
    for (const member of Object.keys(entry)) labels[`${path}/${member}`] = { text, show }
  }
  for (const [index, question] of (questions ?? []).entries()) {
    const name = nameOfQuestion(questions!, index)
    titles.set(`#${question.id}`, question.title)
    add(`questions/${question.id}`, question, name)
    for (const [index, answer] of (question.answers ?? []).entries()) {
      titles.set(`#${answer.id}`, answer.title ?? '')
      const text = `${name}, ${numbered('QV_CREATE_CAMPAIGN_ANSWER_LABEL', index + 1)}`
      add(`questions/${question.id}/answers/${answer.id}`, answer, text)
    }
  }
  return labels
}

const isRestWanted = (reason: string) =>
  isConfirmed({
    text: `${t(reason)} ${t('UI_SAVE_WITHOUT_QUESTIONS')}`,
    button: { label: t('UI_SAVE_REST'), classes: ['bold'] },
    cancelButtonLabel: t('UI_BACK_TO_FORM'),
  })

const switches = ['noPoints', 'hasDistinguishReward', 'noQuizz', 'hasOpportunity', 'opportunityType'] as const

/** Somebody's changes without those that come too late. */
function keepFixed(now: CampaignModel, changed: CampaignModel): CampaignModel {
  // From status 2 on, a chosen start date gives way to the stored one, even if the campaign isn't
  // locked yet.
  const kept = Number(now.status) > 1 && changed.startDate ? { ...changed, startDate: now.startDate } : changed
  if (!isLocked(now)) return kept
  const own = Object.fromEntries([...fixed, ...switches].map((name) => [name, now[name]]))
  // Steps are kept or replaced as a whole: a single difference that areSameSteps finds brings back
  // all the stored ones.
  const steps = areSameSteps(now.steps, changed.steps) ? changed.steps : now.steps
  return keepQuestions(now, { ...kept, ...own, steps })
}

/** The campaign as it is by now with somebody's changes; nothing when they would rather go on writing. */
export async function joinCampaign(now: CampaignModel, changes: Changes | null, labels: FieldLabels) {
  const current = nameReferences(now)
  // The question labels are spread last, so they win over a form label with the same path.
  const joined = await joinChanges(`campaign ${now.id}`, current, keepOwnQuestions(changes, current), () => ({
    ...labels,
    ...getQuestionLabels(now),
  }))
  if (!joined) return null
  // It may have begun since the form was opened, and somebody may have taken part.
  const reason = findFixed(current, joined, isLocked(now))
  if (!reason) return resolveReferences(joined)
  const isMeant = await askOnce(`${reason} ${now.id}`, () => isRestWanted(reason))
  return isMeant ? resolveReferences(keepFixed(current, joined)) : null
}
