/*
 * Sends what a person does in a product campaign: the result of a quiz, giving one up, a lead, or
 * mails to friends. The senders hold the panel before their request and run as the campaign's
 * 'submit' action, so that `settle` can close that same opening and celebrate the points. A wrong
 * quiz and a quiz given up leave the panel open. Leads and mails go through `sendOnce`, which ties
 * them to the draft they were written in, and mails are checked for duplicates first.
 */
import { toRaw } from 'vue'
import type { SendOnce } from '@/components/campaigns/campaignForm/answerDrafts'
import type { Held } from '@/core/modal/panel'
import { CampaignForm, isToldByForm, tellClosed } from '@/components/campaigns/campaignForm/campaignForm'
import { celebrate, type Reward } from '@/components/campaigns/displayReward/displayReward'
import { choice, isConfirmed, tell, warning } from '@/core/alert/questions'
import { quietly, type ErrorBody } from '@/core/http'
import { t } from '@/core/translations/translate'
import { act, isActing } from '@/services/actions'
import { toCoupon, toEmails, toLead, type Friend } from '@/services/campaigns/product/lead'
import { ProductCampaign } from '@/services/campaigns/product/productCampaign'
import { ProductCampaignSubmit } from '@/services/campaigns/product/productCampaignSubmit'
import type { Campaign } from '@/services/campaigns/records'
import { getEarnedNow, hasOpportunity } from '@/services/campaigns/status'
import type { EmailsAnswer } from '@/services/campaigns/submits'

/** Right quizzes whose points are still to be claimed: trying again repeats the claim alone. */
const passed = new WeakSet<object>()

/** Sends the result and claims the points for a right one, before anybody celebrates them. */
export async function sendQuiz(campaign: Campaign, isRight: boolean) {
  const dialog = CampaignForm.hold()
  // The campaign may come as a reactive proxy, which is another object than its record. The set
  // needs the same key on each try.
  const key = toRaw(campaign)
  const isDone = await act(campaign, 'submit', {
    async send() {
      // After a claim that failed, the key is still there: this post is skipped and the claim
      // alone goes out again.
      if (!passed.has(key)) await quietly(ProductCampaign.postAnswerResult(campaign.id, isRight), isToldByForm)
      if (!isRight) return null
      // Added only once the result has been taken. Any sooner, a result that failed would be
      // skipped on the next try.
      passed.add(key)
      return ProductCampaign.postRewardProduct(campaign.id)
    },
    refused: (failure) => tellClosed(dialog, failure),
    settle(claimed) {
      if (!isRight) return
      passed.delete(key)
      // The server's figure comes first, even a 0; the campaign's own counts only where there is
      // none. What isn't a number becomes 0.
      const points = Number(claimed?.reward ?? campaign.reward) || 0
      Object.assign(campaign, { user_already_answered: true, rewards: points })
      CampaignForm.finish(campaign, dialog)
      celebrate(hasOpportunity(campaign) ? { points, hideClose: true, campaign } : { points })
    },
  })
  // Null means that nothing was settled, which the caller can tell from a quiz that arrived and
  // was wrong.
  if (!isDone) return null
  return isRight ? 'right' : 'wrong'
}

/** The person sees the right answers, and gets no more points: for good, so they are asked first. */
export async function giveUp(campaign: Campaign) {
  const dialog = CampaignForm.hold()
  // Without points there is nothing to lose: `question` is then false and nobody is asked.
  const hasPoints = Number(campaign.reward) > 0
  return act(campaign, 'submit', {
    question: hasPoints && { title: t('QV_POST_PRODUCT_PASS_QUIZZ'), button: warning('POST_JOIN_DOC_VALIDATE') },
    send: () => ProductCampaign.postRewardProduct(campaign.id, 0),
    settle(claimed) {
      // The record is about to count as answered. Without this, the open panel would take that for
      // an answer from another window. A panel that was opened since keeps its own state.
      if (dialog.isOpen()) CampaignForm.noteSent()
      Object.assign(campaign, { user_already_answered: true, rewards: claimed?.reward ?? 0 })
    },
  })
}

function thank(campaign: Campaign, dialog: Held<void>, points: number, more: Partial<Reward> = {}) {
  CampaignForm.finish(campaign, dialog)
  celebrate({ points, campaign, ...more })
}

/** Shows the reason that the server gives. Returns whether there is one. */
const tellReason = (failure: ErrorBody) => {
  // Counts as told, though nothing is shown here: the open form tells it, and `refused` passes it
  // to `tellClosed` for a closed one.
  if (isToldByForm(failure)) return true
  const reason = failure.data && typeof failure.data === 'object' ? failure.data.error : null
  if (reason) tell(reason)
  return Boolean(reason)
}

export function sendLead(campaign: Campaign, friend: Friend, sendOnce: SendOnce) {
  const dialog = CampaignForm.hold()
  return act(campaign, 'submit', {
    send: () =>
      quietly(
        sendOnce(toLead(campaign, friend), (lead) => ProductCampaignSubmit.postProductCampaignSubmit(lead)),
        tellReason,
      ),
    // What was filled in goes back one value to a line, without the empty ones.
    refused: (failure) => tellClosed(dialog, failure, friend.values.filter(Boolean).join('\n')),
    settle(answer) {
      const promised = Number(campaign.reward_by_opportunity) || 0
      // With 0 earned and 50 promised, 50 is shown as points to come; with 30 earned, 30 as points
      // of now; with neither, 0 and nothing to come.
      const earned = getEarnedNow(answer, promised)
      // Some companies look at the lead first.
      thank(campaign, dialog, earned || promised, { isFuture: !earned && promised > 0 })
    },
  })
}

/** Addresses that got nothing. Returns whether there were any. */
function tellProblems({ emailsBlacklisted = [], emailsBlocked = [] }: EmailsAnswer, duration: number) {
  // Both lists may be filled at once, so each has its own message.
  if (emailsBlacklisted.length) tell('SOME_ADRESSES_HAS_BEEN_BLACKLISTED', duration)
  if (emailsBlocked.length) tell('SOME_ADDRESSES_CANT_BE_SENT', duration)
  return emailsBlacklisted.length + emailsBlocked.length > 0
}

function sendEmails(campaign: Campaign, friend: Friend, sendOnce: SendOnce) {
  const dialog = CampaignForm.hold()
  return act(campaign, 'submit', {
    send: () =>
      quietly(
        sendOnce(toEmails(campaign, friend), (mail) => ProductCampaignSubmit.postProductCampaignEmailSubmit(mail)),
        ({ data }) => tellProblems((data ?? {}) as EmailsAnswer, 5000),
      ),
    settle(answer) {
      // A mail that was taken can still have missed some addresses. The message is shorter than
      // after a failure, as the celebration follows.
      tellProblems(answer, 1500)
      thank(campaign, dialog, answer.totalRewards ?? 0, { hideClose: true })
    },
  })
}

function sendEmailsCoupon(campaign: Campaign, friend: Friend, sendOnce: SendOnce) {
  const dialog = CampaignForm.hold()
  return act(campaign, 'submit', {
    send: () =>
      sendOnce(toCoupon(campaign, friend), (coupon) =>
        ProductCampaignSubmit.postProductCampaignEmailCouponSubmit(coupon),
      ),
    failed: 'An error as occured',
    settle({ totalRewards = 0 }) {
      thank(campaign, dialog, totalRewards, { hideClose: true })
    },
  })
}

/** Writes to friends, unless they have had this mail already. Returns whether it is sent. */
export async function writeToFriends(campaign: Campaign, friend: Friend, sendOnce: SendOnce) {
  if (isActing(campaign, 'submit')) return false // their addresses would be known by then
  const dialog = CampaignForm.hold()
  // A coupon goes to the single `email`, which must be filled in by now; other mails go to the
  // whole list.
  const recipients = campaign.has_coupon ? [friend.email!.trim()] : friend.emails
  // Stays null when the check fails, while an empty list means that it found nobody. Only the
  // latter lets the mail go on.
  let known: string[] | null = null
  await act(campaign, 'check', {
    send: () => ProductCampaignSubmit.findDuplicateEmailSubmit(campaign.id, recipients),
    settle: (duplicates) => (known = duplicates.map(({ email }) => email)),
  })
  if (!known) return false
  const [number, button] = [recipients.length, choice('PRODUCT_EMAIL_ALREADY_CONFIRM')]
  // TypeScript doesn't follow the assignment inside `settle` and still takes `known` for null,
  // hence the cast.
  const emails = known as string[]
  if (emails.length) {
    if (!dialog.isOpen()) return false // the mail has just left: there is nothing to mend
    const text = t('PRODUCT_EMAIL_ALREADY_SEND_ERROR_TEXT', { emails: emails.join(',') })
    // One known address holds back the whole mail. The reply to this dialog isn't used: either way
    // nothing is sent, and the list has to be changed first.
    await isConfirmed({ title: t('PRODUCT_EMAIL_ALREADY_SEND_ERROR_TITLE'), text, button })
    return false
  }
  if (number > 1) {
    const text = t('PRODUCT_EMAIL_ALREADY_SEND_TEXT', { number })
    if (!(await isConfirmed({ title: t('PRODUCT_EMAIL_ALREADY_SEND_TITLE'), text, button }))) return false
  }
  return (campaign.has_coupon ? sendEmailsCoupon : sendEmails)(campaign, friend, sendOnce)
}
