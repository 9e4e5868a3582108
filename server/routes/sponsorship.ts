/*
 * Serves the signed-in side of client recommendations: administrators edit programmes, people send
 * recommendations and read their own, and advisors work through the leads that follow. A hook
 * first checks the feature switch or an editor role and calls `followDelays`; only then do
 * handlers run. `takes` and `needs` supply the parsed `body` and the records in `named`, and the
 * handlers read and write the collections of one shared `Sponsorship`. Changes of status, date and
 * owner go through `change`, which stores them and answers with the updated lead.
 */
import { toLeadState } from '../../src/services/sponsorship/comparedState'
import type { LandingTemplate, ProgramFile } from '../../src/services/sponsorship/records'
import {
  AtLeast,
  Colour,
  Each,
  Fields,
  Figure,
  Flag,
  Html,
  Id,
  Known,
  List,
  LongText,
  Named,
  OneOf,
  Text,
} from '../bodies'
import { dateText } from '../dates'
import { File } from '../forms'
import type { SentFile } from '../records/files'
import {
  Sponsorship,
  contactOptions,
  filesOf,
  programPictures,
  type StoredLead,
  type StoredProgram,
  trim,
} from '../records/sponsorship'
import { hasRole, type Person } from '../records/people'
import { checkSeen, defineRoutes, needs, only, refuse, takes } from '../requests'
import type { Server } from '../server'

interface FiguresQuery {
  Querystring: { period?: string; startDate?: string; endDate?: string; levelId?: string }
}

/** The look of the page on which people accept. */
const template = {
  ...Each(Colour, 'background_color', 'header_color', 'background_form_color', 'form_title_color', 'form_color'),
  ...Each(Colour, 'form_sponsor_field_color', 'background_text', 'contact_color', 'background_text_over_dl_image'),
  ...Each(Colour, 'text_color_over_dl_image', 'button_form_color', 'button_color_cta'),
  ...Each(Text, 'header_landing', 'header_sub_title_landing', 'catch_title', 'contact_title'),
  ...Each(LongText, 'paragraph', 'catch_phrase', 'rgpd_phrase'),
  ...Each(File, ...programPictures),
}
const program = {
  id: Known('administer program'),
  ...Each(Text, 'label', 'label_public', 'email_from_name'),
  icon: Fields({ name: Text, value: Text }),
  sms_content: LongText,
  email_content: Html,
  options: Fields(Each(Flag, ...contactOptions)),
  ...Each(Flag, 'enabled', 'is_acceptation_implicit'),
  acceptation_delay: AtLeast(0),
  program_file: File,
  template: Fields(template),
}

const recommendation = {
  ...Each(Text, 'sponsor_lastname', 'sponsor_firstname', 'sponsored_lastname', 'sponsored_firstname'),
  ...Each(Figure, 'sponsor_gender', 'sponsored_gender'),
  sponsored_contact: Text,
  program: Id('know program'),
}

/** Clients recommend somebody to their advisor. Those between colleagues are in `recommender.ts`. */
export default defineRoutes(async (server) => {
  // The nested `register` gives these routes a Fastify scope of their own, so the `onRequest` hook
  // in `addRoutes` runs for them alone. Added to `server.api` itself, it could answer 403 to
  // requests that have nothing to do with recommendations.
  await server.api.register(async (api) => addRoutes(server, api))
})

/** These roles can prepare programmes before the feature is switched on. */
const editorRoles = ['ROLE_ADMIN', 'ROLE_SUPER_ADMIN']

function addRoutes(server: Server, api: Server['api']) {
  const { people, settings, files, now } = server
  const sponsorship = new Sponsorship(server)
  const { programs, clients, leads } = sponsorship
  const editors = only(...editorRoles)

  api.addHook('onRequest', async ({ user }) => {
    // Editors pass even while the switch is off for them. Everybody else needs it, whatever the
    // route's own right says.
    if (!settings.isOn('HAS_SPONSORSHIP_CLIENT', user) && !hasRole(user, ...editorRoles)) refuse(403)
    sponsorship.followDelays()
  })

  // Programmes

  api.get('/sponsorship/client/active/programs', () =>
    sponsorship
      .sortedPrograms()
      .filter(({ enabled }) => enabled)
      .map(({ id, label_public }) => ({ id, label_public })),
  )
  api.get('/sponsorship/client/programs', editors, () => sponsorship.sortedPrograms())
  const editing = needs({ id: 'administer program' })
  api.get('/sponsorship/client/programs/:id(\\d+)', editing, ({ named }) => named.program)
  api.delete('/sponsorship/client/programs/:id(\\d+)', editing, ({ named: { program } }) => {
    // Recommendations refer to their programme by `programId`, so a programme that one of them
    // still uses stays.
    if (clients.find(({ programId }) => programId === program.id)) refuse(409, { error: 'UI_STILL_USED' })
    programs.remove(program.id)
  })
  api.put('/sponsorship/client/programs/up/:id(\\d+)', editing, ({ named }) => sponsorship.move(named.program, 1))
  api.put('/sponsorship/client/programs/down/:id(\\d+)', editing, ({ named }) => sponsorship.move(named.program, -1))

  api.post('/sponsorship/client/program', takes({ program: Fields(program) }, editors), ({ body, user }) => {
    // The handlers count on `refuse` not returning: after `?? refuse(400)` the value is taken as
    // present.
    const { id, ...sent } = body.program ?? refuse(400)
    const stored = programs.get(id)
    const program = { ...stored, ...sent }
    // The check looks at the merged record, so a body may leave out a label or the file if the
    // stored programme has it.
    if (!trim(program.label) || !trim(program.label_public) || !program.program_file) refuse(400)
    // A template that is sent replaces the stored one as a whole. A picture missing from it
    // becomes null, while a body without any template keeps the stored pictures.
    const pictures = programPictures.map((name) => [
      name,
      keepFile(program.template?.[name], stored?.template?.[name], user),
    ])
    const kept = {
      ...program,
      program_file: keepFile(program.program_file, stored?.program_file, user) ?? refuse(400),
      acceptation_delay: program.acceptation_delay ?? 0,
      template: { ...program.template, ...Object.fromEntries(pictures) } as LandingTemplate,
    } as StoredProgram
    // A new programme goes behind the last of `sortedPrograms`: if that one has position 4, the
    // new one gets 5, and the very first gets 1. An update keeps its position unless the body
    // brings another.
    if (stored) programs.update(stored.id, kept)
    else programs.insert({ ...kept, position: (sponsorship.sortedPrograms().at(-1)?.position ?? 0) + 1 })
  })

  /** A new file must be the person's own upload. Once saved, other administrators can also see it. */
  function keepFile(
    file: SentFile | '' | null | undefined,
    before: ProgramFile | '' | null | undefined,
    person: Person,
  ) {
    // No file, an empty string and a file without `hard_name` all give null. The caller decides
    // what that means: a picture is cleared, whereas the programme file is refused with 400.
    if (!file || !file.hard_name) return null
    const { hard_name } = file
    const custom_name = trim(file.custom_name)
    // A file that is already saved here passes without the check on uploads, since a different
    // administrator may have uploaded it. Only its `custom_name` can change this way.
    if (before && before.hard_name === hard_name) return { hard_name, custom_name }
    const upload = files.uploads.get(hard_name)
    if (!upload || !files.mayTake(upload, person)) refuse(400)
    files.attach(upload)
    return { hard_name, custom_name }
  }
  // The rule searches the programmes as they are when it is asked, so a file that no programme
  // names any more stops matching.
  files.allow(
    ({ hard_name }, person) =>
      hasRole(person, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN') &&
      programs.all().some((program) => filesOf(program).some((file) => file.hard_name === hard_name)),
  )

  // Recommendations

  api.post('/sponsorship/client', takes({ sponsorshipClient: Fields(recommendation) }), ({ body, user }) =>
    sponsorship.recommend(body.sponsorshipClient ?? {}, user),
  )
  api.get('/sponsorship/clients', ({ user }) =>
    clients.filter(({ ownerId }) => ownerId === user.id).map((client) => sponsorship.toClient(client)),
  )
  // This id has no digits-only pattern because recommendations are keyed by text, unlike leads.
  // Fixed addresses such as `/sponsorship/client/programs` still reach their own handler, as
  // Fastify prefers them to a parameter.
  api.get('/sponsorship/client/:id', needs({ id: 'own recommendation' }), ({ named }) =>
    sponsorship.toClient(named.recommendation),
  )
  /** `id` is that of the lead. All data about the people is deleted. */
  api.delete('/sponsorship/client/:id(\\d+)', needs({ id: 'delete lead' }), ({ named: { lead }, query, user }) => {
    // This has to come before the removals: it compares what the page had seen with the lead as it
    // is now, and nothing could be compared afterwards.
    checkSeen(query, toLeadState(sponsorship.toLead(lead, user)))
    // The recommendation and its lead are two records tied by `clientId`. Removing just one would
    // leave personal data in the other.
    clients.remove(lead.clientId)
    leads.remove(lead.id)
  })

  // Leads

  const owning = needs({ id: 'own lead' })
  // The `!` holds because the id comes from a lead that was just looked up. `reader` is the person
  // for whom the answer is written, not necessarily the owner.
  const change = ({ id }: StoredLead, changes: Partial<StoredLead>, reader: Person) =>
    sponsorship.toLead(leads.update(id, changes)!, reader)

  api.get<{ Querystring: { status?: string } }>('/sponsorship/leads', ({ query, user }) =>
    sponsorship.leadsOf(user, query.status).map((lead) => sponsorship.toLead(lead, user)),
  )
  api.get('/sponsorship/stats', ({ user }) => sponsorship.statsOf(user))
  const marking = takes({ sponsorshipClientLeads: List(Id('know lead')) })
  // Leads for which `mayDelete` says no are passed over silently, so one of them in the list
  // doesn't stop the others from being marked.
  api.post('/sponsorship/leads/mark-as-read', marking, ({ body: { sponsorshipClientLeads: ids = [] }, user }) => {
    for (const lead of leads.filter(({ id }) => ids.includes(id)))
      if (sponsorship.mayDelete(lead, user)) leads.update(lead.id, { is_read: true })
  })
  api.get('/sponsorship/lead/:id(\\d+)', needs({ id: 'read lead' }), ({ named, user }) =>
    sponsorship.toLead(named.lead, user),
  )
  const note = Fields({ sponsorship_client_lead: Named('own lead'), content: LongText })
  const noting = takes({ sponsorshipClientLeadNote: note })
  api.post('/sponsorship/lead/note', noting, ({ body, named: { lead }, user }) => {
    const content = trim(body.sponsorshipClientLeadNote?.content) || refuse(400)
    const note = { content, created_at: now(), ownerId: user.id }
    // The list is rebuilt with the new note at the end, so notes stay in the order in which they
    // were written.
    leads.update(lead.id, { notes: [...lead.notes, note] })
    return { content, created_at: note.created_at, owner: people.ref(user) }
  })
  const moving = takes({ status: OneOf(1, 2, 3, 4, 5) }, owning)
  api.put('/sponsorship/lead/status/:id(\\d+)', moving, ({ named, body, user }) => {
    // Moving a lead from 3 to 4 writes null to `re_contact_at`. Moving it to 3 spreads `false`,
    // which adds nothing, so a date that is already there stays.
    const status = body.status ?? refuse(400)
    // Only leads to call again have a date for it.
    return change(named.lead, { status, ...(status !== 3 && { re_contact_at: null }) }, user)
  })
  api.put('/sponsorship/lead/recontact/:id(\\d+)', takes({ date: Figure }, owning), ({ named, body, user }) => {
    // The date arrives in seconds and `Date` wants milliseconds: 86400 becomes 86400000, which is
    // 2 January 1970. Zero counts as missing. A number beyond the range of `Date`, such as 1e13,
    // gives an invalid date and is refused on the next line.
    const date = new Date((body.date || refuse(400)) * 1000)
    if (isNaN(date.getTime())) refuse(400)
    // `isReminded` goes back to false with the new date, so that it doesn't carry over from the
    // earlier one.
    return change(named.lead, { re_contact_at: dateText(date), isReminded: false }, user)
  })
  const handingOver = takes({ user: Named('know person') }, owning)
  api.put('/sponsorship/lead/owner/:id(\\d+)', handingOver, ({ named: { lead, person: colleague }, user }) => {
    // Without the switch, the hook above would turn the colleague away from the lead they had just
    // been given, unless they are an editor.
    if (!colleague.enabled || !settings.isOn('HAS_SPONSORSHIP_CLIENT', colleague)) refuse(400)
    const changed = change(lead, { ownerId: colleague.id, is_read: false }, user)
    if (colleague.id !== user.id)
      sponsorship.tell(lead, 'sponsorship_new_lead', `${user.full_name} vous confie un lead`)
    return changed
  })
  api.put('/sponsorship/lead/preempt/:id(\\d+)', needs({ id: 'read lead' }), ({ named: { lead }, user, query }) => {
    checkSeen(query, toLeadState(sponsorship.toLead(lead, user)))
    const status = sponsorship.statusOf(lead)
    // One's own lead can be taken in any status, but a colleague's only in 1 or 3: at 4, for
    // example, the answer is 409.
    if (lead.ownerId !== user.id && ![1, 3].includes(status)) refuse(409, { error: 'REFUSED_DECIDED' })
    // The copy remembers the previous owner. If the update changed the record in place,
    // `lead.ownerId` would already be the new one, and the former owner would not be told.
    const before = { ...lead }
    // The status that was checked above is stored along with the new owner, so the lead keeps the
    // one on which the decision was based.
    const taken = change(lead, { ownerId: user.id, is_read: true, status }, user)
    // Otherwise both would call the client.
    if (before.ownerId !== user.id)
      sponsorship.tell(before, 'sponsorship_new_lead', `${user.full_name} a repris votre lead`)
    return taken
  })

  // Figures

  const depths = { metric: 'sector', 'metric/level': 'agency', 'metric/consultant': 'advisor' } as const
  // Registers one route for each depth, so `metric/level` answers with figures by agency. The
  // right is checked before the period is read. Without a `levelId`, `figures` receives NaN rather
  // than undefined.
  for (const [path, depth] of Object.entries(depths))
    api.get<FiguresQuery>(`/sponsorship/${path}`, ({ query, user }) =>
      sponsorship.maySeeFigures(user)
        ? sponsorship.figures(depth, sponsorship.readPeriod(query), Number(query.levelId))
        : refuse(403),
    )
}
