import { reactive, watch } from 'vue'
import { Alert } from '@/core/alert/alert'
import { tell } from '@/core/alert/questions'
import { beyond, takesBeyond } from '@/core/sending/beyond'
import { quietly, type ErrorBody } from '@/core/http'
import { wait } from '@/core/later'
import { isExpired, isOpen } from '@/services/missions/status'
import { Modal } from '@/core/modal/modal'
import { closed } from '@/core/sending/outcomes'
import { go, isWithin, reloadState, Route } from '@/core/router/router'
import { giveBack } from '@/core/alert/giveBack'
import { isFinal, isGone } from '@/core/refusals'
import { t } from '@/core/translations/translate'
import { watchPerson } from '@/core/user/person'
import { User } from '@/core/user/user'
import { act, isActing, refuseAloud } from '@/services/actions'
import { askIfMissed } from '@/services/askIfMissed'
import type { Seen } from '@/services/decisions'
import { MissionCampaign } from '@/services/missions/missionCampaigns'
import { MissionCampaignSubmit } from '@/services/missions/missionSubmits'
import type { FileAttachment } from '@/services/files/attachment/records'
import { Drafts } from '@/services/drafts/drafts'
import type { Mission, MissionStep, MissionStepReply, Verdict } from '@/services/missions/records'
import { Comments } from '@/services/posts/comments/comments'
import type { Comment } from '@/services/posts/comments/records'
import { settleFiles } from '@/services/files/uploads/uploads'
import { toAttachments } from '@/services/files/uploads/joinedFiles'
import { Missions } from '@/components/missions/missions'
import { getMissionTitle } from './title'
import {
  addFilesOfColleagues,
  beginAnswer,
  findMissing,
  forgetAnswer,
  getAnswer,
  getRemoved,
  isAskedOtherwise,
  isLeftToSave,
  keyOf,
  openAll,
  openAnswers,
  yieldChoice,
} from './answers'

// Somebody may have opened another mission before the answer comes.
export const isInDialog = ({ id }: Mission) => Modal.isOpen('mission') && Missions.selectedMission?.id === id
const isInInbox = ({ id, submit_level }: Mission) =>
  isWithin('auth.missions.dashboard.inbox.realization') &&
  Number(Route.params.missionId) === Number(id) &&
  Number(Route.params.levelId) === Number(submit_level?.id)
export const isHere = (mission: Mission) => isInDialog(mission) || isInInbox(mission)

/**
 * Somebody else was quicker: the mission shows as it is by now, and closes when it is gone, not only one of its steps. What
 * was begun stays.
 */
export const renew = (mission: Mission) => async (failure: ErrorBody) => {
  const isReviewed = isInInbox(mission)
  const load = () => (isReviewed ? readWork(mission) : MissionCampaign.getRealizationForRm(mission.id))
  const isOver =
    isGone(failure) &&
    (await quietly(load()).then(
      () => false,
      (refusal) => isGone(refusal),
    ))
  if (isInInbox(mission)) return isOver ? go('auth.missions.dashboard.inbox') : reloadState()
  if (isInDialog(mission)) return isOver ? Modal.close('mission') : Missions.refreshMission()
}

/**
 * Events tell an open mission what others change. But not every server keeps the files that a colleague has added since: there,
 * an answer leaves only once they are known.
 */
const readOwnWork = ({ id }: Mission, since?: number) =>
  askIfMissed(takesBeyond('removed_files') ? since : 0, () => MissionCampaign.getRealizationForRm(id))

/** A comment that the step has got since it was shown, with a save whose answer was lost. */
const hasArrived = (text: string | null, { comments: known = [] }: MissionStep, now?: MissionStep) =>
  now?.comments?.some(
    ({ id, content, user }) =>
      content === text?.trim() && User.isMe(user.id) && !known.some((comment) => comment.id === id),
  )

interface Saving {
  /** It leaves with the whole: where a colleague has chosen anew meanwhile, theirs stands. */
  isPart?: boolean
  refused?: (failure: ErrorBody) => unknown
}

/** The request shows a failure; the answer stays, to be sent again. */
export function saveStep(mission: Mission, index: number, { isPart, refused = renew(mission) }: Saving = {}) {
  const step = mission.steps![index]
  const key = keyOf(mission, index)
  const given = getAnswer(mission, index) ?? beginAnswer(mission, index)
  let answer: number | null = 0
  let attachments: FileAttachment[] = []
  return act(step, 'save', {
    async send() {
      await explain(mission, step) // at the press: nobody may look any more once the photos have left
      if (!(await settleFiles(given.files))) throw { message: 'cancel' } // they have been told which one it is
      const { steps } = (await readOwnWork(mission, given.at)) ?? mission
      const now = steps?.[index]
      if (now && isPart) yieldChoice(given, now)
      if (steps && isAskedOtherwise(given, step, now)) throw refuseAloud('UI_QUESTIONS_CHANGED')
      if (now) addFilesOfColleagues(given, now)
      const missing = Object.values(findMissing(given, now ?? step)).find(Boolean)
      if (missing) {
        Alert.showToast({ title: step.title, text: t(missing) }) // they may have left the step
        throw closed
      }
      if (step.answers?.length) answer = given.answer
      attachments = toAttachments(given.files)
      const submit = {
        missionId: mission.id,
        stepIndex: index,
        userLevelId: mission.submit_level!.id,
        answer,
        file: step.attachment,
        answer_files: attachments,
        comment: hasArrived(given.comment, step, now) ? null : given.comment,
        ...beyond({ removed_files: getRemoved(given) }),
      }
      return openAnswers().sendOnce(key, submit, (sent) => MissionCampaignSubmit.postMissionCampaignSubmit(sent))
    },
    settle(stored?: Partial<MissionStepReply>) {
      const sent: MissionStepReply['mission_campaign_submit'] = { answer, attachments }
      const { mission_campaign_submit: saved = sent, last_history } = stored ?? {} // some servers answer only "ok"
      forgetAnswer(key)
      Object.assign(step, {
        answer: saved.answer ?? null,
        file: saved.attachment ?? null,
        comments: saved.comments ?? [],
        user: saved.user ?? User.getUserObject(),
        answer_files: saved.attachments ?? [],
        comment: null,
        last_history: last_history ?? null,
      })
    },
    refused,
  })
}

/**
 * What the steps show leaves with the whole, so that what has been begun is saved first. Returns the step that has held it
 * up, unless the mission as a whole can't be carried out any more.
 */
export async function sendMission(mission: Mission) {
  const isSame = watchPerson()
  const opened = openAll(mission)
  let held = null as number | null
  let renewed: Promise<unknown> | undefined
  async function saveBegun(index: number) {
    const step = mission.steps![index]
    while (isActing(step, 'save')) await wait(50)
    if (!isSame()) throw closed
    if (!isLeftToSave(mission, index)) return explain(mission, step) // nobody can say that once the whole has left
    let refusal: ErrorBody | undefined
    const isSaved = await saveStep(mission, index, { isPart: true, refused: (failure) => (refusal = failure) })
    if (!isSaved) throw refusal ?? closed
  }
  await act(mission, 'send', {
    async send() {
      await opened
      for (held = 0; held < mission.steps!.length; held++) await saveBegun(held)
      held = null
      return MissionCampaign.postMissionCampaignHistoryToReview({ missionId: mission.id })
    },
    settle(entry) {
      mission.last_history = entry
      tell('UI_SUBMISSION_SENT')
      if (isInDialog(mission)) Modal.close('mission')
    },
    // Not from within: until this has ended, the mission passes over what is read of it.
    refused: (failure) => (renewed = renew(mission)(failure)),
  })
  await renewed
  return isOpen(mission) ? held : null
}

/** Comments that somebody has begun, and where each of them belongs. */
export const openDrafts = () => new Drafts<{ text: string }>('missions.comments')
export const getDraftKey = ({ id, submit_level }: Mission, step?: MissionStep | null) =>
  step ? `step ${step.id}` : `mission ${id}/${submit_level?.id}`

interface Commented {
  comments?: Comment[]
}
export function addComment(
  mission: Mission,
  step: MissionStep | null,
  content: string,
  draft = getDraftKey(mission, step),
) {
  const target: Commented = step ?? mission
  const subject = step
    ? { activity_id: step.id, activity_type: 'mission' }
    : { campaign_id: mission.id, campaign_type: 'mission', level_id: mission.submit_level!.id }
  return act(target, 'comment', {
    send: () => openDrafts().sendOnce(draft, { content, ...subject }, (comment) => Comments.add(comment)),
    settle: (comment) => (target.comments = [...(target.comments ?? []), comment]),
    refused: renew(mission),
  })
}

/** A colleague has decided while the remark was written: that is what its writer hears, and they get their words back. */
async function checkBefore({ check }: Seen, mission: Mission, remark: string) {
  try {
    await check()
  } catch (refusal) {
    if (!isFinal(refusal as ErrorBody)) throw refusal
    await giveBack(refusal as ErrorBody, remark)
    void renew(mission)(refusal as ErrorBody)
    throw closed
  }
}

/**
 * Offers to say what is to be improved, unless the reviewer has just said it, and to take along what somebody has written
 * beside their decision without sending it. What they write is theirs until it is sent, also when the page or their
 * session ends.
 */
export async function explain(mission: Mission, step: MissionStep | null, status?: Verdict, seen?: Seen) {
  // Told before anybody writes what nobody could correct any more.
  if (status === 'TO_BE_IMPROVED' && isExpired({ end_at: mission.closed_at })) {
    tell('MISSION_NO_MORE_DOABLE')
    throw closed
  }
  const isSame = watchPerson()
  while (isActing(step ?? mission, 'comment')) await wait(50) // its draft goes once it has arrived
  const [drafts, key] = [openDrafts(), getDraftKey(mission, step)]
  await drafts.dropArrived(key)
  if (!isSame()) throw closed // the next person decides nothing for them
  const begun = drafts.get(key)?.text
  const last = (step ?? mission).comments?.at(-1)
  const isAsked = status === 'TO_BE_IMPROVED' && !(last && User.isMe(last.user.id))
  if (!isAsked && !begun?.trim()) return
  const remark = `remark ${key}`
  await drafts.dropArrived(remark)
  const isNewer = (drafts.getDate(key) ?? '') > (drafts.getDate(remark) ?? '')
  const value = (!isNewer && drafts.get(remark)?.text) || begun || ''
  const field = reactive({ label: t('MISSION_COMMENT_PROMPT_PLACEHOLDER'), value })
  const stop = watch(field, ({ value }) => drafts.set(remark, { text: value }), { flush: 'sync' })
  const answer = Alert.showTextArea({
    title: t('MISSION_COMMENT_PROMPT_TITLE'),
    subject: step?.title ?? getMissionTitle(mission, null),
    ...(status === 'TO_BE_IMPROVED' && { text: t('MISSION_COMMENT_PROMPT_TEXT') }),
    textAreas: [field],
    button: { label: t('MISSION_COMMENT_PROMPT_ACTION'), classes: ['bold'] },
    cancelButtonLabel: t('UI_GO_WITHOUT_COMMENT'),
  })
  const text = await answer
    .catch((error: Error) => {
      if (error.message !== 'cancel') throw error // no button was pressed: there is no verdict
    })
    .finally(stop)
  const content = text?.[0].value?.trim()
  if (content && seen) await checkBefore(seen, mission, content)
  const isSent = !content || (await addComment(mission, step, content, remark))
  if (!isSame()) throw closed
  drafts.remove(remark)
  // The decision goes on all the same, and the text waits in its place.
  if (!isSent) drafts.set(key, { text: content })
  else if (begun) drafts.remove(key)
}

export const readWork = ({ id, submit_level }: Mission) => MissionCampaign.getRealization(id, submit_level!.id)
