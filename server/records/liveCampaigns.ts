/*
 * Runs surveys that are presented live, one open question at a time. `present` creates a session
 * in the store, `open` gives it a question and an end time, and a chain of timers sends the
 * remaining seconds to participants and presenters until `tick` or `close` clears that time.
 * Answers are checked by `readAnswer`, stored in the campaign's submissions by `answer`, and added
 * up by `results`. Sessions and members are kept in the store, but the timers and the set of
 * running campaigns are in memory, so `resume` has to rebuild them.
 */
import type { CampaignQuestion, GivenAnswer } from '../../src/services/campaigns/records'
import { findSame } from '../../src/services/campaigns/survey/sameQuestions'
import type { LiveQuestionResults } from '../../src/services/campaigns/live/results'
import type { Server } from '../server'
import type { Entity } from '../store'
import { smallestGroup, type StoredCampaign } from './campaigns'
import type { Person } from './people'

/** A campaign that is being presented. The current question is open until `endsAt`, or closed if there is none. */
interface Session extends Entity {
  /**
   * The id of the campaign, so a campaign has at most one session.
   */
  id: number
  /**
   * Missing until the first question is opened. It stays after closing, so that screens can still
   * show the last question.
   */
  index?: number
  /** The places of all questions that were asked so far. */
  asked?: number[]
  /** Milliseconds since 1970. */
  endsAt?: number | null
  /** The people whose answer to the current question was announced to the presenter. */
  heard?: number[]
}

const second = 1000
/**
 * In seconds, for questions without a usable duration of their own.
 */
const usualDuration = 30
const audienceOf = (campaignId: number) => `live:${campaignId}:audience`
const presenterOf = (campaignId: number) => `live:${campaignId}:presenter`

/**
 * Both ends are included. A missing bound becomes NaN, and every comparison with it fails, so
 * nothing is accepted.
 */
const isNumberIn = (value: unknown, [from, to]: [unknown, unknown]) =>
  typeof value === 'number' && value >= Number(from) && value <= Number(to)

/** The answer in the form in which it is stored, or null if it isn't valid. */
export function readAnswer({ type, answers = [], points = 0 }: CampaignQuestion, answer: unknown): GivenAnswer {
  // Goes through the question's own answers, not through what was sent: unknown keys are dropped,
  // and missing ones are read as undefined.
  const ofPositions = (read: (value: unknown) => unknown) =>
    Object.fromEntries(answers.map((_, position) => [position, read((answer as object | null)?.[position as never])]))
  switch (type?.type) {
    case 'radio':
      return isNumberIn(answer, [0, answers.length - 1]) ? (answer as number) : null
    case 'range':
      return isNumberIn(answer, [answers[0]?.min, answers[0]?.max]) ? (answer as number) : null
    case 'checkbox': {
      // Anything but true counts as not ticked. With three answers, { 0: true, 2: 1 } becomes { 0:
      // true, 1: false, 2: false }. If nothing is ticked, the question is unanswered.
      const ticked = ofPositions((value) => value === true) as Record<string, boolean>
      return Object.values(ticked).includes(true) ? ticked : null
    }
    case 'division': {
      // What isn't a number counts as 0. With 10 points, 6 and 4 are accepted, while 7 and 4 make
      // 11 and are refused. Fewer points than allowed are fine, even none.
      const given = ofPositions((value) => Number(value) || 0) as Record<string, number>
      const all = Object.values(given)
      const isFair = all.every((value) => value >= 0) && all.reduce((total, value) => total + value, 0) <= points
      return isFair ? given : null
    }
    default:
      return typeof answer === 'string' && answer.trim() ? answer.trim() : null
  }
}

/**
 * Words keep their inner hyphens and apostrophes, and case doesn't matter: "Oui, oui peut-être"
 * gives oui 2 and peut-être 1, with a total of 3.
 */
function countWords(texts: string[]) {
  const words = new Map<string, number>()
  const all = texts.flatMap(
    (text) => text.toLocaleLowerCase('fr').match(/[\p{L}\p{N}]+(?:[-’'][\p{L}\p{N}]+)*/gu) ?? [],
  )
  for (const word of all) words.set(word, (words.get(word) ?? 0) + 1)
  return { words: Object.fromEntries(words), total: all.length }
}

/**
 * Expects `given` without the people who haven't answered, because its length is the total for
 * each kind of question.
 */
function getResults({ type, answers = [] }: CampaignQuestion, given: GivenAnswer[]): LiveQuestionResults {
  const total = given.length
  const at = (answer: GivenAnswer, position: number) => (answer as Record<string, unknown> | null)?.[position]
  switch (type?.type) {
    case 'radio':
    case 'checkbox': {
      // A radio answer is itself a position, while a checkbox answer is a record by position.
      // Several boxes can be ticked, so those counts may add up to more than the total.
      const isChosen = (answer: GivenAnswer, position: number) =>
        type.type === 'radio' ? answer === position : at(answer, position) === true
      const countOf = (position: number) => given.filter((answer) => isChosen(answer, position)).length
      return {
        total_answers: total,
        answers: answers.map(({ title }, position) => ({ title, total_checked: countOf(position), total })),
      }
    }
    case 'division': {
      const pointsOf = (position: number) => given.reduce<number>((sum, one) => sum + Number(at(one, position) ?? 0), 0)
      return {
        total_answers: total,
        answers: answers.map(({ title }, position) => ({ title, total_points: pointsOf(position) })),
      }
    }
    case 'range': {
      const range_result: Record<string, number> = {}
      // Counts how often each value was chosen: 3, 3 and 5 give { 3: 2, 5: 1 }.
      for (const answer of given) range_result[`${answer}`] = (range_result[`${answer}`] ?? 0) + 1
      return { total_answers: total, answers: [{ range_result, total_answers: total }] }
    }
    default: {
      const { words, total: total_words } = countWords(given.map(String))
      return { total_answers: total, answers: { words }, total_words }
    }
  }
}

/** Surveys that are presented live: their participants, the current question and its time. */
export class LiveCampaigns {
  /**
   * The next tick of each campaign, by campaign id.
   */
  private readonly timers = new Map<number, NodeJS.Timeout>()

  constructor(private readonly server: Server) {}

  private get sessions() {
    return this.server.store.collection<Session>('live_sessions')
  }
  private get members() {
    return this.server.store.collection<{ id: string; campaignId: number; personId: number }>('live_members')
  }

  /** After a restart of the server, open questions continue and end at the planned time. */
  resume() {
    for (const { id } of this.sessions.all()) {
      this.server.live.runningCampaigns.add(id)
      // A question whose time ran out in the meantime gets a last tick with 0 and is closed. One
      // without an end time is left alone.
      this.tick(id)
    }
  }

  /**
   * The sessions keep their end times, which `resume` needs.
   */
  stop() {
    for (const timer of this.timers.values()) clearTimeout(timer)
  }

  join({ id: campaignId }: StoredCampaign, { id: personId }: Person) {
    const id = `${campaignId}/${personId}`
    // Removed first, so that the campaign joined last is at the end of the list.
    this.members.remove(id)
    this.members.insert({ id, campaignId, personId })
  }

  leave(campaignId: number, { id: personId }: Person) {
    this.members.remove(`${campaignId}/${personId}`)
    // One person can have several screens connected, and each must stop receiving the questions.
    for (const socket of this.server.live.io.sockets.sockets.values())
      if ((socket.data.person as Person).id === personId) void socket.leave(audienceOf(campaignId))
  }

  joinedBy({ id: personId }: Person) {
    const { campaigns, live } = this.server
    // A membership can outlast the presentation, so both the running set and the campaign itself
    // are asked. Among those left, the one joined last wins.
    const joined = this.members.filter((one) => one.personId === personId && live.runningCampaigns.has(one.campaignId))
    return joined
      .map(({ campaignId }) => campaigns.all.get(campaignId))
      .findLast((one) => one && campaigns.isRunning(one))
  }

  isMember(campaignId: number, { id }: Person) {
    return Boolean(this.members.get(`${campaignId}/${id}`))
  }

  /** Starts the presentation, or adds another screen to it. */
  present(campaign: StoredCampaign, socketId: string) {
    const { live } = this.server
    live.io.in(socketId).socketsJoin(presenterOf(campaign.id))
    // An existing session is kept. A new one would lose the current question and the list of those
    // asked.
    if (!this.sessions.get(campaign.id)) this.sessions.insert({ id: campaign.id })
    live.runningCampaigns.add(campaign.id)
    // A second screen, or one that was away, learns what was asked. The current question comes last.
    const { index, asked = [] } = this.sessions.get(campaign.id)!
    for (const earlier of asked)
      if (earlier !== index)
        live.io.to(socketId).emit('live_campaign_question_tick', this.describe(campaign, earlier, 0))
    // Before the first question there is nothing to show, and `getOpen` would fall back to
    // question 0.
    if (index !== undefined) this.sendTick(campaign, [socketId])
  }

  /** Adds a participant's screen. It immediately gets the current question, or the message that it is closed. */
  attend(campaign: StoredCampaign, socketId: string) {
    const { io } = this.server.live
    io.in(socketId).socketsJoin(audienceOf(campaign.id))
    const reference = { campaign: { id: campaign.id } }
    if (this.server.campaigns.statusOf(campaign) === 3) io.to(socketId).emit('live_campaign_end', reference)
    else if (this.sessions.get(campaign.id)?.endsAt) this.sendTick(campaign, [socketId])
    else io.to(socketId).emit('live_campaign_question_abort', reference)
  }

  open(campaign: StoredCampaign, sent: CampaignQuestion) {
    const sentIndex = Number(sent.index)
    // A question sent with its title is looked up among the stored ones, starting from the sent
    // place. Without a title, the place alone decides.
    const index = sent.title === undefined ? sentIndex : findSame(sent, sentIndex, campaign.questions ?? [])
    const question = campaign.questions?.[index]
    const { index: current, endsAt, asked = [] } = this.sessions.get(campaign.id) ?? {}
    // Another screen has just sent it: people are answering.
    if (!question || (current === index && endsAt)) return
    // Comes after the check above, because otherwise a second screen would erase the answers that
    // are just arriving.
    this.forgetAnswers(campaign, index)
    const duration = Number(question.duration) || usualDuration
    // `heard` is left out, so announcements start afresh. A repeated question keeps its place in
    // `asked`: [0, 1, 2] and 1 remain [0, 1, 2].
    this.sessions.insert({
      id: campaign.id,
      index,
      endsAt: Date.now() + duration * second,
      asked: [...new Set([...asked, index])],
    })
    // The presenters hear of it with the first tick, one second later.
    this.server.live.io.to(audienceOf(campaign.id)).emit('live_campaign_question', this.getOpen(campaign))
    this.wait(campaign.id, second)
  }

  close(campaignId: number) {
    clearTimeout(this.timers.get(campaignId))
    // Must precede `sendTick`, which then reports 0 seconds and marks the question as finished.
    this.sessions.update(campaignId, { endsAt: null })
    this.tellAudience(campaignId, 'live_campaign_question_abort')
    // The other screens of the presentation close it, too.
    const campaign = this.server.campaigns.all.get(campaignId)
    if (campaign && this.sessions.get(campaignId)?.index !== undefined)
      this.sendTick(campaign, [presenterOf(campaignId)])
  }

  isPresented(campaignId: number) {
    return Boolean(this.sessions.get(campaignId))
  }

  end(campaignId: number) {
    clearTimeout(this.timers.get(campaignId))
    this.sessions.remove(campaignId)
    this.server.live.runningCampaigns.delete(campaignId)
    this.members.removeWhere((member) => member.campaignId === campaignId)
    this.tellAudience(campaignId, 'live_campaign_end')
  }

  /** Returns false if the question is already closed. A second answer by the same person replaces the first. */
  answer(campaign: StoredCampaign, person: Person, index: number, answer: GivenAnswer) {
    const { campaigns, now } = this.server
    const session = this.sessions.get(campaign.id)
    // The stored end time decides, not the clock: an answer counts until `tick` or `close` has
    // cleared it.
    if (session?.index !== index || !session.endsAt) return false
    const own = this.submitOf(campaign, person)
    // Built anew from the campaign's questions. The current place gets the new answer, the others
    // keep the person's earlier entry or the bare question.
    const answers = (campaign.questions ?? []).map((question, position) =>
      position === index ? { ...question, answer } : (own?.answers?.[position] ?? question),
    )
    if (own) campaigns.submits.update(own.id, { answers })
    else {
      // The reward comes with the first submission. Later answers update that record and bring no
      // more points.
      const reward = Number(campaign.reward) || 0
      campaigns.addPoints(campaign, person.id, reward)
      const common = { campaignId: campaign.id, personId: person.id, created_at: now(), status: 1, reward }
      campaigns.submits.insert({ kind: 'survey', ...common, answers, isAnonymous: Boolean(campaign.anonymous) })
    }
    return true
  }

  /**
   * Tells the presenter that somebody has answered the current question. After a lost connection, the client may still
   * announce an answer to an earlier one.
   */
  announceAnswer(campaign: StoredCampaign, person: Person) {
    const { index = -1, heard = [] } = this.sessions.get(campaign.id) ?? {}
    // The claim is checked against the stored answer, so `answer` must have run first. Without a
    // session, place -1 finds nothing. `heard` keeps a changed answer from being announced twice.
    const isNew = this.submitOf(campaign, person)?.answers?.[index]?.answer != null && !heard.includes(person.id)
    if (!isNew) return
    this.sessions.update(campaign.id, { heard: [...heard, person.id] })
    const { io } = this.server.live
    io.to(presenterOf(campaign.id)).emit('live_campaign_question_answer', { campaign: { id: campaign.id } })
  }

  /**
   * While people answer anonymously, they are only counted: the next figure would tell who has chosen what. So would the
   * answers of a few.
   */
  results(campaign: StoredCampaign, index: number) {
    const all = this.server.campaigns.submitsOf(campaign.id).map(({ answers }) => answers?.[index]?.answer ?? null)
    const given = all.filter((answer) => answer !== null)
    const { index: current, endsAt } = this.sessions.get(campaign.id) ?? {}
    const isOpen = current === index && Boolean(endsAt)
    // With 5 anonymous answers to an open question, the figures are computed from an empty list,
    // while `total_answers` and `waiting` are both 5. If nobody has answered, `waiting` is 0 and
    // the list is empty anyway.
    const waiting = campaign.anonymous && (isOpen || given.length < smallestGroup) ? given.length : 0
    return {
      ...getResults(campaign.questions![index], waiting ? [] : given),
      total_answers: given.length,
      waiting,
    }
  }

  private submitOf({ id }: StoredCampaign, person: Person) {
    return this.server.campaigns.submitsOf(id).find(({ personId }) => personId === person.id)
  }

  /** Deletes the earlier answers when a question is asked again. */
  private forgetAnswers({ id }: StoredCampaign, index: number) {
    const { submits } = this.server.campaigns
    for (const submit of this.server.campaigns.submitsOf(id)) {
      // The submission itself remains, so answering again updates it and doesn't earn the reward
      // twice.
      const answers = submit.answers?.map((one, position) => (position === index ? { ...one, answer: null } : one))
      submits.update(submit.id, { answers })
    }
  }

  /**
   * Needs a session. Rounding hides small delays of the timer: 28,960 ms left are still shown as
   * 29. A time in the past gives 0.
   */
  private getOpen(campaign: StoredCampaign) {
    const { index = 0, endsAt } = this.sessions.get(campaign.id)!
    return this.describe(campaign, index, endsAt ? Math.max(0, Math.round((endsAt - Date.now()) / second)) : 0)
  }

  private describe(campaign: StoredCampaign, index: number, timer: number) {
    const marks = { is_revealed: true, is_broadcasting: timer > 0, is_broadcasted: timer === 0 }
    return { ...campaign.questions![index], index, timer, ...marks }
  }

  private tellAudience(campaignId: number, event: string) {
    this.server.live.io.to(audienceOf(campaignId)).emit(event, { campaign: { id: campaignId } })
  }

  /**
   * Returns the seconds it has sent, so that `tick` decides by the same figure that the screens
   * show.
   */
  private sendTick(campaign: StoredCampaign, to = [audienceOf(campaign.id), presenterOf(campaign.id)]) {
    const question = this.getOpen(campaign)
    this.server.live.io.to(to).emit('live_campaign_question_tick', question)
    return question.timer
  }

  private wait(campaignId: number, delay: number) {
    // Keeps one chain per campaign. Otherwise the ticks of a previous question would go on beside
    // the new ones.
    clearTimeout(this.timers.get(campaignId))
    this.timers.set(
      campaignId,
      setTimeout(() => this.tick(campaignId), delay),
    )
  }

  private tick(campaignId: number) {
    const campaign = this.server.campaigns.all.get(campaignId)
    const endsAt = this.sessions.get(campaignId)?.endsAt
    // Ends the chain when the campaign is gone or the question was closed in the meantime.
    if (!campaign || !endsAt) return
    const left = this.sendTick(campaign)
    // Aims at the moment when one second less is left, reckoned from the end time, so that delays
    // don't add up. With 28,960 ms left, 29 was sent and the next tick comes after 960 ms.
    if (left) this.wait(campaignId, endsAt - (left - 1) * second - Date.now())
    else this.sessions.update(campaignId, { endsAt: null })
  }
}
