import { reactive, watch } from 'vue'
import { wait } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { Sockets } from '@/core/sockets'
import { TabStore } from '@/core/storage'
import { User } from '@/core/user/user'
import { Campaigns } from '@/services/campaigns/campaigns'
import type { LiveQuestion, LiveQuestionResults } from '@/services/campaigns/live/results'
import { CampaignStatuses, type Campaign } from '@/services/campaigns/records'
import { copyRecord } from '@/services/copy'

const modalName = 'live-campaign-broadcast'
type BroadcastStep = 'lobby' | 'question' | 'thanks'

/** The questions of each campaign with what was done with them, for whoever closes the screen or reloads the page. */
const key = 'live.asked'
interface Asked {
  questions: LiveQuestion[]
  /** The live was ended. */
  isOver: boolean
}
const getAsked = () => TabStore.get<Record<number, Asked>>(key) ?? {}
User.onPersonChange(() => TabStore.remove(key))

/** What was done with a question. Its words and answers may have been corrected since. */
const getMarks = ({ is_revealed, index, timer, is_broadcasting, is_broadcasted, results }: LiveQuestion) => ({
  is_revealed,
  index,
  timer,
  is_broadcasting,
  is_broadcasted,
  results,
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
    const questions = (campaign.questions ?? []).map((question, index): LiveQuestion => {
      const isKnown = known[index]?.title === question.title
      return { ...copyRecord(question), ...(isKnown && getMarks(known[index])) }
    })
    const open = questions.findIndex((question) => question.is_broadcasting)
    Object.assign(this, { campaign, questions, step: 'lobby', currentQuestionIndex: Math.max(0, open) })
    Object.assign(this, { areResultsShown: false, liveAnswers: 0, isEnding: false })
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
      Sockets.on('live_campaign_question_tick', (tick: LiveQuestion) => this.handleTick(tick)),
      Sockets.on('live_campaign_question_answer', () => void this.liveAnswers++),
      Sockets.on('connect', () => this.rejoin()),
    ]
    this.rejoin()
    if (this.question) this.question.is_revealed = true
    this.step = 'question'
  }

  broadcastCurrentQuestion() {
    const { question, currentQuestionIndex: index } = this
    if (!question) return
    // Only one is open at a time.
    for (const other of this.questions)
      if (other.is_broadcasting) Object.assign(other, { is_broadcasting: false, is_broadcasted: true })
    this.liveAnswers = 0
    Object.assign(question, { index, timer: question.duration, is_broadcasting: true, is_broadcasted: false })
    this.send('live_campaign_question', { question })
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
    Object.assign(question, { is_broadcasting: false, is_broadcasted: true })
    // Answers count until the server has closed the question.
    if (wasOpen) await this.sendAndWait('live_campaign_question_abort')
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
      Campaigns.resetCache()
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

  /** The time belongs to the question that was sent, even if another one is on the screen. */
  private handleTick({ index, timer }: LiveQuestion) {
    const sent = this.questions.find((question) => question.is_broadcasting)
    if (!sent || (index !== undefined && Number(index) !== sent.index)) return
    sent.timer = timer
    if (!timer) Object.assign(sent, { is_broadcasting: false, is_broadcasted: true })
  }

  /** Joins again after a disconnection or a reload, and counts the answers that have come meanwhile. */
  private async rejoin() {
    this.send('live_campaign_join', { isBroadcaster: true })
    const sent = this.questions.find((question) => question.is_broadcasting)
    const results = sent && this.campaign && (await this.readResults(this.campaign.id, sent.index!))
    if (results && sent.is_broadcasting) this.liveAnswers = Math.max(this.liveAnswers, results.total_answers)
  }

  /** The request tells when it fails; the screen then keeps what it has. */
  private readResults(campaignId: number, index: number) {
    return Campaigns.getLiveCampaignQuestionResults<LiveQuestionResults>(campaignId, index).catch(() => null)
  }

  private send(event: string, more: object = {}, acknowledge?: () => void) {
    if (this.campaign) Sockets.send(event, { campaign: { id: this.campaign.id }, ...more }, acknowledge)
  }

  private sendAndWait(event: string) {
    return Promise.race([new Promise<void>((resolve) => this.send(event, {}, resolve)), wait(1000)])
  }

  private disconnect() {
    for (const stop of this.stops) stop()
    this.stops = []
  }
}

export const LiveCampaignBroadcast = reactive(new LiveCampaignBroadcastService()) as LiveCampaignBroadcastService

function keepAsked() {
  const { campaign, questions } = LiveCampaignBroadcast
  if (!campaign) return
  const isOver = campaign.status === CampaignStatuses.closed
  TabStore.set(key, { ...getAsked(), [campaign.id]: { questions, isOver } })
}
watch(() => LiveCampaignBroadcast.questions, keepAsked, { deep: true })
