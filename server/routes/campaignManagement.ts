/*
 * Lists, creates and changes campaigns, and exports their answers and clicks as tables. One loop
 * over the table of addresses registers the same three requests for each kind, with one form in
 * common. A sent form passes the checks of rights and audience, `toStored` turns its files, link
 * and people into ids, the record is written and then the news goes out. Exports go the other way,
 * from stored submissions through columns to rows.
 */
import type {
  CampaignFilter,
  CampaignQuestion,
  CampaignType,
  InputKind,
  QuestionAnswer,
  QuestionKind,
} from '../../src/services/campaigns/records'
import { isReopened } from '../../src/services/campaigns/begun'
import { File, audience } from '../forms'
import { ByName, Each, Fields, Figure, Flag, Html, Id, List, LongText, OneOf, Scalar, type Sent, Text } from '../bodies'
import { CampaignExports } from '../records/campaignExports'
import { CampaignNews } from '../records/campaignNews'
import { checkChosen } from '../records/chosenAudience'
import { type StoredCampaign, type Submit, isManager, withPicture } from '../records/campaigns'
import type { SentFile } from '../records/files'
import type { Person } from '../records/people'
import { type Cell, sendTable } from '../exports'
import { defineRoutes, download, isTrue, needs, pageOf, paging, refuse, takes } from '../requests'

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

const questionKinds: QuestionKind[] = [
  ...(['checkbox', 'radio', 'text', 'long_text', 'range', 'division', 'file', 'free_text'] as const),
]
const inputKinds: InputKind[] = ['text', 'long_text', 'email', 'postal_code', 'phone_number', 'select', 'hidden']
const question = Fields({
  id: Scalar,
  title: LongText,
  type: Fields({ type: OneOf(...questionKinds), label: Text }),
  answers: List(
    Fields({
      id: Scalar,
      title: Text,
      document: File,
      explanations: LongText,
      ...Each(Scalar, 'min', 'max'),
    }),
  ),
  explanation: LongText,
  extensions: ByName(Flag),
  selectedExtensions: List(Text),
  ...Each(Flag, 'is_range', 'required', 'conditional'),
  ...Each(Figure, 'correct', 'otherIndex', 'points', 'conditionQuestionIndex', 'conditionValueIndex'),
  ...Each(Figure, 'duration', 'index'),
})

/** Members that are stored as the form sends them. */
const plain = {
  ...audience,
  title: Text,
  status: OneOf(1, 2, 3),
  brand: Fields({ id: Id('know brand') }),
  ...Each(Text, 'startDate', 'endDate'),
  ...Each(Flag, 'show_assistants', 'push', 'push_at_launch', 'pushed'),
  ...Each(Html, 'text', 'email_message', 'social_text'),
  ...Each(LongText, 'notificationText', 'reward_message'),
  ...Each(Figure, 'reward', 'reward_share', 'social_network_reward', 'reward_by_opportunity'),
  // Products
  ...Each(Flag, 'opportunity', 'email_opportunity', 'has_coupon'),
  ...Each(Text, 'opportunity_button_label', 'email_subject', 'coupon_id', 'max_coupons'),
  ...Each(LongText, 'emails_cc', 'emails_bcc'),
  user_emails: List(LongText),
  form: List(
    Fields({
      id: Scalar,
      label: Text,
      type: Fields({ type: OneOf(...inputKinds), label: Text }),
      options: List(Text),
      value: LongText,
    }),
  ),
  // What is shared
  social_title: Text,
  catchy_social_text: LongText,
  ...Each(Figure, 'challengeLimit', 'share_limit'),
  show_author: Flag,
  // Jobs
  ...Each(Text, 'contract', 'location', 'experience', 'salary', 'coworkerName'),
  ...Each(Html, 'jobDescription', 'jobBenefits', 'jobIssues', 'jobSkills', 'coworkerDescription', 'coworkerValues'),
  ...Each(Flag, 'isRemote', 'isVariable', 'resume_required', 'follow_up_candidate_if_no_resume'),
  useDataFeedForInternal: Flag,
  zones_list: List(Text),
  custom_inputs: List(Fields({ label: Text, type: OneOf('text', 'select'), options: List(Text) })),
  // Surveys
  ...Each(Flag, 'is_event', 'anonymous', 'allow_to_edit_answers', 'live_feedback', 'allow_export_zip'),
  participation_code: Figure,
  export_zip_name: Text,
}
/**
 * Adds to the plain members those that `toStored` has to convert: files, people, the workspace and
 * the link become ids, and the ticked networks a list of names.
 */
const form = {
  ...plain,
  questions: List(question),
  assistants: List(Id('know person')),
  workspace_for_internal: Id('know workspace'),
  image: File,
  coworkerPicture: File,
  ...Each(List(File), 'documents', 'attachments', 'social_medias', 'social_medias_attachments', 'email_attachments'),
  link: Fields({
    id: Figure,
    title: Text,
    description: LongText,
    picture_url: LongText,
    attachmentId: Figure,
  }),
  socialNetworks: List(Fields({ name: OneOf('facebook', 'twitter', 'linkedin'), checked: Flag })),
}
type CampaignForm = Sent<typeof form>

const asked = (questions?: CampaignQuestion[] | null) =>
  (questions ?? []).filter(({ type }) => type?.type !== 'free_text')

/** Where people share out points, each choice has a column of its own, to add them up. */
function toColumns({ title, type, answers = [] }: CampaignQuestion): [title: string, read: typeof toCell][] {
  // Other types give one column read by `toCell`. A division with three choices gives three,
  // titled with the question and the choice.
  if (type?.type !== 'division') return [[title ?? '', toCell]]
  return answers.map((choice, index) => [
    `${title} – ${choice.title}`,
    ({ answer }) => {
      // Someone who shared out nothing, or zeros alone, leaves the cells blank instead of showing
      // 0. With 60 on choice 0 and 40 on choice 2, the columns read 60, 0 and 40.
      const points = Object.values(answer ?? {}).some(Number) && (answer as Record<number, unknown>)
      return points ? Number(points[index] ?? 0) : ''
    },
  ])
}

/** A person's answer as a table shows it: grades are numbers, of which one can take the average. */
function toCell({ type, answer, answers = [], otherIndex, otherIndexValue }: CampaignQuestion): Cell {
  /** A picture has no title, and behind an answer of one's own stand one's words. */
  const nameOf = (one?: QuestionAnswer) => {
    const name = one?.document?.name || one?.title
    // `otherIndex` counts from 1 and positions from 0, so an `otherIndex` of 3 means `answers[2]`.
    // The comparison is by identity, so `one` has to come from `answers` itself.
    const isOwn = Boolean(one && otherIndexValue) && answers.indexOf(one!) === Number(otherIndex) - 1
    return isOwn ? `${name} : ${otherIndexValue}` : name
  }
  // Loose equality catches null and undefined alike, while 0 goes on: for a radio question it is
  // the first choice.
  if (answer == null) return ''
  if (type?.type === 'radio') return nameOf(answers[Number(answer)])
  if (type?.type === 'range') return Number(answer)
  if (typeof answer !== 'object') return String(answer)
  // What is left is a map from position to tick: {0: true, 1: false, 3: true} gives the names of
  // the choices at 0 and 3, joined by a comma.
  const chosen = Object.entries(answer).filter(([, isChosen]) => isChosen)
  return chosen.map(([position]) => nameOf(answers[Number(position)])).join(', ')
}

/** Requests of campaign managers. */
export default defineRoutes((server) => {
  const { api, campaigns, files, people, now } = server
  const news = new CampaignNews(server)
  const exports = new CampaignExports(server)

  // The menus of people who are put in charge of a campaign, or no longer are, follow at once.
  campaigns.all.follow((id, before) => {
    // Compares the assistants before and after. From 3 and 5 to 5 and 8, the people 3 and 8 are
    // told, while nothing changes for 5. A campaign that is missing on one side counts as having
    // no assistants.
    const [former, current] = [before, campaigns.all.get(id)].map((one) => one?.assistantIds ?? [])
    const concerned = [...former, ...current].filter((one) => former.includes(one) !== current.includes(one))
    server.live.notify(concerned, 'update_workspace_rules', { people: concerned.length })
  })

  // Splits by the status that `statusOf` works out: 2 is running and anything higher closed. Below
  // that, a start date makes the difference between coming and draft.
  const filterOf = (campaign: StoredCampaign): CampaignFilter => {
    const status = campaigns.statusOf(campaign)
    if (status > 1) return status === 2 ? 'running' : 'closed'
    return campaign.startDate ? 'coming' : 'draft'
  }

  /** Stores a copy of the link, as its title and picture can be changed for each campaign. */
  function keepLink(link: CampaignForm['link'], person: Person, known?: StoredCampaign) {
    const stored = server.links.all.get(server.links.take(link, person, known?.linkId))
    if (!link || !stored) return null
    const [title, description, picture_url] = [link.title ?? '', link.description ?? '', link.picture_url ?? '']
    const isSame = stored.title === title && stored.description === description && stored.picture_url === picture_url
    // An unchanged link is shared by its id. A changed one is inserted as a new record without the
    // old id, so other campaigns that use the stored link keep their title and picture.
    return isSame
      ? stored.id
      : server.links.all.insert({ ...stored, title, description, picture_url, id: undefined }).id
  }

  // Turns a sent form into the members to store, for a new campaign or, with `known`, for an
  // existing one. Members that are stored in another shape are taken out one after another, so
  // that `fields` holds just what is stored as sent. It takes files and may insert a link, so
  // callers check rights and audience first.
  function toStored(form: CampaignForm, person: Person, known?: StoredCampaign): Partial<StoredCampaign> {
    const { questions, assistants, workspace_for_internal, link, socialNetworks, ...more } = form
    const { image, coworkerPicture, documents, attachments, email_attachments, ...others } = more
    const { social_medias, social_medias_attachments, ...fields } = others
    // Takes several lists of files as one; null and missing lists count as empty. `kept` holds the
    // ids that the campaign already has in that place.
    const take = (kept: number[] = [], ...lists: (SentFile[] | null | undefined)[]) =>
      files.take(
        lists.flatMap((list) => list ?? []),
        person,
        { kept },
      )
    // Tells a member that was not sent from one sent as null: undefined returns the kept id
    // untouched, null takes an empty list of files, and a file takes that one.
    const takeOne = (file: SentFile | null | undefined, kept?: number | null) =>
      file === undefined ? kept : (take(kept ? [kept] : [], file ? [file] : [])[0] ?? null)
    const pictureIds: number[] = []
    // Building the questions also fills `pictureIds`, so it has to come before the object below is
    // put together.
    const withPictures = questions?.map((question) => ({
      ...question,
      answers: question.answers?.map(({ document: sent, ...answer }) => {
        const [id] = take(known?.pictureIds, sent ? [sent] : [])
        if (!id) return answer
        pictureIds.push(id)
        const [document] = files.records([id])
        return { ...answer, document, attachment: document }
      }),
    }))
    // A link's picture joins the campaign's files if the person saving has uploaded it themselves,
    // as the id in the form could name anyone's attachment. Otherwise, when the link is the stored
    // one, the earlier picture ids are carried over.
    if (link?.attachmentId && files.attachments.get(link.attachmentId)?.personId === person.id)
      pictureIds.push(link.attachmentId)
    else if (link?.id === known?.linkId) pictureIds.push(...(known?.pictureIds ?? []))
    const networks = socialNetworks?.flatMap(({ name, checked }) => (checked && name ? [name] : []))
    return {
      ...(fields as Partial<StoredCampaign>),
      imageId: take(known?.imageId ? [known.imageId] : [], image ? [image] : [])[0] ?? null,
      documentIds: take(known?.documentIds, documents, attachments),
      socialMediaIds: take(known?.socialMediaIds, social_medias, social_medias_attachments),
      emailAttachmentIds: email_attachments
        ? take(known?.emailAttachmentIds, email_attachments)
        : known?.emailAttachmentIds,
      coworkerPictureId: takeOne(coworkerPicture, known?.coworkerPictureId),
      ...(withPictures && { questions: withPictures.length ? (withPictures as CampaignQuestion[]) : null }),
      pictureIds,
      assistantIds: assistants ?? known?.assistantIds,
      linkId: keepLink(link, person, known),
      internalWorkspaceId: workspace_for_internal ?? null,
      ...(networks && { networkNames: networks }),
    }
  }

  // Runs every five seconds for as long as the server is open. `unref` keeps the timer from
  // holding the process alive, and the hook below stops it on closing.
  const timer = setInterval(() => news.announceScheduled(), 5000).unref()
  api.addHook('onClose', async () => clearInterval(timer))

  const exporting = needs({ id: 'manage social' }, download)
  api.get('/campaign/campaigns/:id(\\d+)/social/export', exporting, ({ named: { social: campaign } }, reply) => {
    const rows = campaigns.shares
      .filter(({ campaignId }) => campaignId === campaign.id)
      .flatMap(({ personId, clicks }) =>
        Object.entries(clicks).map(([network, count]) => [people.ref(personId).full_name, network, count]),
      )
    return sendTable(reply, `${campaign.title}`, [['Participant', 'Réseau', 'Clics'], ...rows])
  })

  for (const [type, list, write, change] of addresses) {
    api.get<{ Querystring: List }>(`/dashboard${list}`, ({ user, query }) => {
      if (!isManager(user, type)) refuse(403)
      const { status = 'running', page, showAll, opportunity } = query
      // `showAll` widens the list from one's own campaigns to those one may manage. `opportunity`
      // filters just when it is `true` or `false`; any other text, or none, lets both through.
      const isMeant = (one: StoredCampaign) =>
        one.type === type &&
        filterOf(one) === status &&
        (isTrue(showAll) ? campaigns.mayManage(one, user) : one.ownerId === user.id) &&
        (!['true', 'false'].includes(opportunity ?? '') || Boolean(one.opportunity) === isTrue(opportunity))
      const found = campaigns.all.filter(isMeant).reverse()
      const shown = pageOf(found, page, perPage).map((one) => withPicture(campaigns.record(one, user)))
      return { campaigns: shown, paging: paging(found.length, perPage) }
    })
    api.post(`/dashboard${write}`, takes(form), ({ user, body }) => {
      if (!isManager(user, type)) refuse(403)
      const title = body.title?.trim() || refuse(400)
      if (!campaigns.mayReach(user, type, body)) refuse(403)
      checkChosen(server, body)
      // The order of the members decides which value wins. Status 1 and a share limit of 3 are
      // defaults that the form may replace, while type, title, owner and date come after the form
      // and can't be set by it. Jobs get the three networks whatever was sent.
      const campaign = campaigns.all.insert({
        status: 1 as const,
        ...(type === 'social' && { share_limit: 3 }),
        ...toStored(body, user),
        type,
        title,
        ownerId: user.id,
        created_at: now(),
        ...(type === 'recruiting' && { networkNames: ['linkedin', 'facebook', 'twitter'] }),
      })
      if (campaigns.isRunning(campaign)) news.started(campaign)
    })
    api.put(`/dashboard${change}`, takes(form, needs({ id: `edit ${type}` })), ({ user, named, body }) => {
      const campaign = named[type]
      if (!campaigns.mayReach(user, type, { ...campaign, ...body }, campaign)) refuse(403)
      checkChosen(server, { ...campaign, ...body })
      campaigns.checkFixed(campaign, body as Partial<StoredCampaign>)
      // Both are taken before the update: afterwards a campaign that was running already couldn't
      // be told from one that starts with this change, and the readers would be those of the
      // changed campaign.
      const [wasStarted, readers] = [campaigns.statusOf(campaign) > 1, campaigns.readers(campaign)]
      // It may have ended while its form was open. What a colleague has closed since stays closed.
      const goesOn = campaign.status !== 3 && isReopened(campaign, body, now())
      // The status 2 stands last, so that it wins over the one in the form.
      campaigns.all.update(campaign.id, { ...toStored(body, user, campaign), ...(goesOn && { status: 2 }) })
      if (!wasStarted && campaigns.isRunning(campaign)) news.started(campaign)
      else news.changed(campaign, readers)
    })
  }

  /** No screen shows the files of a survey, so each has its address. Those of unnamed people open for nobody else. */
  const writeFiles = (sent: CampaignQuestion['files'] = [], isAnonymous = false) =>
    sent
      .map(({ id, name }) =>
        isAnonymous ? name : `${name} : ${campaigns.origin}/api/download/attachments/${id}/internal.json`,
      )
      .join('\n')

  /**
   * The answers to a survey, question by question. Anonymous ones come last, without their date and in alphabetical
   * order, because points tell when somebody took part.
   */
  function answersTo(campaign: StoredCampaign): Cell[][] {
    const { named, anonymous, waiting } = campaigns.answersToShow(campaign)
    // A manager may have corrected a word since: questions and answers are found by their place, as in the results.
    const columns = asked(campaign.questions).flatMap((question) =>
      toColumns(question).map(([title, toValue]) => ({ question, title, toValue })),
    )
    const read = ({ answers = [], isAnonymous }: Submit): Cell[] =>
      columns.map(({ question, toValue }) => {
        // Looks up the place in the full list and not among the columns: with a free text at 0 and
        // a radio question at 1, the first column reads `answers[1]`.
        const given = answers[campaign.questions!.indexOf(question)]
        if (question.type?.type === 'file') return writeFiles(given?.files, isAnonymous)
        // The campaign's own choices replace those stored with the answer, where the title of the
        // open choice was overwritten with the person's words. So the cell reads the choice's
        // title and then the words, not the words twice.
        return given ? toValue({ ...given, answers: question.answers ?? given.answers }) : ''
      })
    // The empty cells stand in for date, name and points, so that anonymous answers stay under the
    // right titles. Sorting works on the finished cells, and so doesn't follow the order of
    // storage.
    return [
      ['Date', 'Participant', 'Points', ...columns.map(({ title }) => title)],
      ...named.map((one) => [one.created_at, people.ref(one.personId).full_name, one.reward, ...read(one)]),
      ...anonymous
        .map((one) => ['', '', '', ...read(one)])
        .sort((one, other) => one.join().localeCompare(other.join())),
      ...(waiting ? [['', `Réponses anonymes masquées, car trop peu nombreuses : ${waiting}`]] : []),
    ]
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
        return sendTable(reply, `${campaign.title}${name}`, read(campaign))
      },
    )
})
