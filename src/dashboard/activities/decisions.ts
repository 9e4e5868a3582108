/*
 * Carries out decisions on campaign activities: rewarding or refusing a referral, asking for a CV
 * again, changing a user's points. Where a dialog comes first, nothing is sent until it is
 * answered. Results are written into the object that was passed in, and a failed request rejects
 * to the caller.
 */
import { Alert } from '@/core/alert/alert'
import { ask, tell } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'
import type { CampaignActivity, CampaignSubmit } from '@/services/campaigns/activities/records'
import { Campaigns } from '@/services/campaigns/campaigns'
import { RecruitingCampaign } from '@/services/campaigns/recruitingCampaign'
import { RecruitingCampaignSubmit } from '@/services/campaigns/recruitingCampaignSubmit'
import { Comments } from '@/services/posts/comments/comments'

const send = { label: 'Envoyer' }

function toField(activity: CampaignActivity, label: string, text: string) {
  const { first_name, last_name } = activity.submit ?? {}
  const values = { fullname: `${first_name} ${last_name}`, campaignTitle: activity.campaign?.title }
  return { label: t(label), value: t(text, values) }
}

/**
 * The request is already on its way when it gets here. Status and comment wait for its success, so
 * a failed decision changes nothing in the activity. If only the comment fails, the new status
 * stays.
 */
async function settle(activity: CampaignActivity, decision: Promise<{ new_status: number }>, comment?: string) {
  const { new_status } = await decision
  activity.submit!.row!.status = new_status
  // An emptied field sends no comment; the decision stands.
  if (!comment) return
  const sent = await Comments.add({ content: comment, activity_id: activity.id, activity_type: activity.type })
  activity.comments = [...(activity.comments ?? []), sent]
}

/** The candidate is hired, and the one who referred them hears of it. */
export async function rewardRecruitingCampaign(activity: CampaignActivity) {
  const field = toField(activity, 'QV_ACTIVITY_RECRUITING_FORM_MESSAGE_LABEL', 'QV_ACTIVITY_RECRUITING_FORM_MESSAGE')
  const texts = await ask(Alert.showTextArea({ textAreas: [field], button: send }))
  if (texts) await settle(activity, RecruitingCampaign.rewardCampaignRecruitingSubmit(activity.id), texts[0].value)
}

export async function rejectRecruitingCampaign(activity: CampaignActivity) {
  // 'Non' is the confirming button, so it resolves and refuses without a message. 'Oui' is the
  // cancel button: it rejects with 'cancel', which leads on to the two texts. Any other rejection,
  // such as a dialog closed in another way, refuses nobody.
  const choice = await Alert.showConfirm({
    title: 'Souhaitez-vous envoyer un e-mail pour justifier votre refus ?',
    text: 'Vous pouvez justifier votre refus et prévenir le coopteur.',
    button: { label: 'Non' },
    cancelButtonLabel: 'Oui',
  }).then(
    () => 'silent',
    ({ message }: Error) => message,
  )
  const { id } = activity
  if (choice === 'silent') return settle(activity, RecruitingCampaign.rejectCampaignRecruitingSubmit(id, {}))
  if (choice !== 'cancel') return
  const textAreas = [
    toField(
      activity,
      'QV_ACTIVITY_RECRUITING_FORM_MESSAGE_APPLICANT_LABEL',
      'QV_ACTIVITY_RECRUITING_FORM_REJECT_MESSAGE',
    ),
    toField(activity, 'QV_ACTIVITY_RECRUITING_FORM_MESSAGE_LABEL', 'QV_ACTIVITY_RECRUITING_FORM_REJECT_COMMENT'),
  ]
  const texts = await ask(Alert.showTextArea({ textAreas, button: send }))
  if (!texts) return
  // In the order of `textAreas`: the first text travels with the refusal, the second becomes a
  // comment on the activity.
  const [message = '', comment] = texts.map(({ value }) => value)
  await settle(activity, RecruitingCampaign.rejectCampaignRecruitingSubmit(id, { message }), comment)
}

export async function relaunchApplicant({ id }: CampaignActivity) {
  // Awaited first, so that the confirmation appears only once the request has succeeded.
  await RecruitingCampaignSubmit.askCV(id)
  tell('QV_ACTIVITY_RECRUITING_RELAUNCH_CONFIRM', 5000)
}

export async function rewardUser(userId: number, submit: CampaignSubmit) {
  const title = 'Modifier la récompense de cet utilisateur'
  const options = { title, text: '', placeholder: 'Nombre de points', button: { label: 'Modifier' } }
  const points = await ask(Alert.showPrompt(options))
  // Without an entry, the reward stays as it is. Otherwise it takes what the request returns, not
  // the text typed. The submission needs its `row` here.
  if (points) submit.user_reward = await Campaigns.putSubmitRewardUser(points, userId, submit.row!.id!)
}
