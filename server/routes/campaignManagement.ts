import type { Campaign, CampaignFilter, CampaignQuestion, CampaignType } from '../../src/services/campaigns/records'
import { CampaignExports } from '../records/campaignExports'
import { CampaignNews } from '../records/campaignNews'
import { type StoredCampaign, type Submit, isManager, withPicture } from '../records/campaigns'
import type { SentFile } from '../records/files'
import type { Link } from '../records/links'
import type { Person } from '../records/people'
import { type Cell, csv, sendFile } from '../exports'
import { defineRoutes, download, isTrue, needs, pageOf, paging, refuse } from '../requests'

/** A campaign as its form sends it, with stored files and new uploads. */
interface CampaignForm extends Omit<
  Partial<Campaign>,
  'documents' | 'social_medias' | 'image' | 'email_attachments' | 'coworkerPicture' | 'link'
> {
  image?: SentFile | null
  documents?: SentFile[]
  attachments?: SentFile[]
  social_medias?: SentFile[]
  social_medias_attachments?: SentFile[]
  email_attachments?: SentFile[]
  coworkerPicture?: SentFile | null
  link?: (Partial<Link> & { attachmentId?: number }) | null
  socialNetworks?: { name: NonNullable<Campaign['networks']>[number]['name']; checked?: boolean }[]
}

interface List {
  status?: CampaignFilter
  page?: string
  showAll?: string
  opportunity?: string
}

type Type = Exclude<CampaignType, 'mission'>

/** The addresses for listing, creating and changing campaigns of each kind. */
const addresses: [type: Type, list: string, write: string, change: string][] = [
  ['product', '/product/campaigns', '/products/campaigns', '/products/:id(\\d+)/campaign'],
  ['recruiting', '/recruitment/campaigns', '/recruitments/campaigns', '/recruitments/:id(\\d+)/campaign'],
  ['social', '/socials', '/socials', '/socials/:id(\\d+)'],
  ['survey', '/survey/campaigns', '/surveys/campaigns', '/surveys/:id(\\d+)/campaign'],
]

const perPage = 10
/** Members that aren't stored: they are computed for each reader, or only used by the form. */
const derived = [
  ...['id', 'type', 'owner', 'assistants', 'image', 'documents', 'attachments', 'social_medias', 'link', 'networks'],
  ...['social_medias_attachments', 'socialNetworks', 'workspace_for_internal', 'documents_removed', 'likes', 'likers'],
  ...[
    'comments',
    'alreadyLiked',
    'submits',
    'submits_count',
    'users',
    'social_medias_removed',
    'rewards',
    'created_at',
  ],
  ...['canParticipate', 'user_already_answered', 'total_rewards', 'user_link', 'share_link', 'is_assistant'],
  ...['email_attachments', 'coworkerPicture', 'total_clicks', 'totalUserClicks', 'totalPodiumClicks'],
  ...['total_unique_answers', 'total_answers_correct', 'total_answers_incorrect', 'participants', 'applications'],
  ...['total_direct_cooptation', 'direct_cooptations_count', 'total_share_rewards', 'sharers'],
  ...['workspaces_target_selected', 'levels_target_selected', 'user_organizational_units_target_selected'],
]

const asked = (questions?: CampaignQuestion[] | null) =>
  (questions ?? []).filter(({ type }) => type?.type !== 'free_text')

/** A person's answer as text. */
function answerText({ type, answer, answers = [], files }: CampaignQuestion) {
  if (type?.type === 'file') return files?.map(({ name }) => name).join(', ')
  if (answer == null) return ''
  if (type?.type === 'radio') return answers[Number(answer)]?.title
  if (typeof answer !== 'object') return String(answer)
  const chosen = Object.entries(answer).filter(([, value]) => value)
  const toText = ([position, value]: [string, unknown]) =>
    value === true ? answers[Number(position)]?.title : `${answers[Number(position)]?.title} : ${value}`
  return chosen.map(toText).join(', ')
}

/** Requests of campaign managers. */
export default defineRoutes((server) => {
  const { api, campaigns, files, people, now } = server
  const news = new CampaignNews(server)
  const exports = new CampaignExports(server)

  // The menus of people who are put in charge of a campaign, or no longer are, follow at once.
  campaigns.all.follow((id, before) => {
    const [former, current] = [before, campaigns.all.get(id)].map((one) => one?.assistantIds ?? [])
    const concerned = [...former, ...current].filter((one) => former.includes(one) !== current.includes(one))
    server.live.notify(concerned, 'update_workspace_rules', { people: concerned.length })
  })

  const filterOf = (campaign: StoredCampaign): CampaignFilter => {
    const status = campaigns.statusOf(campaign)
    if (status > 1) return status === 2 ? 'running' : 'closed'
    return campaign.startDate ? 'coming' : 'draft'
  }

  /** Stores a copy of the link, as its title and picture can be changed for each campaign. */
  function keepLink(link: CampaignForm['link'], person: Person, known?: StoredCampaign) {
    const stored = server.links.all.get(server.links.take(link, person, known?.linkId))
    if (!link || !stored) return null
    const { title = '', description = '', picture_url = '' } = link
    const isSame = stored.title === title && stored.description === description && stored.picture_url === picture_url
    return isSame
      ? stored.id
      : server.links.all.insert({ ...stored, title, description, picture_url, id: undefined }).id
  }

  function toStored(form: CampaignForm, person: Person, known?: StoredCampaign): Partial<StoredCampaign> {
    const fields = Object.fromEntries(Object.entries(form).filter(([name]) => !derived.includes(name)))
    const take = (kept: number[] = [], ...lists: (SentFile[] | undefined)[]) =>
      files.take(
        lists.flatMap((list) => list ?? []),
        person,
        { kept },
      )
    const takeOne = (file: SentFile | null | undefined, kept?: number | null) =>
      file === undefined ? kept : (take(kept ? [kept] : [], file ? [file] : [])[0] ?? null)
    const pictureIds: number[] = []
    const questions = form.questions?.map((question) => ({
      ...question,
      answers: question.answers?.map((answer) => {
        const [id] = take(known?.pictureIds, answer.document ? [answer.document as SentFile] : [])
        if (!id) return answer
        pictureIds.push(id)
        const [document] = files.records([id])
        return { ...answer, document, attachment: document }
      }),
    }))
    if (form.link?.attachmentId && files.attachments.get(form.link.attachmentId)?.personId === person.id)
      pictureIds.push(form.link.attachmentId)
    else if (form.link?.id === known?.linkId) pictureIds.push(...(known?.pictureIds ?? []))
    const networks = form.socialNetworks?.flatMap(({ name, checked }) => (checked ? [name] : []))
    return {
      ...fields,
      imageId: take(known?.imageId ? [known.imageId] : [], form.image ? [form.image] : [])[0] ?? null,
      documentIds: take(known?.documentIds, form.documents, form.attachments),
      socialMediaIds: take(known?.socialMediaIds, form.social_medias, form.social_medias_attachments),
      emailAttachmentIds: form.email_attachments
        ? take(known?.emailAttachmentIds, form.email_attachments)
        : known?.emailAttachmentIds,
      coworkerPictureId: takeOne(form.coworkerPicture, known?.coworkerPictureId),
      ...(form.questions !== undefined && { questions: questions ?? null }),
      pictureIds,
      assistantIds: form.assistants?.map(({ id }) => Number(id)) ?? known?.assistantIds,
      linkId: keepLink(form.link, person, known),
      internalWorkspaceId: form.workspace_for_internal?.id ?? null,
      ...(networks && { networkNames: networks }),
    }
  }

  const exporting = needs({ id: 'manage social' }, download)
  api.get('/campaign/campaigns/:id(\\d+)/social/export', exporting, ({ named: { social: campaign } }, reply) => {
    const rows = campaigns.shares
      .filter(({ campaignId }) => campaignId === campaign.id)
      .flatMap(({ personId, clicks }) =>
        Object.entries(clicks).map(([network, count]) => [people.ref(personId).full_name, network, count]),
      )
    return sendFile(reply, `${campaign.title}.csv`, csv([['Participant', 'Réseau', 'Clics'], ...rows]))
  })

  for (const [type, list, write, change] of addresses) {
    api.get<{ Querystring: List }>(`/dashboard${list}`, ({ user, query }) => {
      if (!isManager(user, type)) refuse(403)
      const { status = 'running', page, showAll, opportunity } = query
      const isMeant = (one: StoredCampaign) =>
        one.type === type &&
        filterOf(one) === status &&
        (isTrue(showAll) ? campaigns.mayManage(one, user) : one.ownerId === user.id) &&
        (!['true', 'false'].includes(opportunity ?? '') || Boolean(one.opportunity) === isTrue(opportunity))
      const found = campaigns.all.filter(isMeant).reverse()
      const shown = pageOf(found, page, perPage).map((one) => withPicture(campaigns.record(one, user)))
      return { campaigns: shown, paging: paging(found.length, perPage) }
    })
    api.post<{ Body: CampaignForm }>(`/dashboard${write}`, ({ user, body }) => {
      if (!isManager(user, type)) refuse(403)
      const title = body.title?.trim() || refuse(400)
      if (!campaigns.mayReach(user, type, body)) refuse(403)
      const campaign = campaigns.all.insert({
        ...{ status: 1 as const, ...(type === 'social' && { share_limit: 3 }), ...toStored(body, user) },
        ...{ type, title, ownerId: user.id, created_at: now() },
        ...(type === 'recruiting' && { networkNames: ['linkedin', 'facebook', 'twitter'] }),
      })
      if (campaigns.isRunning(campaign)) news.started(campaign)
    })
    api.put<{ Body: CampaignForm }>(`/dashboard${change}`, needs({ id: `manage ${type}` }), ({ user, named, body }) => {
      const campaign = named[type]
      if ('target' in body && !campaigns.mayReach(user, type, body, campaign)) refuse(403)
      campaigns.checkFixed(campaign, body)
      const [wasRunning, readers] = [campaigns.isRunning(campaign), campaigns.readers(campaign)]
      campaigns.all.update(campaign.id, toStored(body, user, campaign))
      if (!wasRunning && campaigns.isRunning(campaign)) news.started(campaign)
      else news.changed(campaign, readers)
    })
  }

  /**
   * The answers to a survey, question by question. Anonymous ones come last, without their date and in alphabetical
   * order, because everybody can see when somebody took part.
   */
  function answersTo(campaign: StoredCampaign): Cell[][] {
    const submits = campaigns.submitsOf(campaign.id)
    const read = ({ answers }: Submit): Cell[] => asked(answers).map(answerText)
    const anonymous = submits.filter(({ isAnonymous }) => isAnonymous).map((one) => ['', '', '', ...read(one)])
    const named = submits
      .filter(({ isAnonymous }) => !isAnonymous)
      .map((one) => [one.created_at, people.ref(one.personId).full_name, one.reward, ...read(one)])
    const head = ['Date', 'Participant', 'Points', ...asked(campaign.questions).map(({ title }) => title)]
    return [head, ...named, ...anonymous.sort((one, other) => one.join().localeCompare(other.join()))]
  }
  const downloads: [type: Type, path: string, name: string, read: (campaign: StoredCampaign) => Cell[][]][] = [
    ['product', 'products', '', (campaign) => exports.leads(campaign)],
    ['product', 'products/respondents', ' - participants', (campaign) => exports.participants(campaign)],
    ['recruiting', 'recruiting', '', (campaign) => exports.candidates(campaign)],
    ['survey', 'surveys', '', answersTo],
  ]
  for (const [type, path, name, read] of downloads)
    api.get(
      `/dashboard/${path}/:id(\\d+)/campaign/download`,
      needs({ id: `manage ${type}` }, download),
      (request, reply) => {
        const campaign = request.named[type]
        return sendFile(reply, `${campaign.title}${name}.csv`, csv(read(campaign)))
      },
    )
})
