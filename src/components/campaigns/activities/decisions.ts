import { getDraft, isBegun, startDraft } from '@/components/posts/comments/drafts'
import { sendComment } from '@/components/posts/comments/sending'
import { keyOfTarget } from '@/components/posts/comments/target'
import { Alert } from '@/core/alert/alert'
import { ask, tell } from '@/core/alert/questions'
import type { TextField } from '@/core/alert/records'
import { t } from '@/core/translations/translate'
import { act } from '@/services/actions'
import type { CampaignActivity, CampaignSubmit } from '@/services/campaigns/activities/records'
import { Campaigns } from '@/services/campaigns/campaigns'
import { RecruitingCampaign } from '@/services/campaigns/recruitingCampaign'
import { RecruitingCampaignSubmit } from '@/services/campaigns/recruitingCampaignSubmit'
import { Comments } from '@/services/posts/comments/comments'
import type { Comment } from '@/services/posts/comments/records'

const getSendButton = () => ({ label: t('CHANNEL_SEND_MESSAGE') })

function toField(activity: CampaignActivity, label: string, text: string): TextField {
  const { first_name, last_name } = activity.submit ?? {}
  const values = { fullname: `${first_name} ${last_name}`, campaignTitle: activity.campaign?.title }
  return { label: t(label), value: t(text, values) }
}

const decide = (activity: CampaignActivity, request: () => Promise<{ new_status: number }>) =>
  act(activity, 'decision', {
    send: request,
    settle: ({ new_status }) => void (activity.submit!.row!.status = new_status),
  })

/** Asks again, with what was typed, for as long as the decision doesn't arrive. */
async function askAndDecide(
  activity: CampaignActivity,
  textAreas: TextField[],
  request: () => Promise<{ new_status: number }>,
) {
  while (await ask(Alert.showTextArea({ textAreas, button: getSendButton() })))
    if (await decide(activity, request)) return true
  return false
}

/** It becomes a comment of the activity. One that doesn't arrive waits in the editor below. */
async function tellReferrer(activity: CampaignActivity, { value: content }: TextField) {
  if (!content) return
  const target = { activityItem: activity }
  const key = keyOfTarget(target)
  const done = (comment: Comment) => void (activity.comments = [...(activity.comments ?? []), comment])
  if (isBegun(getDraft(key))) {
    const { id: activity_id, type: activity_type } = activity
    return act(activity, 'comment', { send: () => Comments.add({ content, activity_id, activity_type }), settle: done })
  }
  startDraft(key)
  getDraft(key)!.content = content
  await sendComment({ key, target, done })
}

/** The candidate is hired, and the one who referred them hears of it. */
export async function rewardRecruitingCampaign(activity: CampaignActivity) {
  const field = toField(activity, 'QV_ACTIVITY_RECRUITING_FORM_MESSAGE_LABEL', 'QV_ACTIVITY_RECRUITING_FORM_MESSAGE')
  const request = () => RecruitingCampaign.rewardCampaignRecruitingSubmit(activity.id)
  if (await askAndDecide(activity, [field], request)) await tellReferrer(activity, field)
}

export async function rejectRecruitingCampaign(activity: CampaignActivity) {
  const reject = (body: { message?: string }) => RecruitingCampaign.rejectCampaignRecruitingSubmit(activity.id, body)
  const choice = await Alert.showConfirm({
    title: t('UI_EXPLAIN_REFUSAL'),
    text: t('UI_EXPLAIN_REFUSAL_TEXT'),
    button: { label: t('DIALOG_NO') },
    cancelButtonLabel: 'Oui',
  }).then(
    () => 'silent',
    ({ message }: Error) => message,
  )
  if (choice === 'silent') return decide(activity, () => reject({}))
  if (choice !== 'cancel') return // they have pressed beside it
  const message = toField(
    activity,
    'QV_ACTIVITY_RECRUITING_FORM_MESSAGE_APPLICANT_LABEL',
    'QV_ACTIVITY_RECRUITING_FORM_REJECT_MESSAGE',
  )
  const comment = toField(
    activity,
    'QV_ACTIVITY_RECRUITING_FORM_MESSAGE_LABEL',
    'QV_ACTIVITY_RECRUITING_FORM_REJECT_COMMENT',
  )
  const request = () => reject({ message: message.value ?? '' })
  if (await askAndDecide(activity, [message, comment], request)) await tellReferrer(activity, comment)
}

export const relaunchApplicant = (activity: CampaignActivity) =>
  act(activity, 'relaunch', {
    send: () => RecruitingCampaignSubmit.askCV(activity.id),
    settle: () => tell('QV_ACTIVITY_RECRUITING_RELAUNCH_CONFIRM', 5000),
  })

export async function rewardUser(userId: number, submit: CampaignSubmit) {
  const title = t('UI_CHANGE_REWARD')
  const options = { title, text: '', placeholder: 'Nombre de points', button: { label: 'Modifier' } }
  const points = await ask(Alert.showPrompt(options))
  if (!points) return
  await act(submit, 'reward', {
    send: () => Campaigns.putSubmitRewardUser(points, userId, submit.row!.id!),
    settle: (reward) => void (submit.user_reward = reward),
  })
}
