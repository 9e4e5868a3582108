/*
 * Carries out what a manager decides on an activity: hiring or refusing a candidate, asking again
 * for a CV, or correcting points. Hiring and an explained refusal take the same path: askAndDecide
 * collects the texts, decide sends the request and updates the status in `activity.submit.row`,
 * and tellReferrer posts one of the texts as a comment. That row is what the steps share, so it
 * has to be current before isDecided is asked again.
 */
import { askForPoints } from '@/components/campaigns/askForPoints'
import { getDraft, isBegun, startDraft } from '@/components/posts/comments/drafts'
import { sendComment } from '@/components/posts/comments/sending'
import { keyOfTarget } from '@/components/posts/comments/target'
import { askForTexts } from '@/components/ui/alert/askUntilSent'
import { ask, isFirstChosen } from '@/core/alert/questions'
import type { TextField } from '@/core/alert/records'
import { quietly, type ErrorBody } from '@/core/http'
import { toParagraph } from '@/core/translations/expressions'
import { t } from '@/core/translations/translate'
import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import { act } from '@/services/actions'
import type { CampaignActivity, CampaignSubmit } from '@/services/campaigns/activities/records'
import { isDecided } from '@/services/campaigns/activities/review'
import { getTypedName } from '@/services/campaigns/typed'
import { Campaigns } from '@/services/campaigns/campaigns'
import { RecruitingCampaign } from '@/services/campaigns/recruiting/recruitingCampaign'
import { RecruitingCampaignSubmit } from '@/services/campaigns/recruiting/recruitingCampaignSubmit'
import { Comments } from '@/services/posts/comments/comments'
import type { Comment } from '@/services/posts/comments/records'

const getCandidate = ({ submit }: CampaignActivity) => getTypedName(submit)

/**
 * The field opens with a translated text that already names the candidate and the campaign.
 */
function toField(activity: CampaignActivity, label: string, text: string): TextField {
  const values = { fullname: getCandidate(activity), campaignTitle: activity.campaign?.title }
  return { label: t(label), value: t(text, values) }
}

/** Another manager may have decided before: what the server knows then shows instead of the buttons. */
async function decide(
  activity: CampaignActivity,
  request: () => Promise<{ new_status: number }>,
  failed?: (failure: ErrorBody) => string,
) {
  // The activity must have a submit with a row; this isn't checked.
  const row = activity.submit!.row!
  let status: number | undefined
  const isDone = await act(activity, 'decision', {
    send: request,
    settle: (answer) => void (status = answer?.new_status),
    failed,
  })
  // Somebody who has been signed out meanwhile can't be asked about on the server, so the row
  // stays as it was.
  if (!isDone && !User.isLoggedIn()) return false
  // Asked only if the request brought no status, for instance because a colleague was first. A
  // failure here gives null.
  const latest = status === undefined && (await quietly(Campaigns.getActivityById(activity.id)).catch(() => null))
  // The answer comes first, then what the server knows, then the old value. A status of 0 counts
  // as known, as `??` passes over only null and undefined.
  row.status = status ?? (latest || null)?.submit?.row?.status ?? row.status
  return isDone
}

/** Returns the texts once they are sent. Those for a candidate whom a colleague has decided on are given back. */
async function askAndDecide(
  activity: CampaignActivity,
  name: 'hire' | 'refuse',
  textAreas: TextField[],
  request: (texts: string[]) => Promise<{ new_status: number }>,
) {
  // An empty list leaves the callers without a text, so tellReferrer sends nothing.
  if (isDecided(activity)) return []
  // The name is part of the key, so a text begun for hiring doesn't turn up in a refusal of the
  // same activity.
  const draft = { name: 'decisions.drafts', key: `${name} ${activity.id}` }
  const dialog = {
    title: t(name === 'hire' ? 'QV_ACTIVITY_RECRUITING_KEEP' : 'QV_ACTIVITY_RECRUITING_NO_KEEP'),
    subject: getCandidate(activity),
    textAreas,
    button: { label: t('CHANNEL_SEND_MESSAGE') },
  }
  const texts = await askForTexts(draft, dialog, async (typed, { failed, giveUp }) => {
    const isDone = await decide(activity, () => request(typed), failed)
    // Looks at the row that decide has just updated, so it also holds when the decision was a
    // colleague's. `isDone` still tells whether this manager's request went through.
    if (isDecided(activity)) giveUp()
    return isDone
  })
  return texts ?? []
}

/** Sends the text as a comment on the activity. If that fails, the text waits in the comment editor. */
async function tellReferrer(activity: CampaignActivity, text?: string) {
  if (!text) return
  const content = toParagraph(text)
  const target = { activityItem: activity }
  const key = keyOfTarget(target)
  // Makes a new list instead of adding to the old one, which may be missing.
  const done = (comment: Comment) => void (activity.comments = [...(activity.comments ?? []), comment])
  const begun = getDraft(key)
  // The manager may be writing a comment on this activity already. That draft isn't replaced: the
  // text is sent on its own, and added to the end of the draft only if sending fails.
  if (begun && isBegun(begun)) {
    const { id: activity_id, type: activity_type } = activity
    const request = () => Comments.add({ content, activity_id, activity_type })
    if (!(await act(activity, 'comment', { send: request, settle: done }))) begun.content += content
    return
  }
  startDraft(key)
  // startDraft has to come first, or there would be no draft to fill. sendComment gets only the
  // key, so the text must be in the draft by then.
  getDraft(key)!.content = content
  await sendComment({ key, target, done })
}

/** The candidate is hired, and the one who referred them hears of it. */
export async function rewardRecruitingCampaign(activity: CampaignActivity) {
  const field = toField(activity, 'QV_ACTIVITY_RECRUITING_FORM_MESSAGE_LABEL', 'QV_ACTIVITY_RECRUITING_FORM_MESSAGE')
  const request = () => RecruitingCampaign.rewardCampaignRecruitingSubmit(activity.id)
  // The one text is for the referrer; the request to hire doesn't carry it.
  const [text] = await askAndDecide(activity, 'hire', [field], request)
  await tellReferrer(activity, text)
}

export async function rejectRecruitingCampaign(activity: CampaignActivity) {
  const reject = (body: { message?: string }) => RecruitingCampaign.rejectCampaignRecruitingSubmit(activity.id, body)
  // The first button says no to explaining, so choosing it means a silent refusal.
  const choice = isFirstChosen({
    title: t('UI_EXPLAIN_REFUSAL'),
    subject: getCandidate(activity),
    text: t('UI_EXPLAIN_REFUSAL_TEXT'),
    button: { label: t('DIALOG_NO') },
    cancelButtonLabel: t('DIALOG_YES'),
  })
  const isSilent = await ask(choice)
  // Closed without a choice: nothing is refused.
  if (isSilent === undefined) return
  if (isSilent) return decide(activity, () => reject({}))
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
  // Goes by the order of the fields: the first text is sent to the applicant with the refusal, the
  // second becomes the comment for the referrer.
  const [, text] = await askAndDecide(activity, 'refuse', [message, comment], ([first]) => reject({ message: first }))
  await tellReferrer(activity, text)
}

export const relaunchApplicant = (activity: CampaignActivity) =>
  act(activity, 'relaunch', {
    send: () => RecruitingCampaignSubmit.askCV(activity.id),
    done: 'QV_ACTIVITY_RECRUITING_RELAUNCH_CONFIRM',
    duration: 5000,
    isLetter: true,
  })

export function rewardUser(user: UserRef, submit: CampaignSubmit) {
  const question = { title: t('UI_CHANGE_REWARD'), subject: getTypedName(user), text: '' }
  return askForPoints(submit, question, async (points) => {
    // Keeps the points that the server answers with, not those typed. The submit needs a row with
    // an id.
    submit.user_reward = await Campaigns.putSubmitRewardUser(points, user.id, submit.row!.id!)
  })
}
