import { CampaignForm, isToldByForm, tellClosed } from '@/components/campaigns/campaignForm/campaignForm'
import { celebrate } from '@/components/campaigns/displayReward/displayReward'
import { quietly, type ErrorBody } from '@/core/http'
import { refuseAs } from '@/core/refusals'
import { User } from '@/core/user/user'
import { act } from '@/services/actions'
import { askIfMissed } from '@/services/askIfMissed'
import { Campaigns } from '@/services/campaigns/campaigns'
import { see } from '@/services/decisions'
import type { Campaign } from '@/services/campaigns/records'
import { getEarnedNow } from '@/services/campaigns/status'
import type { SurveyAnswers } from '@/services/campaigns/submits'
import { findLostAnswers } from '@/services/campaigns/survey/lostAnswers'
import { findOwnSubmit } from '@/services/campaigns/survey/ownSubmit'
import { toAnswersState } from '@/services/campaigns/survey/comparedState'
import { SurveyCampaignSubmit } from '@/services/campaigns/survey/surveyCampaignSubmit'
import { toText } from '@/services/differences'
import { findLost, tellLost } from '@/services/findLost'

/** As it is by now. Rejects where nobody can tell that: what the page still shows may be hours old. */
const read = ({ type, id }: Campaign) => Campaigns.getCampaign(type, id)

/** Answers that are changed, as they were when the person began. */
const seeAnswers = (campaign: Campaign) =>
  see({ answers: CampaignForm.seenAnswers }, toAnswersState, {
    load: async () => findOwnSubmit(await read(campaign)),
  })

/** What has arrived of these answers. */
async function findStored(campaign: Campaign, { questions }: SurveyAnswers) {
  const own = findOwnSubmit(await read(campaign))
  return own && toText(toAnswersState(own)) === toText(toAnswersState({ answers: questions })) ? own : null
}

/** Answers without a name go only to a survey that still takes such: not every server refuses them. */
async function post(campaign: Campaign, answers: SurveyAnswers, openedAt: number, seen?: string) {
  if (answers.answer_anonymously) {
    const { anonymous } = (await askIfMissed(openedAt, () => read(campaign))) ?? campaign
    if (!anonymous) throw refuseAs('UI_NO_LONGER_ANONYMOUS')
  }
  const isLost = ({ mayBeDone }: ErrorBody) => Boolean(mayBeDone)
  const answer = SurveyCampaignSubmit.postSurveyCampaignSubmit(answers, seen)
  return quietly(answer, (failure) => isLost(failure) || isToldByForm(failure)).catch(async (failure: ErrorBody) => {
    if (!isLost(failure)) throw failure
    const stored = await findLost(failure, () => findStored(campaign, answers))
    if (stored) return stored
    throw tellLost(failure)
  })
}

/** Returns whether the answers have arrived; until then the panel keeps them. */
export function sendSurvey(campaign: Campaign, answers: SurveyAnswers) {
  const { editingAnswers, openedAt } = CampaignForm
  const dialog = CampaignForm.hold()
  return act(campaign, 'submit', {
    seen: editingAnswers ? seeAnswers(campaign) : undefined,
    send: (seen) => post(campaign, answers, openedAt, seen),
    // They have been told: whoever presses again replaces what the other window has sent.
    refused(failure) {
      if (dialog.isOpen()) CampaignForm.seenAnswers = findOwnSubmit(campaign)?.answers ?? null
      const given = findLostAnswers(answers.questions, [])
      tellClosed(dialog, failure, given.map(({ title, text }) => `${title}\n${text}`).join('\n\n'))
    },
    settle(stored) {
      const { submits = [], submits_count = 0, reward } = campaign
      const others = submits.filter(({ user }) => !user || !User.isMe(user.id))
      Object.assign(campaign, {
        user_already_answered: true,
        answer_anonymously: answers.answer_anonymously,
        submits: [...others, stored],
        submits_count: submits_count + (editingAnswers ? 0 : 1),
      })
      CampaignForm.finish(campaign, dialog)
      if (!editingAnswers) celebrate({ points: getEarnedNow(stored, reward) })
    },
  })
}
