import { reactive, watch } from 'vue'
import '@/components/campaigns/followCampaigns'
import { warning } from '@/core/alert/questions'
import { reading } from '@/core/answerShapes'
import { isLeft } from '@/core/alert/unsavedChanges'
import { noteChanges } from '@/core/changes'
import { Broadcast } from '@/core/dispatcher'
import { quietly } from '@/core/http'
import { later } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { whileHere } from '@/core/router/currentPage'
import { reloadState } from '@/core/router/router'
import { Sockets } from '@/core/sockets'
import { t } from '@/core/translations/translate'
import { catchUp } from '@/core/stagger'
import { onPersonChange } from '@/core/user/person'
import { Campaigns } from '@/services/campaigns/campaigns'
import { begin, isSubmittable, shareOut } from '@/services/campaigns/live/answers'
import { questionShape, type Campaign, type CampaignQuestion } from '@/services/campaigns/records'
import { CampaignStatuses } from '@/services/campaigns/statuses'
import { isKind } from '@/services/campaigns/survey/survey'
import { Drafts } from '@/services/drafts/drafts'
import { renewRecord } from '@/services/registry'

const modalName = 'live-campaign'
type LiveStep = 'join' | 'lobby' | 'question' | 'thanks'

/** What the person has answered last in a campaign: whoever reloads the page isn't asked again. */
type Answered = Pick<CampaignQuestion, 'index' | 'answer'>
const openAnswers = () => new Drafts<Answered>('live.answers')

/** The participant's answer, unless the question has been asked again since. */
function findAnswer(campaignId: number, { index, timer = 0, duration }: CampaignQuestion) {
  const known = openAnswers().get(campaignId)
  const openFor = 1000 * ((duration || 30) - timer + 1)
  return known && known.index === index && Date.now() - Date.parse(known.date) <= openFor ? known.answer : undefined
}

/** The questions of a survey as somebody in the audience gets them, one by one. */
class LiveCampaignService {
  campaign: Campaign | null = null
  question: CampaignQuestion | null = null
  /** It was closed before its answer was sent. */
  unsent: CampaignQuestion | null = null
  participationCode: number | null = null
  step: LiveStep = 'join'
  /** An answer, or the code, is on its way. */
  isBusy = false
  private stops: (() => void)[] = []
  private stopFollowingPhone: (() => void) | null = null

  get isOver() {
    return this.campaign?.status === CampaignStatuses.closed
  }

  reset() {
    Object.assign(this, { campaign: null, question: null, unsent: null, participationCode: null })
    Object.assign(this, { step: 'join', isBusy: false })
  }

  show({ campaign }: { campaign?: Campaign }) {
    this.leave()
    this.reset()
    this.campaign = campaign ?? null
    if (campaign) void renewRecord(campaign) // its card may have been there for hours
    Modal.open(modalName)
  }

  close() {
    this.leave()
    Modal.close(modalName)
  }

  /** Leads back into a live campaign that the person has joined. */
  async find() {
    const { data } = await quietly(Campaigns.getJoinedLiveCampaigns())
    if (!data || Modal.isOpen(modalName)) return
    this.show({ campaign: data })
    this.enter()
  }

  async join() {
    const { campaign, participationCode } = this
    if (!campaign || !participationCode || this.isBusy) return
    this.isBusy = true
    try {
      await Campaigns.postJoinLiveCampaign(campaign.id, participationCode)
      if (this.campaign === campaign && this.step === 'join' && Modal.isOpen(modalName)) this.enter()
    } catch {
      // The request has shown the failure. The code stays, to be corrected, unless the survey is over.
      void renewRecord(campaign)
    } finally {
      this.isBusy = false
    }
  }

  async send() {
    const { campaign, question } = this
    if (!campaign || !question || this.isBusy || !isSubmittable(question)) return
    this.isBusy = true
    if (isKind(question, 'division')) question.answer = shareOut(question).answer
    if (typeof question.answer === 'string') question.answer = question.answer.trim()
    try {
      await Campaigns.putAnswerLiveCampaign(campaign.id, question)
      question.is_answered = true
      openAnswers().set(campaign.id, { index: question.index, answer: question.answer })
      Sockets.send('live_campaign_question_answer', { campaign: { id: campaign.id } })
    } catch {
      // The request has shown the failure. The answer can be sent again while the question is open.
    } finally {
      // The next question may be there already.
      if (this.question === question || !this.question) this.isBusy = false
    }
  }

  async quit() {
    const { campaign } = this
    const title = t('LIVE_CAMPAIGN_COMMON_QUIT_ALERT_TITLE')
    const button = warning('LIVE_CAMPAIGN_COMMON_QUIT_ALERT_BUTTON')
    if (!campaign || !(await isLeft({ title, text: t('LIVE_CAMPAIGN_COMMON_QUIT_ALERT_TEXT'), button }))) return
    const reload = whileHere(reloadState)
    try {
      await quietly(Campaigns.deleteJoinedLiveCampaign(campaign.id))
    } catch {
      // Whoever wants to leave may do so although the server doesn't answer.
      if (!(await isLeft({ title, text: t('UI_LIVE_QUIT_FAILED'), button }))) return
    }
    this.close()
    reload()
  }

  private enter() {
    this.stopFollowingPhone ??= Broadcast.addListener('device:app:onstatechange', ({ isActive }) =>
      isActive ? this.connect() : this.pause(),
    )
    this.connect()
  }

  private connect() {
    this.disconnect()
    if (this.step === 'thanks') return // the survey has ended: nothing to rejoin
    this.step = 'lobby'
    const join = () => this.campaign && Sockets.send('live_campaign_join', { campaign: { id: this.campaign.id } })
    this.stops = [
      Sockets.on('live_campaign_end', () => this.end()),
      Sockets.on(
        'live_campaign_question',
        reading(questionShape, (question) => this.handleQuestion(question)),
      ),
      Sockets.on(
        'live_campaign_question_tick',
        reading(questionShape, (question) => this.handleTick(question)),
      ),
      Sockets.on('live_campaign_question_abort', () => this.handleAbort()),
      Sockets.on('connect', join),
    ]
    join()
  }

  private disconnect() {
    for (const stop of this.stops) stop()
    this.stops = []
  }

  private leave() {
    this.disconnect()
    this.stopFollowingPhone?.()
    this.stopFollowingPhone = null
  }

  /** Stops following the live while the phone shows another application. */
  private pause() {
    if (this.step === 'question') this.handleAbort()
    this.disconnect()
  }

  private handleQuestion(question: CampaignQuestion) {
    Object.assign(this, { question: begin(question), unsent: null, isBusy: false, step: 'question' })
  }

  /** Counts down, and shows the question to whoever was away when it was asked. */
  private handleTick(tick: CampaignQuestion) {
    const isOther = tick.index !== undefined && Number(tick.index) !== Number(this.question?.index)
    if (tick.timer && (!this.question || isOther)) {
      const { unsent } = this
      this.handleQuestion(tick)
      const answer = findAnswer(this.campaign!.id, tick)
      if (answer !== undefined) Object.assign(this.question!, { answer, is_answered: true })
      // Their phone has shown something else meanwhile.
      else if (unsent && unsent.index === tick.index) this.question!.answer = unsent.answer
    }
    if (isOther && !tick.timer) return // meant for a presenter in the same window
    if (this.question) this.question.timer = tick.timer
    if (!tick.timer) this.handleAbort()
  }

  /** The form stays until the lobby has taken its place. */
  private handleAbort() {
    if (this.step !== 'question') return
    this.keepUnsent()
    const { question } = this
    this.step = 'lobby'
    later(() => {
      if (this.question === question) this.question = null
    })
  }

  private keepUnsent() {
    const { question } = this
    if (question?.answer != null && !question.is_answered) this.unsent = question
  }

  end() {
    this.keepUnsent()
    this.step = 'thanks'
    this.question = null
    noteChanges(['campaigns'])
    if (this.campaign) void renewRecord(this.campaign) // its card no longer invites
  }
}

export const LiveCampaign = reactive(new LiveCampaignService()) as LiveCampaignService
// Nobody joins in the place of the one before.
onPersonChange(() => {
  LiveCampaign.close()
  LiveCampaign.reset()
})

// Its end may have been missed.
catchUp(() => {
  const { campaign } = LiveCampaign
  if (campaign && Modal.isOpen(modalName)) void renewRecord(campaign)
})

// The dashboard can end it, too.
watch(
  () => LiveCampaign.isOver && ['lobby', 'question'].includes(LiveCampaign.step),
  (isEnded) => isEnded && LiveCampaign.end(),
)
