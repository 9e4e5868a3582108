/*
 * Lets administrators create, change, close, reopen and anonymize accounts, and manage their
 * passwords, points, workspace rights and the rules for hiding people by role. The largest request
 * changes an account: helpers turn the sent form into identity, roles, register entry and rights,
 * and the handler stores the account before it writes the rights. Guards choose who may call a
 * route, while some fields are also filtered by the sender's own role. Most of the state lives in
 * the shared `people`, `workspaces` and `organisation` records, and the staff register must agree
 * with the `employee` of each account.
 */
import { isEmail } from '../../src/core/addresses'
import { toHidingState } from '../../src/services/people/organisation/comparedState'
import { ByName, Each, Fields, Figure, Flag, Id, List, OneOf, type Sent, Text } from '../bodies'
import { dateText } from '../dates'
import { File } from '../forms'
import { anonymize } from '../records/anonymity'
import { hidingRoles, holds } from '../records/hidingRules'
import { checkStrength } from '../passwords'
import { withoutAddresses } from '../records/organisation'
import { type Person, hasRole } from '../records/people'
import type { Employee } from '../records/staff'
import { checkSeen, defineRoutes, found, needs, only, refuse, takes } from '../requests'
import type { Connection } from '../session'
import { readFigure, readSpreadsheet } from '../spreadsheets'

/**
 * Drives both the accepted form fields and the copying in `readIdentity`, so a name added here is
 * accepted and stored by both account routes.
 */
const identity = ['first_name', 'last_name', 'email', 'job', 'city', 'company', 'mobile_phone_number'] as const
const newAccount = { ...Each(Text, ...identity, 'password'), activity_report_interval: Figure }
const account = {
  ...Each(Text, ...identity, 'api_key'),
  activity_report_interval: Figure,
  update_roles: ByName(Flag),
  employee: Fields({ id: Id('know employee') }),
  employeeLevels: List(Id('know level')),
  manualOrganizationalUnitsSelected: List(Id('know unit')),
  restricted_level_configs: List(Fields({ index: Figure })),
  // For each role that runs campaigns: the people whom its campaigns may address
  campaign_restricted_targets: ByName(Text),
  campaign_restricted_workspaces: ByName(List(Id('know workspace'))),
  campaign_restricted_user_organizational_units: ByName(List(Id('know unit'))),
  /** By their dimension. */
  missions_manager_levels: ByName(List(Id('know level'))),
  post_restricted_workspaces: List(Id('know workspace')),
  // By the id of the workspace
  workspace_rules: ByName(Fields(Each(Flag, 'is_readable', 'is_half_readable', 'is_writable'))),
  workspace_admin_rules: ByName(Fields({ is_admin: Flag })),
  to_copy: Id('know person'),
}
type SentAccount = Sent<typeof account>

const forSuperAdmins = ['ROLE_ADMIN', 'ROLE_SUPER_ADMIN', 'ROLE_API', 'ROLE_METRICS']

/** Whole points; NaN for any other text. */
function toPoints(text: string) {
  // NaN stands for unreadable text as well as for fractions, so callers have a single case to
  // test.
  const points = readFigure(text) ?? NaN
  return Number.isInteger(points) ? points : NaN
}

/** Requests of administrators about other people's accounts. */
export default defineRoutes(
  ({
    api,
    people,
    workspaces,
    organisation,
    sessions,
    store,
    files,
    mails,
    clock,
    badges,
    profiles,
    notices,
    settings,
    campaigns,
  }) => {
    const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')
    const administering = needs({ id: 'administer person' })
    const superAdmins = needs({ id: 'administer person' }, only('ROLE_SUPER_ADMIN'))
    const someone = (id: unknown) => found(people.all.get(Number(id)))
    const register = store.collection<Employee>('employees')

    // Without `person` this reads a new account; with it, the sent fields are laid over the
    // present ones.
    function readIdentity(sent: Sent<typeof newAccount>, person?: Person) {
      // A field that is left out stays as it is, but one sent as null becomes an empty text.
      // Omitting `last_name` therefore keeps it, while sending null for it ends in a 400 below.
      const changes = Object.fromEntries(identity.flatMap((name) => (name in sent ? [[name, sent[name] ?? '']] : [])))
      // The checks run on the merged values, because a request may change the first name alone and
      // `full_name` still needs both.
      const { first_name, last_name, email } = { ...person, ...changes } as Person
      if (!first_name?.trim() || !last_name?.trim() || !isEmail(email ?? '')) refuse(400)
      const owner = people.byName(email)
      // Finding the same person is fine: it happens whenever an account is saved with its address
      // unchanged.
      if (owner && owner.id !== person?.id) refuse(409, { error: 'UI_ADDRESS_TAKEN' })
      // The trimmed, lower-case address also serves as `username`. Both come after `...changes` in
      // the result, so they replace the address as typed.
      const name = email.trim().toLowerCase()
      // A sent 0 is kept, since `??` passes over null and undefined alone; 1 applies when neither
      // the form nor the account has a value.
      const activity_report_interval = sent.activity_report_interval ?? person?.activity_report_interval ?? 1
      return {
        ...changes,
        email: name,
        username: name,
        full_name: `${first_name} ${last_name}`,
        activity_report_interval,
      }
    }

    /** Only super-administrators can give administrator roles. */
    function readRoles({ update_roles = {} }: SentAccount, person: Person, sender: Person) {
      // A change to one of these roles by anybody else is dropped without an error, so the rest of
      // the form is still saved.
      const changes = Object.entries(update_roles).filter(
        ([role]) => !forSuperAdmins.includes(role) || hasRole(sender, 'ROLE_SUPER_ADMIN'),
      )
      // Starts from the roles held, so a role the form doesn't mention stays. Roles A and B with
      // `{ B: false, C: true }` give A and C.
      const roles = new Set(person.roles)
      for (const [role, isHeld] of changes) roles[isHeld ? 'add' : 'delete'](role)
      return [...roles]
    }

    /** Links an account to an entry of the staff register. Its earlier entry becomes free for another account. */
    function linkEmployee({ employee, employeeLevels }: SentAccount, person: Person): Person['employee'] {
      const id = employee?.id
      const entry = id ? found(register.get(id)) : undefined
      const owner = people.all.get(entry?.user_id)
      // Refused before the first write to the register, so a conflict leaves every entry as it
      // was.
      if (owner && owner.id !== person.id) refuse(409, { error: 'UI_EMPLOYEE_TAKEN' })
      // Frees what the person held before. Without an id this covers all their entries, which is
      // how an account gets unlinked.
      for (const former of register.filter(({ user_id }) => user_id === person.id))
        if (former.id !== id) register.update(former.id, { user_id: undefined })
      // Levels are chosen in this order: those sent, those of the register entry, those the person
      // has if `employee` came without an id, and none if `employee` is null. Sent ids of unknown
      // levels are left out.
      const known = entry?.levels ?? (employee ? person.employee.levels : [])
      const levels = employeeLevels?.flatMap((each) => organisation.levels.get(each) ?? []) ?? known
      if (!id) return { levels }
      // The link is kept on both sides: the entry gets the account's id and levels here, and the
      // caller stores the returned id and levels in the account.
      register.update(id, { user_id: person.id, levels })
      return { id, levels }
    }

    /**
     * The rights that the sender has changed. A level that comes or goes with the same request decides about the others.
     */
    function readRights({ workspace_rules, workspace_admin_rules, to_copy }: SentAccount, person: Person, by: Person) {
      const copied = to_copy && someone(to_copy)
      // Workspaces in which the sender may not enrol people are skipped, whatever the form says
      // about them.
      const meant = workspaces.all.filter((workspace) => workspaces.mayEnrol(workspace, by))
      return meant.map((workspace) => {
        // When rights are copied from another person, the rules sent in the same form are ignored.
        if (copied)
          return {
            workspace,
            changes: workspaces.takenRights(workspace, person, workspaces.rightsOf(workspace, copied)),
          }
        const sent = workspace_rules?.[workspace.id]
        // Undefined means that no admin rules were sent, and the right stays untouched. Once the
        // map is sent, a workspace missing from it counts as false: `{ 5: { is_admin: true } }`
        // gives the right in 5 and denies it in the others.
        const isAdmin = workspace_admin_rules && Boolean(workspace_admin_rules[workspace.id]?.is_admin)
        const { is_readable, is_half_readable, is_writable } = sent ?? {}
        const given = {
          ...(sent && {
            is_readable: Boolean(is_readable),
            is_half_readable: Boolean(is_half_readable),
            is_writable: Boolean(is_writable),
          }),
          ...(isAdmin !== undefined && { is_admin: isAdmin }),
        }
        const rule: Partial<Record<string, unknown>> = { ...workspaces.ruleOf(workspace, person) }
        // Keeps just what differs from the present rule. If the rule has `is_readable: true` and
        // both `is_readable` and `is_writable` are sent as true, `is_writable` alone remains. A
        // right absent from the rule differs from false too.
        const changes = Object.entries(given).filter(([right, isHeld]) => isHeld !== rule[right])
        return { workspace, changes: Object.fromEntries(changes) }
      })
    }

    api.post('/users', takes({ user: Fields(newAccount) }, editors), async ({ body, user }) => {
      const sent = body.user ?? refuse(400)
      const changes = readIdentity(sent)
      // Checked before the account is added, so that a refused password leaves no account without
      // one.
      const password = checkStrength(sent.password || refuse(400), settings)
      const person = people.add({ ...changes, created_at: dateText(new Date(clock())) } as never)
      await sessions.setPassword(person, password)
      return people.account(person, user)
    })

    const changing = takes({ user: Fields(account) }, administering)
    api.put('/users/:id(\\d+)/admin', changing, ({ named, body, user }) => {
      const { person } = named
      const sent = body.user ?? refuse(400)
      // Sending `manualOrganizationalUnitsSelected` replaces the units chosen by hand. Units for
      // which `isLinked` holds are kept in front, and ids of unknown units are dropped.
      const { units } = organisation
      // Worked out against the rules and levels from before the update, but written after it, once
      // the new roles and levels are stored.
      const rights = readRights(sent, person, user)
      // The fields are evaluated in order: `readIdentity` can refuse before `linkEmployee` writes
      // to the register. Parts added by a conditional spread keep their old value when they aren't
      // sent, whereas the campaign restrictions and `missions_manager_levels_ids` are emptied, so
      // a client must send those each time. The levels lose their dimension: `{ 1: [4, 5], 2: [9]
      // }` is stored as [4, 5, 9].
      people.all.update(person.id, {
        ...readIdentity(sent, person),
        roles: readRoles(sent, person, user),
        ...('employee' in sent && { employee: linkEmployee(sent, person) }),
        ...(sent.manualOrganizationalUnitsSelected && {
          organizational_units: [
            ...person.organizational_units.filter(({ id }) => organisation.isLinked(found(units.get(id)), person)),
            ...sent.manualOrganizationalUnitsSelected.flatMap((id) => units.get(id) ?? []).map(withoutAddresses),
          ] as Person['organizational_units'],
        }),
        campaign_restricted_targets: (sent.campaign_restricted_targets ?? {}) as Person['campaign_restricted_targets'],
        campaign_restricted_workspaces: sent.campaign_restricted_workspaces ?? {},
        campaign_restricted_user_organizational_units: sent.campaign_restricted_user_organizational_units ?? {},
        missions_manager_levels_ids: Object.values(sent.missions_manager_levels ?? {}).flat(),
        ...(sent.post_restricted_workspaces && { post_restricted_workspaces: sent.post_restricted_workspaces }),
        ...(sent.api_key && hasRole(user, 'ROLE_SUPER_ADMIN') && { api_key: sent.api_key }),
        ...(sent.restricted_level_configs &&
          hasRole(user, 'ROLE_SUPER_ADMIN') && {
            restrictedLevelConfigs: sent.restricted_level_configs.map(({ index }) => index),
          }),
      })
      // Workspaces without a change get no call, so saving the form untouched sets no rule.
      for (const { workspace, changes } of rights)
        if (Object.keys(changes).length) workspaces.setRule(workspace, person, changes)
      // Looks the person up again, so that the answer is built from the stored account after the
      // update.
      return people.account(someone(person.id), user)
    })

    api.put('/users/:id(\\d+)/password', takes({ password: Text }, superAdmins), async ({ named, body }) => {
      await sessions.setPassword(named.person, checkStrength(body.password || refuse(400), settings))
    })
    api.delete('/users/:id(\\d+)', administering, ({ named: { person }, user }) => {
      // Administrators can't close their own account, which would also end the session they are
      // working in.
      if (person.id === user.id) refuse(409)
      people.close(person)
      // Closing goes together with ending the person's sessions, so they don't stay logged in.
      sessions.endAll(person.id)
    })
    api.put('/users/:id(\\d+)/enable', administering, ({ named }) => {
      people.reopen(named.person)
    })
    api.put('/users/:id(\\d+)/anonymize', administering, ({ named }) => {
      // An account has to be closed before it can be anonymized.
      if (named.person.enabled) refuse(409, { error: 'REFUSED_DECIDED' })
      const records = { people, profiles, organisation, workspaces, campaigns, files, notices, mails, store }
      anonymize(records, named.person)
    })
    api.post(
      '/dashboard/users/rewards/import',
      takes({ importUserRewardsAttachment: File }, editors),
      ({ body, user }) => {
        const lines = readSpreadsheet(files.readUpload(body.importUserRewardsAttachment, user))
        // Rows are numbered before the empty ones are dropped, so errors name the row as it stands
        // in the spreadsheet. With an empty row 2, the first entry is still reported as row 3.
        const [head, ...rows] = lines
          .map(([email = '', points = ''], index) => ({ row: index + 1, email, points: points.trim() }))
          .filter(({ email, points }) => email || points)
        // An empty sheet has no `head`; its missing email already differs from 'email', so
        // `head.points` isn't read.
        if (head?.email.toLowerCase() !== 'email' || head.points.toLowerCase() !== 'points')
          refuse(400, { message: 'HEADERS_BAD_VALUE' })
        // All unknown addresses are collected, so that one answer names every row to correct.
        const unknown = rows.map(({ email }) => email).filter((email) => !people.byName(email))
        if (unknown.length) refuse(400, { message: 'IMPORT_POINTS_BAD_EMAILS', data: { ...unknown } })
        // The comparison is negated because NaN fails it, which catches unreadable points along
        // with too large ones. -500 passes, 1000000000 doesn't.
        const errors = rows
          .filter(({ points }) => !(Math.abs(toPoints(points)) < 1e9))
          .map(({ row, points }) => ({ row, message: 'UI_POINTS_CANNOT_READ', points }))
        if (errors.length) refuse(400, { errors })
        // Nothing is credited until all rows have passed, so a refused file can be corrected and
        // sent again without crediting anyone twice. An address on two rows gets both amounts. The
        // check for unknown addresses justifies the `!`.
        for (const { email, points } of rows) badges.credit(people.byName(email)!, toPoints(points))
        return { total_user_rewards_imported: rows.length }
      },
    )
    api.put('/users/:id(\\d+)/erase/points', administering, ({ named }) => badges.erasePoints(named.person))
    api.post('/user/:id(\\d+)/assistance/mail', superAdmins, ({ named: { person }, user }) => {
      const text = `${user.full_name} utilise votre compte pour vous aider.`
      mails.send({ to: person.email, subject: 'Mode assistance', text })
    })
    api.get<{ Params: { count: number } }>(
      '/user/:id(\\d+)/last/:count(\\d+)/connections',
      superAdmins,
      ({ named, params }) =>
        store
          .collection<Connection>('connections')
          .filter(({ personId }) => personId === named.person.id)
          .sort((one, other) => other.at.localeCompare(one.at))
          .slice(0, params.count)
          .map(({ at, is_mobile, mobile_os, application_version }) => ({
            created_at: at,
            platform: is_mobile ? (mobile_os ?? 'mobile') : 'web',
            app_version: application_version ?? '',
            app_build: '',
          })),
    )
    api.delete('/workspaces/rules/:userId(\\d+)', needs({ userId: 'administer person' }), ({ named, user }) => {
      // Sets all four rights to false, but leaves the rules of workspaces where the sender may not
      // enrol people.
      for (const workspace of workspaces.all.filter((one) => workspaces.mayEnrol(one, user)))
        workspaces.setRule(workspace, named.person, {
          is_readable: false,
          is_half_readable: false,
          is_writable: false,
          is_admin: false,
        })
    })

    // The path holds roles separated by commas. 'A,B' gives one count under each name, and a
    // person who holds both is counted in both. Closed accounts don't count.
    api.get<{ Params: { roles: string } }>('/users/:roles/by/role/count', editors, ({ params }) =>
      Object.fromEntries(
        params.roles
          .split(',')
          .map((role) => [
            role,
            { total_users: people.all.filter((each) => each.enabled && holds(each, role)).length },
          ]),
      ),
    )

    const rules = organisation.hidingRules
    api.get('/blacklist/rules', editors, () => rules.all.all())
    const hiding = { levels: List(Id('know level')), roles: List(Text), roleToApply: OneOf(...hidingRoles) }
    api.put('/role/hide/list/users', takes(hiding, editors), ({ body }) => {
      const { levels = [], roles = [], roleToApply } = body
      if (!levels.length && !roles.length) refuse(400, { message: 'UI_FILL_IN_ANY' }) // a rule for nobody
      rules.add({ levels, roles, role_to_apply: roleToApply ?? refuse(400) })
    })
    api.put('/reset/role/hide/list/users', takes({ ruleId: Figure }, editors), ({ body, query }) => {
      // Without a `ruleId`, or with 0, every rule is meant and the whole list is reset.
      const meant = rules.all.filter(({ id }) => !body.ruleId || id === body.ruleId)
      // The comparison with what the client saw needs a single rule, so a full reset goes without
      // it. So does an id that matches nothing, which then removes nothing.
      if (body.ruleId && meant.length) checkSeen(query, toHidingState(meant[0]))
      rules.remove(meant.map(({ id }) => id))
    })
  },
)
