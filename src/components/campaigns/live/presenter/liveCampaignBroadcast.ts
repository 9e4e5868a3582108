import { reactive, watch } from 'vue'
import '@/components/campaigns/followCampaigns'
import { isConfirmed, warning } from '@/core/alert/questions'
import { reading } from '@/core/answerShapes'
import { quietly } from '@/core/http'
import { wait } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { Sockets } from '@/core/sockets'
import { OwnStore } from '@/core/storage'
import { t } from '@/core/translations/translate'
import { onPersonChange } from '@/core/user/person'
import { Campaigns } from '@/services/campaigns/campaigns'
import { liveResultsShape, type LiveQuestion } from '@/services/campaigns/live/results'
import { questionShape, type Campaign, type CampaignQuestion } from '@/services/campaigns/records'
import { CampaignStatuses } from '@/services/campaigns/statuses'
import { findSame } from '@/services/campaigns/survey/sameQuestions'
import { copyRecord } from '@/services/copyRecord'
import { Dispatcher } from '@/services/notifications/topics'
import { renewRecord } from '@/services/registry'

const modalName = 'live-campaign-broadcast'
type BroadcastStep = 'lobby' | 'question' | 'thanks'

/** The questions of each campaign with what was done with them, for whoever closes the screen or reloads the page. */
const key = 'live.asked'
interface Asked {
  questions: LiveQuestion[]
  /** The live was ended. */
  isOver: boolean
}
const getAsked = () => OwnStore.get<Record<number, Asked>>(key) ?? {}

/** What was done with a question. Its words and answers may have been corrected since. */
const getMarks = ({ is_revealed, index, timer, is_broadcasting, is_broadcasted, results }: LiveQuestion) => ({
  is_revealed,
  index,
  timer,
  is_broadcasting,
  is_broadcasted,
  results,
})

const closed = { is_broadcasting: false, is_broadcasted: true }

/** The questions as they are by now, with what was done with them. */
const keepMarks = (questions: CampaignQuestion[], known: LiveQuestion[]) =>
  questions.map((question, index): LiveQuestion => {
    const same = known[findSame(question, index, known)]
    return { ...copyRecord(question), ...(same && getMarks(same)) }
  })

/** A survey on the big screen: its questions are sent to the audience one by one, and the answers shown. */
class LiveCampaignBroadcastService {
  campaign: Campaign | null = null
  questions: LiveQuestion[] = []
  step: BroadcastStep = 'lobby'
  currentQuestionIndex = 0
  areResultsShown = false
  /** Answers that have arrived since the question was sent. */
  liveAnswers = 0
  isEnding = false
  /** It is being found out whether the question was asked before. */
  isSending = false
  /** Until the server has told what was asked so far, this screen goes where the others are. */
  private isCatchingUp = false
  /** What this screen has told and the server not yet heard: until then, ticks are outdated. */
  private unheard = 0
  private stops: (() => void)[] = []

  get question(): LiveQuestion | undefined {
    return this.questions[this.currentQuestionIndex]
  }
  get hasNextQuestion() {
    return this.currentQuestionIndex < this.questions.length - 1
  }
  get totalAnswers() {
    return this.question?.results?.total_answers ?? this.liveAnswers
  }

  show({ campaign }: { campaign: Campaign }) {
    this.disconnect()
    const asked = getAsked()[campaign.id]
    // A survey that was ended and published again begins anew.
    const known = asked?.isOver && campaign.status !== CampaignStatuses.closed ? [] : (asked?.questions ?? [])
    const questions = keepMarks(campaign.questions ?? [], known)
    const open = questions.findIndex((question) => question.is_broadcasting)
    Object.assign(this, { campaign, questions, step: 'lobby', currentQuestionIndex: Math.max(0, open) })
    Object.assign(this, { areResultsShown: false, liveAnswers: 0, isEnding: false, isSending: false })
    Modal.open(modalName)
  }

  /** The live goes on without this screen. */
  close() {
    this.disconnect()
    Modal.close(modalName)
  }

  start() {
    this.disconnect()
    this.stops = [
      Sockets.on(
        'live_campaign_question_tick',
        reading(questionShape, (tick) => this.handleTick(tick)),
      ),
      Sockets.on('live_campaign_question_answer', () => void this.liveAnswers++),
      Sockets.on('connect', () => this.rejoin()),
      // Another screen may have ended it, and some servers don't say which campaign has changed.
      Dispatcher.addListener('update_campaign', ({ campaignId }) => {
        if (!campaignId) void renewRecord(this.campaign!)
      }),
    ]
    this.isCatchingUp = true
    this.rejoin()
    if (this.question) this.question.is_revealed = true
    this.step = 'question'
  }

  async broadcastCurrentQuestion() {
    const { question, currentQuestionIndex: index } = this
    if (!question || this.isSending) return
    this.isSending = true
    const isWanted = await this.mayAsk(index)
    this.isSending = false
    // Another screen may have sent it meanwhile.
    if (!isWanted || question !== this.question || question.is_broadcasting) return
    this.markOpen(index, question.duration)
    await this.tell('live_campaign_question', { question })
  }

  /** Whoever asks again deletes the answers that have come. */
  private async mayAsk(index: number) {
    const answer = Campaigns.getLiveCampaignQuestionResults(this.campaign!.id, index, liveResultsShape)
    const results = await quietly(answer).catch(() => null)
    if (!results?.total_answers) return true
    return isConfirmed({
      title: t('UI_ASK_AGAIN'),
      text: t('UI_ASK_AGAIN_LOSES_X', { count: results.total_answers }),
      button: warning('UI_ASK_AGAIN'),
    })
  }

  /** Only one is open at a time. */
  private markOpen(index: number, timer?: number) {
    for (const other of this.questions) if (other.is_broadcasting) Object.assign(other, closed)
    this.liveAnswers = 0
    const marks = { is_revealed: true, is_broadcasting: true, is_broadcasted: false, results: undefined }
    Object.assign(this.questions[index], { index, timer, ...marks })
  }

  goToAnswers(index: number) {
    this.setCurrentQuestion(index)
    this.areResultsShown = false
  }

  async goToResults(index: number) {
    this.setCurrentQuestion(index)
    this.areResultsShown = true
    const { campaign, question } = this
    if (!campaign || !question) return
    const wasOpen = question.is_broadcasting
    Object.assign(question, closed)
    // Answers count until the server has closed the question.
    if (wasOpen) await this.tell('live_campaign_question_abort')
    const results = await this.readResults(campaign.id, index)
    if (results) question.results = results
  }

  goToNextQuestion() {
    if (this.hasNextQuestion) this.goToAnswers(this.currentQuestionIndex + 1)
  }

  /** The audience hears of it once the campaign is closed. */
  async endLive() {
    const { campaign } = this
    if (!campaign || this.isEnding) return
    this.isEnding = true
    try {
      await Campaigns.putCampaignStatus({ id: campaign.id, status: CampaignStatuses.closed })
      campaign.status = CampaignStatuses.closed
      keepAsked()
      this.send('live_campaign_end')
      this.step = 'thanks'
    } catch {
      // The request has shown the failure. The live can be ended again.
    } finally {
      this.isEnding = false
    }
  }

  private setCurrentQuestion(index: number) {
    this.currentQuestionIndex = index
    if (this.question) this.question.is_revealed = true
  }

  /**
   * The time belongs to the question that was sent, even if another one is on the screen. What another screen has sent
   * shows on this one, too.
   */
  private handleTick({ index, timer }: LiveQuestion) {
    const open = this.questions.findIndex((question) => question.is_broadcasting)
    const questionIndex = index === undefined ? open : Number(index)
    const sent = this.questions[questionIndex]
    if (!sent || this.unheard) return
    const isNew = Boolean(timer) && !sent.is_broadcasting
    if (isNew) this.markOpen(questionIndex)
    if (isNew || this.isCatchingUp) this.goToAnswers(questionIndex)
    sent.timer = timer
    if (!timer) Object.assign(sent, { ...closed, is_revealed: true })
    if (isNew) this.countAnswers()
  }

  /** Joins again after a disconnection or a reload. */
  private async rejoin() {
    this.countAnswers()
    await this.sendAndWait('live_campaign_join', { isBroadcaster: true })
    this.isCatchingUp = false
  }

  /** Those that came while this screen wasn't there. */
  private async countAnswers() {
    const index = this.questions.findIndex((question) => question.is_broadcasting)
    const results = this.campaign && index >= 0 && (await this.readResults(this.campaign.id, index))
    if (results && this.questions[index]?.is_broadcasting)
      this.liveAnswers = Math.max(this.liveAnswers, results.total_answers)
  }

  /** Managers may correct the questions until the first one is asked. */
  follow(questions: CampaignQuestion[]) {
    this.questions = keepMarks(questions, this.questions)
  }

  /** The request tells when it fails; the screen then keeps what it has. */
  private readResults(campaignId: number, index: number) {
    return Campaigns.getLiveCampaignQuestionResults(campaignId, index, liveResultsShape).catch(() => null)
  }

  private send(event: string, more: object = {}, acknowledge?: () => void) {
    if (this.campaign) Sockets.send(event, { campaign: { id: this.campaign.id }, ...more }, acknowledge)
  }

  /** Not every server acknowledges. */
  private sendAndWait(event: string, more: object = {}) {
    return Promise.race([new Promise<void>((resolve) => this.send(event, more, resolve)), wait(1000)])
  }

  private async tell(event: string, more?: object) {
    this.unheard++
    await this.sendAndWait(event, more)
    this.unheard--
  }

  private disconnect() {
    for (const stop of this.stops) stop()
    this.stops = []
  }
}

export const LiveCampaignBroadcast = reactive(new LiveCampaignBroadcastService()) as LiveCampaignBroadcastService
onPersonChange(() => {
  LiveCampaignBroadcast.close()
  Object.assign(LiveCampaignBroadcast, { campaign: null, questions: [] })
})

function keepAsked() {
  const { campaign, questions } = LiveCampaignBroadcast
  if (!campaign) return
  const isOver = campaign.status === CampaignStatuses.closed
  OwnStore.set(key, { ...getAsked(), [campaign.id]: { questions, isOver } })
}
watch(() => LiveCampaignBroadcast.questions, keepAsked, { deep: true })
watch(
  () => LiveCampaignBroadcast.campaign?.questions,
  (questions) => questions && LiveCampaignBroadcast.follow(questions),
)
// Another screen, or the dashboard, has ended it.
watch(
  () => LiveCampaignBroadcast.campaign?.status,
  (status) => {
    if (status === CampaignStatuses.closed && LiveCampaignBroadcast.step === 'question')
      LiveCampaignBroadcast.step = 'thanks'
  },
)
