/*
 * Runs surveys that are presented live. People join by request with a code, and only members can
 * then answer or attend over the socket. The presenter attends as broadcaster, opens and closes
 * questions, and ends the survey. LiveCampaigns holds what requests and socket events share, and
 * is resumed when the server is ready and stopped when it closes.
 */
import type { CampaignQuestion } from '../../src/services/campaigns/records'
import { Fields, Figure, Free, Scalar } from '../bodies'
import { LiveCampaigns, readAnswer } from '../records/liveCampaigns'
import { defineRoutes, needs, refuse, takes } from '../requests'

/**
 * What comes with a socket event. Events send different parts of it, so all are optional. Of the
 * campaign only the id is used, to look up the stored record.
 */
interface Reference {
  campaign?: { id?: number }
  isBroadcaster?: boolean
  question?: CampaignQuestion
}

/** Surveys that are presented live. Events go over the socket, but answers and results over normal requests. */
export default defineRoutes((server) => {
  const { api, campaigns, live } = server
  const lives = new LiveCampaigns(server)
  api.addHook('onReady', async () => lives.resume())
  api.addHook('onClose', async () => lives.stop())

  // However the survey is ended, the people in the hall hear of it.
  campaigns.all.follow((id) => {
    // A deleted campaign is undefined here and ends the presentation just like one that no longer
    // runs.
    const campaign = campaigns.all.get(id)
    if (lives.isPresented(Number(id)) && !(campaign && campaigns.isRunning(campaign))) lives.end(Number(id))
  })

  api.get('/campaign/live/joined', ({ user }, reply) => {
    const joined = lives.joinedBy(user)
    // Having joined nothing is a normal state, so it gives an empty answer and not an error.
    return joined ? campaigns.record(joined, user) : reply.code(204).send()
  })
  const reading = needs({ id: 'read liveCampaign' })
  api.post('/campaign/live/join/:id(\\d+)', takes({ participationCode: Scalar }, reading), (request) => {
    const { user, named, body } = request
    const campaign = named.liveCampaign
    // Comes before the code, so that latecomers hear that the survey is over even if they mistype
    // it.
    if (!campaigns.isRunning(campaign)) refuse(409, { error: 'UI_LIVE_OVER' })
    if (Number(body.participationCode) !== campaign.participation_code) refuse(403, { error: 'UI_LIVE_WRONG_CODE' })
    lives.join(campaign, user)
  })
  api.delete('/campaign/live/joined/:id(\\d+)', needs({ id: 'leave liveCampaign' }), ({ user, named }) =>
    lives.leave(named.liveCampaign.id, user),
  )
  const answering = takes({ question: Fields({ index: Figure, answer: Free }) }, reading)
  api.post('/campaign/live/answer/:id(\\d+)', answering, (request) => {
    const { user, named, body } = request
    const campaign = named.liveCampaign
    if (!lives.isMember(campaign.id, user)) refuse(403)
    const index = Number(body.question?.index)
    // A missing index becomes NaN, which finds no question and is refused like one past the end.
    const asked = campaign.questions?.[index] ?? refuse(400)
    const answer = readAnswer(asked, body.question?.answer) ?? refuse(400)
    if (!lives.answer(campaign, user, index, answer)) refuse(409, { error: 'UI_LIVE_TOO_LATE' })
  })
  const presenting = needs({ id: 'manage liveCampaign' })
  api.get<{ Params: { index: string } }>('/campaign/live/result/:id(\\d+)/:index(\\d+)', presenting, (request) => {
    const { liveCampaign } = request.named
    const index = Number(request.params.index)
    return liveCampaign.questions?.[index] ? lives.results(liveCampaign, index) : refuse(404)
  })

  // Gives nothing for a missing or unknown id, nor for a campaign without is_event, and the
  // handlers then ignore the event.
  const readEvent = ({ campaign }: Reference) => {
    const found = campaigns.all.get(Number(campaign?.id))
    return found?.is_event ? found : undefined
  }
  live.on('live_campaign_join', (sent: Reference, { person, socket }) => {
    const campaign = readEvent(sent)
    if (!campaign) return
    // Returns for everyone who isn't a broadcaster, member or not, so participants don't get as
    // far as present.
    if (!sent.isBroadcaster) return void (lives.isMember(campaign.id, person) && lives.attend(campaign, socket.id))
    if (campaigns.mayManage(campaign, person) && campaigns.isRunning(campaign)) lives.present(campaign, socket.id)
  })
  live.on('live_campaign_question_answer', (sent: Reference, { person }) => {
    const campaign = readEvent(sent)
    if (campaign && lives.isMember(campaign.id, person)) lives.announceAnswer(campaign, person)
  })

  // Ignores the event without an answer if the sender may not manage the campaign, so the handlers
  // below needn't check that.
  const byPresenter = (event: string, handle: (campaignId: number, sent: Reference) => void) =>
    live.on(event, (sent: Reference, { person }) => {
      const campaign = readEvent(sent)
      if (campaign && campaigns.mayManage(campaign, person)) handle(campaign.id, sent)
    })
  byPresenter('live_campaign_question', (id, { question }) => {
    // Can't be missing, since readEvent has found it in the same call.
    const campaign = campaigns.all.get(id)!
    if (question && campaigns.isRunning(campaign)) lives.open(campaign, question)
  })
  // Opening a question needs a running survey, but closing one and ending the survey don't.
  byPresenter('live_campaign_question_abort', (id) => lives.close(id))
  byPresenter('live_campaign_end', (id) => lives.end(id))
})
