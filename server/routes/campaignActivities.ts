import { CampaignActivities } from '../records/campaignActivities'
import { CampaignNews } from '../records/campaignNews'
import type { Person } from '../records/people'
import { allowed, defineRoutes, isTrue, pageOf, refuse } from '../requests'

type ById<Body = object> = { Params: { id: number }; Body: Body }

/** Requests of managers about submissions to their campaigns. */
export default defineRoutes((server) => {
  const { api, campaigns, discussions, mails } = server
  const news = new CampaignNews(server)
  const activities = new CampaignActivities(server)
  const managed = (id: number, person: Person) =>
    allowed(activities.find(id), (submit) => activities.mayManage(submit, person))
  const application = (id: number, person: Person) => {
    const submit = managed(id, person)
    return { submit, candidate: submit.application ?? refuse(404) }
  }

  for (const type of ['product', 'recruiting'])
    discussions.support(`${type}_activity`, {
      mayRead: (id, person) => {
        const submit = activities.find(id)
        return Boolean(submit && (submit.personId === person.id || activities.mayManage(submit, person)))
      },
      mayModerate: (id, person) => activities.mayManage(activities.find(id)!, person),
      onComment: (comment) => news.discussed(comment, activities.find(comment.subjectId)!),
    })

  interface List {
    page?: string
    filter?: string
    showAll?: string
  }
  api.get<{ Querystring: List }>('/campaign/activities', ({ user, query }) => {
    const listed = activities.list(user, JSON.parse(query.filter || '{}') ?? {}, isTrue(query.showAll))
    return pageOf(listed, query.page, 10).map((submit) => activities.record(submit, user))
  })

  const decide = (id: number, person: Person) => {
    const { submit, candidate } = application(id, person)
    if (submit.status > 1) refuse(409)
    campaigns.submits.update(submit.id, { status: 2 })
    return { submit, candidate }
  }
  api.post<ById>('/dashboard/recruitments/:id(\\d+)/campaigns/submits/rewards', ({ user, params }) => {
    const { submit } = decide(params.id, user)
    const campaign = activities.campaignOf(submit)!
    // If the application itself didn't give any points, they are given now.
    if (!submit.reward && campaign.reward) {
      campaigns.addPoints(campaign, submit.personId, Number(campaign.reward))
      campaigns.submits.update(submit.id, { reward: Number(campaign.reward) })
    }
    return { new_status: 2 }
  })
  api.post<ById<{ message?: string }>>('/dashboard/recruitments/:id(\\d+)/campaigns/submits/rejects', (request) => {
    const { submit, candidate } = decide(request.params.id, request.user)
    const { message } = request.body
    if (message)
      mails.send({ to: String(candidate.email), subject: activities.campaignOf(submit)!.title, text: message })
    return { new_status: 2 }
  })
  api.put<ById>('/dashboard/recruitments/:id(\\d+)/campaign/submit/relaunch', ({ user, params }) => {
    const { submit, candidate } = application(params.id, user)
    const text = 'Bonjour, pourriez-vous nous envoyer votre CV ? Merci !'
    mails.send({ to: String(candidate.email), subject: activities.campaignOf(submit)!.title, text })
  })

  api.put<ById<{ rating?: number }>>('/dashboard/recruitments/:id(\\d+)/campaign/submit/rating', (request) => {
    const submit = allowed(activities.find(request.params.id), ({ personId }) => personId === request.user.id)
    const rating = ([1, 2, 3] as const).find((one) => one === Number(request.body.rating)) ?? refuse(400)
    campaigns.submits.update(submit.id, { rating })
  })

  type Credit = { Body: { reward?: number | string; userId?: number; rowId?: number } }
  api.put<Credit>('/dashboard/users/rewards/submit', ({ user, body }) => {
    const submit = allowed(campaigns.submits.get(Number(body.rowId)), (one) => activities.mayManage(one, user))
    const reward = Math.round(Number(body.reward))
    if (!Number.isFinite(reward) || submit.personId !== Number(body.userId)) refuse(400)
    campaigns.addPoints(activities.campaignOf(submit)!, submit.personId, reward - submit.reward)
    campaigns.submits.update(submit.id, { reward, isCorrected: true })
    return { reward }
  })
})
