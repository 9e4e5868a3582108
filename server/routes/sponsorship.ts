import { toLeadState } from '../../src/services/sponsorship/state'
import type { FastifyInstance } from 'fastify'
import type {
  LandingTemplate,
  ProgramFile,
  Recommendation,
  SponsorshipProgram,
} from '../../src/services/sponsorship/records'
import { dateText } from '../dates'
import { Sponsorship, clip, contactOptions, filesOf, programPictures, type StoredLead } from '../records/sponsorship'
import { hasRole, type Person } from '../records/people'
import { checkSeen, defineRoutes, idsOf, isTrue, needs, only, refuse } from '../requests'
import type { Server } from '../server'

interface FiguresQuery {
  Querystring: { period?: string; startDate?: string; endDate?: string; levelId?: string }
}

/** Clients recommend somebody to their advisor. Those between colleagues are in `recommender.ts`. */
export default defineRoutes(async (server) => {
  await server.api.register(async (api) => addRoutes(server, api))
})

/** These roles can prepare programmes before the feature is switched on. */
const editorRoles = ['ROLE_ADMIN', 'ROLE_SUPER_ADMIN']

function addRoutes(server: Server, api: FastifyInstance) {
  const { people, settings, files, now } = server
  const sponsorship = new Sponsorship(server)
  const { programs, clients, leads } = sponsorship
  const editors = only(...editorRoles)

  api.addHook('onRequest', async ({ user }) => {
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
    if (clients.find(({ programId }) => programId === program.id)) refuse(409, { error: 'UI_STILL_USED' })
    programs.remove(program.id)
  })
  api.put('/sponsorship/client/programs/up/:id(\\d+)', editing, ({ named }) => sponsorship.move(named.program, 1))
  api.put('/sponsorship/client/programs/down/:id(\\d+)', editing, ({ named }) => sponsorship.move(named.program, -1))

  api.post<{ Body: { program?: SponsorshipProgram } }>(
    '/sponsorship/client/program',
    editors,
    ({ body, user, need }) => {
      const { id, position: _place, ...sent } = body.program ?? refuse(400)
      const stored = id ? need('administer program', id) : undefined
      const program = { ...stored, ...sent }
      if (!clip(program.label) || !clip(program.label_public) || !program.program_file) refuse(400)
      const template: LandingTemplate = { ...program.template }
      for (const name of programPictures) template[name] = keepFile(template[name], stored?.template?.[name], user)
      const kept = {
        ...program,
        program_file: keepFile(program.program_file, stored?.program_file, user) ?? refuse(400),
        options: Object.fromEntries(contactOptions.map((name) => [name, isTrue(program.options?.[name])])),
        acceptation_delay: Math.max(0, Number(program.acceptation_delay) || 0),
        template,
      }
      if (stored) programs.update(stored.id, kept)
      else programs.insert({ ...kept, position: (sponsorship.sortedPrograms().at(-1)?.position ?? 0) + 1 })
    },
  )

  /** A new file must be the person's own upload. Once saved, other administrators can also see it. */
  function keepFile(file: ProgramFile | '' | null | undefined, before: typeof file, person: Person) {
    if (!file || !file.hard_name) return null
    const { hard_name } = file
    const custom_name = clip(file.custom_name)
    if (before && before.hard_name === hard_name) return { hard_name, custom_name }
    const upload = files.uploads.get(hard_name)
    if (!upload || !files.mayTake(upload, person)) refuse(400)
    files.attach(upload)
    return { hard_name, custom_name }
  }
  files.allow(
    ({ hard_name }, person) =>
      hasRole(person, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN') &&
      programs.all().some((program) => filesOf(program).some((file) => file.hard_name === hard_name)),
  )

  // Recommendations

  api.post<{ Body: { sponsorshipClient?: Partial<Recommendation> } }>('/sponsorship/client', ({ body, user }) =>
    sponsorship.recommend(body.sponsorshipClient ?? {}, user),
  )
  api.get('/sponsorship/clients', ({ user }) =>
    clients.filter(({ ownerId }) => ownerId === user.id).map((client) => sponsorship.toClient(client)),
  )
  api.get('/sponsorship/client/:id', needs({ id: 'own recommendation' }), ({ named }) =>
    sponsorship.toClient(named.recommendation),
  )
  /** `id` is that of the lead. All data about the people is deleted. */
  api.delete('/sponsorship/client/:id(\\d+)', needs({ id: 'delete lead' }), ({ named: { lead }, query }) => {
    checkSeen(query, toLeadState(sponsorship.toLead(lead)))
    clients.remove(lead.clientId)
    leads.remove(lead.id)
  })

  // Leads

  const owning = needs({ id: 'own lead' })
  const change = ({ id }: StoredLead, changes: Partial<StoredLead>) => sponsorship.toLead(leads.update(id, changes)!)

  api.get<{ Querystring: { status?: string } }>('/sponsorship/leads', ({ query, user }) =>
    sponsorship.leadsOf(user, query.status).map((lead) => sponsorship.toLead(lead)),
  )
  api.get('/sponsorship/stats', ({ user }) => sponsorship.statsOf(user))
  api.post<{ Body: { sponsorshipClientLeads?: { id: number }[] } }>(
    '/sponsorship/leads/mark-as-read',
    ({ body, user }) => {
      const ids = idsOf(body.sponsorshipClientLeads)
      for (const lead of leads.filter(({ id }) => ids.includes(id)))
        if (sponsorship.mayDelete(lead, user)) leads.update(lead.id, { is_read: true })
    },
  )
  api.get('/sponsorship/lead/:id(\\d+)', needs({ id: 'read lead' }), ({ named }) => sponsorship.toLead(named.lead))
  api.post<{ Body: { sponsorshipClientLeadNote?: { sponsorship_client_lead?: { id: number }; content?: string } } }>(
    '/sponsorship/lead/note',
    ({ body, user, need }) => {
      const { sponsorship_client_lead, content } = body.sponsorshipClientLeadNote ?? {}
      const lead = need('own lead', sponsorship_client_lead?.id)
      const note = { content: clip(content, 10_000) || refuse(400), created_at: now(), ownerId: user.id }
      leads.update(lead.id, { notes: [...lead.notes, note] })
      return { content: note.content, created_at: note.created_at, owner: people.ref(user) }
    },
  )
  api.put<{ Body: { status?: number } }>('/sponsorship/lead/status/:id(\\d+)', owning, ({ named, body }) => {
    const status = Number(body.status)
    if (![1, 2, 3, 4, 5].includes(status)) refuse(400)
    // Only leads to call again have a date for it.
    return change(named.lead, { status, ...(status !== 3 && { re_contact_at: null }) })
  })
  api.put<{ Body: { date?: number } }>('/sponsorship/lead/recontact/:id(\\d+)', owning, ({ named, body }) => {
    const date = new Date(Number(body.date) * 1000)
    if (!Number(body.date) || isNaN(date.getTime())) refuse(400)
    return change(named.lead, { re_contact_at: dateText(date), isReminded: false })
  })
  const handingOver = needs({ id: 'own lead', 'body.user': 'know person' })
  api.put('/sponsorship/lead/owner/:id(\\d+)', handingOver, ({ named: { lead, person: colleague }, user }) => {
    if (!colleague.enabled || !settings.isOn('HAS_SPONSORSHIP_CLIENT', colleague)) refuse(400)
    const changed = change(lead, { ownerId: colleague.id, is_read: false })
    if (colleague.id !== user.id)
      sponsorship.tell(lead, 'sponsorship_new_lead', `${user.full_name} vous confie un lead`)
    return changed
  })
  api.put('/sponsorship/lead/preempt/:id(\\d+)', needs({ id: 'read lead' }), ({ named: { lead }, user, query }) => {
    checkSeen(query, toLeadState(sponsorship.toLead(lead)))
    if (lead.ownerId !== user.id && ![1, 3].includes(lead.status)) refuse(409)
    const before = { ...lead }
    const taken = change(lead, { ownerId: user.id, is_read: true })
    // Otherwise both would call the client.
    if (before.ownerId !== user.id)
      sponsorship.tell(before, 'sponsorship_new_lead', `${user.full_name} a repris votre lead`)
    return taken
  })

  // Figures

  const depths = { metric: 'sector', 'metric/level': 'agency', 'metric/consultant': 'advisor' } as const
  for (const [path, depth] of Object.entries(depths))
    api.get<FiguresQuery>(`/sponsorship/${path}`, ({ query, user }) =>
      sponsorship.maySeeFigures(user)
        ? sponsorship.figures(depth, sponsorship.readPeriod(query), Number(query.levelId))
        : refuse(403),
    )
}
