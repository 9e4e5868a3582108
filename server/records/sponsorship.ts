/*
 * Takes recommendations from advisors, writes to the recommended person and turns an acceptance
 * into a lead for the advisor. A stored client begins as open; an answer, or a delay that runs out
 * in `followDelays`, makes it accepted, refused or expired, and `accept` adds the lead.
 * Programmes, clients and leads live in three collections of the server's store, which the methods
 * share. Much of the code reads a lead's status through `statusOf`, because it also depends on
 * whether the owner is still enabled. The remaining methods decide who may read what, build the
 * records for staff and for the public page, and count figures by sector, agency or advisor.
 */
import { compareTexts } from '../../src/core/compareTexts'
import { randomBytes } from 'node:crypto'
import { isEmail } from '../../src/core/addresses'
import { isWholeNumber, toDialled } from '../../src/core/telephone'
import { anchors, readAddress } from '../../src/presentation/html/nameLinks'
import type {
  ContactOption,
  Gender,
  PublicClient,
  Recommendation,
  SponsoredClient,
  SponsorshipLead,
  SponsorshipMetricsAnswer,
  SponsorshipMetricsRow,
  SponsorshipProgram,
  SponsorshipStats,
} from '../../src/services/sponsorship/records'
import { fillTags } from '../../src/services/sponsorship/tags'
import { found, refuse } from '../answers'
import { dateText, hour, mondayOf } from '../dates'
import { decodeSigns, toText } from '../html'
import type { Server } from '../server'
import { hasRole, isAmong, type Level, type Person } from './people'

export interface StoredProgram extends SponsorshipProgram {
  id: number
  position: number
}

/**
 * `recommend` fills either `sponsored_phone` or `sponsored_email` and leaves the other as an empty
 * text, and `write` picks the kind of message accordingly.
 */
export interface StoredClient {
  /** Part of the addresses in e-mails, so it must be impossible to guess. */
  id: string
  status: number
  created_at: string
  opened_at?: string
  answered_at?: string
  /** The advisor who has entered it. */
  ownerId: number
  programId: number
  sponsor_gender: Gender | null
  sponsor_lastname: string
  sponsor_firstname: string
  sponsored_gender: Gender | null
  sponsored_lastname: string
  sponsored_firstname: string
  sponsored_phone: string
  sponsored_email: string
  has_accepted_implicitly: boolean
  option_selected?: string
}

export interface StoredLead {
  id: number
  clientId: string
  /**
   * Starts as the client's owner but can differ from it later, which is why `mayDelete` and
   * `leadsOf` look at both.
   */
  ownerId: number
  status: number
  is_read: boolean
  created_at: string
  re_contact_at: string | null
  /** The advisor has been reminded to call again. */
  isReminded?: boolean
  notes: { content: string; created_at: string; ownerId: number }[]
}

/**
 * Clients and leads have separate scales with overlapping numbers: 4 is `refused` for a client and
 * `lost` for a lead, so a code means nothing without its record.
 */
export const [open, accepted, refused, expired] = [2, 3, 4, 5]
const [toContact, inProgress, takeNews, lost, won] = [1, 2, 3, 4, 5]

export const contactOptions: ContactOption[] = ['agency', 'vumo', 'other_agency']
export const programPictures = ['logo', 'background_image', 'download_image'] as const
/**
 * Leaves out empty fields and copes with a programme without a template: if only `logo` is set,
 * the result has one entry.
 */
export const filesOf = ({ program_file, template }: SponsorshipProgram) =>
  [program_file, ...programPictures.map((name) => template?.[name])].flatMap((file) => (file ? [file] : []))

type Choice = 'sponsor_gender' | 'sponsored_gender' | 'program'
type SentRecommendation = Partial<Omit<Recommendation, Choice> & Record<Choice, number | null>>

export const trim = (text?: string | null) => text?.trim() ?? ''
/**
 * Any code other than 1 or 2 is stored as null instead of being rejected.
 */
const toGender = (code?: number | null): Gender | null => (code === 1 || code === 2 ? code : null)
/** The same for a number as one dials it from abroad. */
const toNumber = (text: string) => toDialled(text).replace(/^(\+|00)33/, '0')

/** Clients recommend somebody to their advisor, who contacts that person once they have accepted. */
export class Sponsorship {
  constructor(private readonly server: Server) {}

  get programs() {
    return this.server.store.collection<StoredProgram>('sponsorship_programs')
  }
  get clients() {
    return this.server.store.collection<StoredClient>('sponsored_clients')
  }
  get leads() {
    return this.server.store.collection<StoredLead>('sponsorship_leads')
  }

  sortedPrograms() {
    return this.programs.all().sort((one, other) => one.position - other.position || one.id - other.id)
  }

  /** Moves a programme by one place. All are renumbered, since several may have the same position. */
  move(program: StoredProgram, step: 1 | -1) {
    const sorted = this.sortedPrograms()
    // `indexOf` compares by identity, so the programme must be the object that the collection
    // itself returns, not a copy.
    const index = sorted.indexOf(program)
    const other = index + step
    // At either end there is no neighbour and nothing is swapped, but the renumbering still
    // happens. With A, B and C at positions 1, 1 and 2, moving B by 1 gives A 1, C 2, B 3.
    if (sorted[other]) [sorted[index], sorted[other]] = [sorted[other], sorted[index]]
    sorted.forEach((program, position) => this.programs.update(program.id, { position: position + 1 }))
  }

  recommend(sent: SentRecommendation, advisor: Person) {
    const contact = trim(sent.sponsored_contact)
    const program = this.programs.get(sent.program)
    const names = {
      sponsor_lastname: trim(sent.sponsor_lastname),
      sponsor_firstname: trim(sent.sponsor_firstname),
      sponsored_lastname: trim(sent.sponsored_lastname),
      sponsored_firstname: trim(sent.sponsored_firstname),
    }
    // `refuse` ends the method, so the code below can rely on an enabled programme and on a
    // contact that is either an e-mail address or a number.
    if (!program?.enabled || !(isEmail(contact) || isWholeNumber(contact))) refuse(400)
    if (!Object.values(names).every(Boolean)) refuse(400)

    // Addresses are compared without regard to case, numbers without their French prefix:
    // +33612345678 and 0612345678 are the same person.
    const isSame = ({ sponsored_email, sponsored_phone }: StoredClient) =>
      isEmail(contact)
        ? sponsored_email.toLowerCase() === contact.toLowerCase()
        : toNumber(sponsored_phone) === toNumber(contact)
    // The search covers all advisors and programmes, because it concerns the person and not the
    // offer. A refusal is checked first and wins over an open recommendation. An expired one
    // blocks nothing, so that person can be recommended again.
    const before = this.clients.filter(isSame)
    if (before.some(({ status }) => status === refused)) refuse(403)
    if (before.some(({ status }) => status === open || status === accepted)) refuse(409)

    const client = this.add({
      ...names,
      sponsor_gender: toGender(sent.sponsor_gender),
      sponsored_gender: toGender(sent.sponsored_gender),
      sponsored_email: isEmail(contact) ? contact : '',
      sponsored_phone: isEmail(contact) ? '' : contact,
      ownerId: advisor.id,
      programId: program.id,
      created_at: this.server.now(),
    })
    this.write(client)
  }

  add(
    client: Omit<StoredClient, 'id' | 'status' | 'has_accepted_implicitly'> &
      Partial<Pick<StoredClient, 'id' | 'status' | 'has_accepted_implicitly'>>,
  ) {
    // The defaults come before `...client`, so a caller can set its own id or status. A key that
    // is present with the value undefined would overwrite them too.
    return this.clients.insert({
      id: randomBytes(16).toString('hex'),
      status: open,
      has_accepted_implicitly: false,
      ...client,
    })
  }

  /** Sends the e-mail with the links for accepting and refusing. */
  write(client: StoredClient) {
    const program = found(this.programs.get(client.programId))
    const addresses = { form: `/public/landing?id=${client.id}`, refusal: `/public/refuse/sponsor?id=${client.id}` }
    const links = { 'lien formulaire': addresses.form, 'lien refus': addresses.refusal, '/lien refus': '' }
    // `toPublic` gives names only while the client is open, so this must run before any answer is
    // recorded; otherwise the text would lack them.
    const content = fillTags(
      client.sponsored_email ? program.email_content : program.sms_content,
      this.toPublic(client),
      links,
    )
    // Links that the programme's author has put into the text become buttons with their own
    // labels. Those without an address are dropped.
    const named = [...content.matchAll(anchors)].flatMap(([, attributes, label]) => {
      const address = decodeSigns(readAddress(attributes))
      return address ? [{ label: toText(label), address }] : []
    })
    // Used only if the text has no such links. Each button then appears only if its address stands
    // in the text as plain characters.
    const usual = [
      { label: 'Ouvrir le formulaire', address: addresses.form },
      { label: 'Refuser', address: addresses.refusal },
    ]
    const { full_name } = this.server.people.ref(client.ownerId)
    // Without an e-mail address, the same call sends to the telephone number. The advisor's name
    // stands in the subject if the programme has no sender name.
    this.server.mails.send({
      to: client.sponsored_email || toDialled(client.sponsored_phone),
      subject: `${program.email_from_name || full_name} : ${program.label_public}`,
      text: toText(content.replace(anchors, '')), // they are shown as buttons below
      links: named.length ? named : usual.filter(({ address }) => content.includes(address)),
    })
  }

  /** Handles all dates that have passed: recommendations without an answer, and reminders to call somebody again. */
  followDelays() {
    const now = this.server.clock()
    for (const client of this.clients.filter(({ status }) => status === open)) {
      const program = this.programs.get(client.programId)
      // The delay is in hours: with 48, a recommendation made on Monday at 10:00 is due on
      // Wednesday from 10:00 on. Zero, an unreadable value or a deleted programme gives no usable
      // delay, and the recommendation stays open. Past this check the programme therefore exists,
      // which `program!` relies on.
      const delay = Number(program?.acceptation_delay) * hour
      if (!delay || now < new Date(client.created_at).getTime() + delay) continue
      if (program!.is_acceptation_implicit) this.accept(client, true)
      else this.clients.update(client.id, { status: expired })
    }
    // Dates are compared as texts, which works only while `re_contact_at` is written year first,
    // like the result of `dateText`.
    const today = dateText(new Date(now))
    for (const lead of this.leads.filter(({ status }) => status === takeNews)) {
      if (lead.isReminded || !lead.re_contact_at || lead.re_contact_at > today) continue
      // Marked before the notice is given, so that the next run passes the lead over.
      this.leads.update(lead.id, { isReminded: true })
      this.tell(lead, 'sponsorship_need_news', 'Il est temps de prendre des nouvelles', this.decidersOf(lead))
    }
  }

  /**
   * Doesn't look at the present status, and each call adds a lead. Callers must make sure that the
   * client may still be accepted, as `followDelays` does by choosing open ones.
   */
  accept(client: StoredClient, isImplicit = false) {
    const answered_at = this.server.now()
    this.clients.update(client.id, { status: accepted, has_accepted_implicitly: isImplicit, answered_at })
    const lead = this.addLead(client)
    this.tell(lead, 'sponsorship_new_lead', 'Un nouveau lead vous attend', this.decidersOf(lead))
  }

  /** People may refuse at any time, also what they or their silence have accepted: nobody calls them any more. */
  refuse(client: StoredClient) {
    // A repeated refusal changes nothing, so the time of the first one is kept.
    if (client.status === refused) return
    this.clients.update(client.id, { status: refused, answered_at: this.server.now() })
    // Leads that are already won keep their status; those in any other state become lost.
    for (const lead of this.leads.filter(({ clientId, status }) => clientId === client.id && status !== won))
      this.leads.update(lead.id, { status: lost })
  }

  /**
   * `more` comes last and can replace any of these values, including the owner and the status.
   */
  addLead({ id, ownerId }: StoredClient, more: Partial<StoredLead> = {}) {
    return this.leads.insert({
      clientId: id,
      ownerId,
      status: toContact,
      is_read: false,
      created_at: this.server.now(),
      re_contact_at: null,
      notes: [],
      ...more,
    })
  }

  /** Who sees to it that somebody contacts the client. */
  private decidersOf({ ownerId }: StoredLead) {
    return this.server.people.deciders([ownerId])
  }
  /** What an advisor has begun who is no longer there begins anew. */
  statusOf({ status, ownerId }: StoredLead) {
    // Only the result changes, not the record: a lead stored with 2 whose owner is disabled or
    // deleted counts as 1. It thereby returns to the lists of new leads and can be read by
    // colleagues again.
    return status === inProgress && !this.server.people.all.get(ownerId)?.enabled ? toContact : status
  }

  tell(lead: StoredLead, type: string, title: string, people: { id: number }[] = [{ id: lead.ownerId }]) {
    const { id, clientId } = lead
    const client = this.clients.get(clientId)
    const subtitle = client && `${client.sponsored_firstname} ${client.sponsored_lastname}`
    const told = people.map((person) => person.id)
    this.server.notices.give(told, type, { type, title, subtitle, sponsorshipClientLeadId: id })
  }

  /** The advisor, the one who entered the recommendation, and their colleagues while the lead can be taken over. */
  mayRead(lead: StoredLead, person: Person) {
    const isColleague = hasRole(person, 'ROLE_INTERNAL')
    return this.mayDelete(lead, person) || (isColleague && [toContact, takeNews].includes(this.statusOf(lead)))
  }
  /**
   * Also decides who reads the notes, and is the first half of `mayRead`, so widening it opens
   * more than deletion. If the client no longer exists, its owner is undefined and matches no one.
   */
  mayDelete({ ownerId, clientId }: StoredLead, person: Person) {
    return [ownerId, this.clients.get(clientId)?.ownerId].includes(person.id) || hasRole(person, 'ROLE_ADMIN')
  }

  /**
   * Won and lost leads are in neither of the first two lists. `transferred` holds leads of any
   * status that the person once entered but no longer decides about. An unknown or absent list
   * name gives an empty result. The newest come first.
   */
  leadsOf(person: Person, list?: string) {
    const isIn = (lead: StoredLead) => {
      const isOwn = isAmong(this.decidersOf(lead), person)
      if (list === 'new') return isOwn && [toContact, takeNews].includes(this.statusOf(lead))
      if (list === 'in_progress') return isOwn && this.statusOf(lead) === inProgress
      return list === 'transferred' && !isOwn && this.clients.get(lead.clientId)?.ownerId === person.id
    }
    return this.leads.filter(isIn).sort((one, other) => (one.created_at < other.created_at ? 1 : -1))
  }

  /** Colleagues who could take it over read no notes before they do. */
  toLead(stored: StoredLead, reader: Person): SponsorshipLead {
    const { clientId, ownerId, notes, isReminded: _told, ...lead } = stored
    const { people } = this.server
    const client = this.clients.get(clientId)
    // `status` must follow `...lead`, or the stored value would replace the computed one.
    return {
      ...lead,
      status: this.statusOf(stored),
      owner: people.ref(ownerId),
      notes: this.mayDelete(stored, reader)
        ? notes.map(({ ownerId: writerId, ...note }) => ({ ...note, owner: people.ref(writerId) }))
        : undefined,
      sponsorship_client: client && this.toClient(client),
    }
  }

  /**
   * Unlike `toPublic`, it keeps names and contact details whatever the status, so it is meant for
   * readers who may see them.
   */
  toClient(client: StoredClient): SponsoredClient {
    const { ownerId, programId, ...fields } = client
    return {
      ...fields,
      owner: this.server.people.ref(ownerId),
      sponsorship_client_program: this.programs.get(programId),
    }
  }

  /** After the answer, the page no longer shows any names. */
  toPublic(client: StoredClient): PublicClient {
    const { id, status, has_accepted_implicitly, programId } = client
    const program = this.programs.get(programId)
    // Only these four fields of the programme go out; its message texts and delay stay on the
    // server.
    const answer = {
      id,
      status,
      error: false,
      has_accepted_implicitly,
      sponsorship_client_program: program && {
        id: program.id,
        label_public: program.label_public,
        options: program.options,
        template: program.template,
      },
    }
    if (status !== open) return answer
    const owner = this.server.people.all.get(client.ownerId)
    const { sponsor_gender, sponsor_lastname, sponsor_firstname } = client
    const { sponsored_gender, sponsored_lastname, sponsored_firstname, sponsored_phone, sponsored_email } = client
    return {
      ...answer,
      sponsor_gender,
      sponsor_lastname,
      sponsor_firstname,
      sponsored_gender,
      sponsored_lastname,
      sponsored_firstname,
      sponsored_phone,
      sponsored_email,
      owner_lastname: owner?.last_name ?? '',
      owner_firstname: owner?.first_name ?? '',
      owner_agency: owner ? (this.levelOf(owner, 'SECOND')?.name ?? '') : '',
      delete_link: `/public/refuse/sponsor?id=${id}`,
    }
  }

  statsOf(person: Person): SponsorshipStats {
    const { id } = person
    // Leads are counted for those who decide about them, clients for the one who entered them.
    // After a transfer, a lead and its client can thus count for different people.
    const leads = this.leads
      .filter((lead) => isAmong(this.decidersOf(lead), person))
      .map((lead) => ({ status: this.statusOf(lead) }))
    const clients = this.clients.filter(({ ownerId }) => ownerId === id)
    const count = (records: { status: number }[], ...codes: number[]) =>
      records.filter(({ status }) => codes.includes(status)).length
    // Accepted clients have no count of their own, so the four counts by status can add up to less
    // than `sponsorship_client_count`.
    return {
      new: count(leads, toContact, takeNews),
      in_progress: count(leads, inProgress),
      lost: count(leads, lost),
      won: count(leads, won),
      sponsorship_client_count: clients.length,
      sponsorship_client_to_be_send_count: count(clients, 1),
      sponsorship_client_in_progress_count: count(clients, open),
      sponsorship_client_rejected_count: count(clients, refused),
      sponsorship_client_expired_count: count(clients, expired),
    }
  }

  // The figures

  /** The platform chooses which dimensions of the staff are sectors and agencies. */
  private levelOf({ employee }: Person, depth: 'FIRST' | 'SECOND'): Level | undefined {
    // A setting that is empty, zero or not a number falls back to 1 for the first level and 2 for
    // the second.
    const index =
      Number(this.server.settings.text(`PALVOREN_METRICS_${depth}_LEVEL_INDEX`)) || (depth === 'FIRST' ? 1 : 2)
    return employee.levels.find((level) => Number(level.index) === index)
  }

  maySeeFigures(person: Person) {
    // Units may be listed as numbers or as objects: [3, { id: 7 }] gives 3 and 7. Belonging to one
    // of them is enough, and an empty list sets no restriction.
    const units = this.server.settings.json<(number | { id: number })[]>('PALVOREN_METRICS_BY_OUS', [])
    const ids = units.map((unit) => Number(typeof unit === 'object' ? unit.id : unit))
    return !ids.length || person.organizational_units.some(({ id }) => ids.includes(id))
  }

  figures(
    by: 'sector' | 'agency' | 'advisor',
    period: (date: string) => boolean,
    levelId = 0,
  ): SponsorshipMetricsAnswer {
    const { people, organisation } = this.server
    const rows = new Map<string, SponsorshipMetricsRow>()
    // Holds one status per client. If a client has several leads, the last one in the collection
    // counts.
    const leadStatuses = new Map(this.leads.all().map((lead) => [lead.clientId, this.statusOf(lead)]))
    for (const client of this.clients.filter(({ created_at }) => period(created_at))) {
      const advisor = people.all.get(client.ownerId)
      // Recommendations of deleted advisors are left out of the figures, as are those of advisors
      // without a level of the requested kind further down.
      if (!advisor) continue
      const [sector, agency] = [this.levelOf(advisor, 'FIRST'), this.levelOf(advisor, 'SECOND')]
      // The level that encloses a row: a sector for agencies, an agency for advisors. Sectors have
      // none, so asking for them together with a `levelId` gives no rows.
      const around = { sector: undefined, agency: sector, advisor: agency }[by]
      if (levelId && around?.id !== levelId) continue
      const holder = { sector, agency, advisor: { id: advisor.id, name: advisor.full_name } }[by]
      if (!holder) continue
      const key = `${holder.id}`
      // An advisor's id is not a level's id, so advisor rows carry no `levelId`.
      if (!rows.has(key)) rows.set(key, blankRow(holder.name, by === 'advisor' ? undefined : holder.id))
      // The split goes by label: programmes with the same label are added together, and deleted
      // ones share the empty label.
      const program = this.programs.get(client.programId)?.label ?? ''
      count(rows.get(key)!, program, client, leadStatuses.get(client.id))
    }
    const parent = levelId ? organisation.levels.get(levelId) : undefined
    const results = [...rows.values()].sort((one, other) => compareTexts(one.name, other.name))
    return { results, ...(parent && { parentLevel: { name: parent.name } }) }
  }

  /** The first and last day of a period. */
  readPeriod({ period, startDate = '', endDate = '' }: { period?: string; startDate?: string; endDate?: string }) {
    const now = this.server.now()
    const month = now.slice(0, 7)
    // Months count from 0 in `Date` but from 1 in the text, hence minus 2: for 2025-03 it is 1,
    // February. For January it is -1, which `Date` turns into December of the year before.
    const lastMonth = dateText(new Date(Number(month.slice(0, 4)), Number(month.slice(5)) - 2, 1)).slice(0, 7)
    // The result is a test for single dates, not a pair of bounds. The present is read once above,
    // so one evaluation can't straddle midnight.
    return (date: string) => {
      const day = date.slice(0, 10)
      // Both ends are included. Without a start there is no lower bound, but without an end no
      // date matches, since every date sorts after an empty text.
      if (period === 'custom') return day >= startDate && day <= endDate
      if (period === 'last_week') return mondayOf(date) === mondayOf(now, -1)
      if (period === 'current_month') return day.startsWith(month)
      if (period === 'last_month') return day.startsWith(lastMonth)
      // Also applies to an absent or unknown period: the current week, from Monday on.
      return mondayOf(date) === mondayOf(now)
    }
  }
}

/**
 * Pairs each total with the field that splits it by programme. `blankRow` and `count` both work
 * from this table, and the type of `counted` demands a condition for each key added here.
 */
const counters = {
  numberLeads: 'programs',
  numberLeadsOpen: 'programsOpened',
  numberLeadsAccepted: 'programsAccepted',
  leadNew: 'leadProgramsNew',
  leadInProgress: 'leadProgramsInProgress',
  leadNeedsNews: 'leadProgramsNeedsNews',
  leadLost: 'leadProgramsLost',
  leadWon: 'leadProgramsWon',
} as const

/**
 * Each call creates new objects for the splits, so rows never add to each other's numbers.
 */
const blankRow = (name: string, levelId?: number): SponsorshipMetricsRow => ({
  name,
  levelId,
  ...Object.fromEntries(
    Object.entries(counters).flatMap(([total, parts]) => [
      [total, 0],
      [parts, {}],
    ]),
  ),
})

function count(row: SponsorshipMetricsRow, program: string, client: StoredClient, leadStatus?: number) {
  // The first three look at the recommendation, the others at its lead, and without a lead none of
  // those apply. `numberLeadsOpen` depends on `opened_at`, not on the status `open`. Somebody who
  // accepts and later refuses no longer counts as accepted.
  const counted: Record<keyof typeof counters, boolean> = {
    numberLeads: true,
    numberLeadsOpen: Boolean(client.opened_at),
    numberLeadsAccepted: client.status === accepted,
    leadNew: leadStatus === toContact,
    leadInProgress: leadStatus === inProgress,
    leadNeedsNews: leadStatus === takeNews,
    leadLost: leadStatus === lost,
    leadWon: leadStatus === won,
  }
  for (const total of Object.keys(counters) as (keyof typeof counters)[]) {
    if (!counted[total]) continue
    // The row must come from `blankRow`, which has set all totals to 0 and all splits to empty
    // objects.
    const parts = row[counters[total]]!
    row[total] = row[total]! + 1
    // The first client of a programme starts its entry at 1, so a split lists only programmes that
    // occur, and its numbers add up to the total.
    parts[program] = (parts[program] ?? 0) + 1
  }
}
