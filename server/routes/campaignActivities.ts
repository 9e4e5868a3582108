/*
 * Lets campaign managers list submissions, accept or reject them, write to candidates, rate them
 * and correct their points. For requests about one submission, the rights check finds it and hands
 * it over in `named`; the handlers then change it in the submissions collection and book points
 * through `addPoints`. Accepting and rejecting share `decide`, which has to run before points or
 * mails, so that a submission decided earlier stops the request.
 */
import { Figure, LongText, Named, OneOf } from '../bodies'
import { CampaignActivities } from '../records/campaignActivities'
import { CampaignNews } from '../records/campaignNews'
import type { Submit } from '../records/campaigns'
import { defineRoutes, isTrue, needs, pageOf, refuse, takes } from '../requests'

const managing = needs({ id: 'manage submit' })

/** Requests of managers about submissions to their campaigns. */
export default defineRoutes((server) => {
  const { api, campaigns, discussions, mails } = server
  const news = new CampaignNews(server)
  const activities = new CampaignActivities(server)
  const candidateOf = ({ application }: Submit) => application ?? refuse(404)

  for (const type of ['product', 'recruiting'])
    discussions.support(`${type}_activity`, {
      // Readers are the person who made the submission and those who may manage it; an id that
      // finds nothing gives false.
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
    // The text `null` parses to null, hence the second fallback to an empty filter.
    const listed = activities.list(user, JSON.parse(query.filter || '{}') ?? {}, isTrue(query.showAll))
    return pageOf(listed, query.page, 10).map((submit) => activities.record(submit, user))
  })

  // Closes an application with status 2 and returns its candidate. A submission without an
  // application gives 404, and one with status 2 or more gives 409 with the earlier outcome, both
  // before anything is written.
  function decide(submit: Submit, isHired: boolean) {
    const candidate = candidateOf(submit)
    if (submit.status > 1) refuse(409, { error: submit.isHired ? 'REFUSED_ACCEPTED' : 'REFUSED_DECLINED' })
    campaigns.submits.update(submit.id, { status: 2, isHired })
    return candidate
  }
  api.post('/dashboard/recruitments/:id(\\d+)/campaigns/submits/rewards', managing, ({ named: { submit } }) => {
    decide(submit, true)
    const campaign = activities.campaignOf(submit)!
    // If the application itself didn't give any points, they are given now.
    if (!submit.reward && campaign.reward) {
      campaigns.addPoints(campaign, submit.personId, Number(campaign.reward))
      campaigns.submits.update(submit.id, { reward: Number(campaign.reward) })
    }
    return { new_status: 2 }
  })
  api.post(
    '/dashboard/recruitments/:id(\\d+)/campaigns/submits/rejects',
    takes({ message: LongText }, managing),
    ({ named: { submit }, body: { message: text } }) => {
      const { email } = decide(submit, false)
      if (text) mails.send({ to: String(email), subject: activities.campaignOf(submit)!.title, text })
      return { new_status: 2 }
    },
  )
  api.put('/dashboard/recruitments/:id(\\d+)/campaign/submit/relaunch', managing, ({ named: { submit } }) => {
    const text = 'Bonjour, pourriez-vous nous envoyer votre CV ? Merci !'
    mails.send({ to: String(candidateOf(submit).email), subject: activities.campaignOf(submit)!.title, text })
  })

  api.put(
    '/dashboard/recruitments/:id(\\d+)/campaign/submit/rating',
    takes({ rating: OneOf(1, 2, 3) }, needs({ id: 'own submit' })),
    ({ named, body }) => {
      campaigns.submits.update(named.submit.id, { rating: body.rating ?? refuse(400) })
    },
  )

  const crediting = takes({ rowId: Named('manage submit'), userId: Named('know person'), reward: Figure })
  api.put('/dashboard/users/rewards/submit', crediting, ({ named: { submit, person }, body }) => {
    const reward = Math.round(body.reward ?? refuse(400))
    // The two ids arrive separately, so the person has to match the submission.
    if (!campaigns.isNamed(submit, person.id)) refuse(400)
    // Books the difference to what was given before: correcting 30 to 50 adds 20, and then 50 to
    // 10 takes 40 away.
    campaigns.addPoints(activities.campaignOf(submit)!, submit.personId, reward - submit.reward)
    campaigns.submits.update(submit.id, { reward, isCorrected: true })
    return { reward }
  })
})
