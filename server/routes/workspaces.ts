import type { Person } from '../records/people'
import { hasRole } from '../records/people'
import { allowed, defineRoutes, found, only, queryNumbers, refuse } from '../requests'
import type { Rule, Workspace } from '../records/workspaces'
import { takeIcon, type SentWorkspace } from '../records/workspaceSettings'

interface ById {
  Params: { id: number; userId: number }
  Body: Record<string, unknown>
}

const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')

/** The settings that owners can change in the feed. All others are changed in the back office. */
const ownersSettings = [
  'name',
  'description',
  'writer_description',
  'icon_color',
  'icon_name',
  'custom_post_action_label',
  'custom_filter_action_label',
  'custom_reward_label',
  'only_owner_folder_create',
  'allow_force_push',
  'only_writer_can_comment',
]

/** Reads addresses from a text with one on each line, or from a list. */
const addressesIn = (given: unknown): string[] =>
  (Array.isArray(given)
    ? given.map((one) => (typeof one === 'object' ? one?.email : one))
    : String(given ?? '').split(/[\s,;]+/)
  )
    .map((address) => String(address ?? '').trim())
    .filter(Boolean)

/** Workspaces, their people, and people's rights in them. */
export default defineRoutes((server) => {
  const { api, store, workspaces, people, now } = server
  const get = (id: number) => found(workspaces.all.get(id))
  const openFor = (person: Person, id: number) =>
    allowed(workspaces.all.get(id), (workspace) => workspaces.mayOpen(workspace, person))
  const managedBy = (person: Person, id: number) =>
    allowed(workspaces.all.get(id), (workspace) => workspaces.mayManage(workspace, person))

  for (const path of ['/workspaces/:id(\\d+)/infos', '/workspaces/:id(\\d+)']) {
    api.get<ById>(path, ({ user, params }) => workspaces.record(openFor(user, params.id), user))
  }
  api.get<ById>('/workspaces/:id(\\d+)/folders', ({ user, params }) => {
    const workspace = openFor(user, params.id)
    return { workspace: workspaces.record(workspace, user), folders: workspaces.foldersIn(workspace.id) }
  })

  api.get('/all/workspaces', editors, (request) => {
    const excluded = queryNumbers(request, 'excludedIds')
    return workspaces.all
      .filter(({ id }) => !excluded.includes(id))
      .map((workspace) => workspaces.record(workspace, request.user))
  })
  api.get('/all/public/workspaces', (request) => {
    const excluded = queryNumbers(request, 'excludedIds')
    return workspaces.all
      .filter((one) => !excluded.includes(one.id) && !one.is_secret && !workspaces.isArchived(one))
      .map((workspace) => workspaces.record(workspace, request.user))
      .map(({ id, name, icon_name, icon_color, reader, owner, category, allow_to_use_in_recruiting_campaign }) => {
        return { id, name, icon_name, icon_color, reader, owner, category, allow_to_use_in_recruiting_campaign }
      })
  })
  api.get('/all/workspace/forms', () => workspaces.forms.all())
  api.get('/workspaces/top/ambassador', ({ user }) =>
    workspaces.all
      .filter((workspace) => Boolean(workspace.ownerId) && !workspace.is_secret && workspaces.isListed(workspace, user))
      .filter(({ id }) => !user.post_restricted_workspaces?.length || user.post_restricted_workspaces.includes(id))
      .map((workspace) => workspaces.record(workspace, user)),
  )
  api.get<{ Querystring: { workspaces?: string } }>('/workspaces/distinct/contributors/count', ({ query }) => {
    let ids: unknown
    try {
      ids = JSON.parse(query.workspaces || '[]')
    } catch {
      refuse(400)
    }
    const meant = workspaces.all.filter(({ id }) => Array.isArray(ids) && ids.map(Number).includes(id))
    return new Set(meant.flatMap((workspace) => workspaces.peopleWith(workspace, 'is_readable'))).size
  })

  const lists = { writers: 'is_writable', followers: 'is_readable' } as const
  for (const [name, right] of Object.entries(lists)) {
    api.get<ById>(`/workspaces/:id(\\d+)/${name}`, ({ user, params }) => ({
      users: workspaces.peopleWith(openFor(user, params.id), right).map((person) => people.ref(person)),
      levelConfigs: store.collection('level_configs').all(),
    }))
    api.get<ById>(`/workspaces/:id(\\d+)/${name}/email`, ({ user, params }) => ({
      users: workspaces.peopleWith(managedBy(user, params.id), right).map(({ email }) => email),
    }))
  }
  api.get<ById>('/workspaces/:id(\\d+)/admins', ({ user, params }) => ({
    users: workspaces.peopleWith(managedBy(user, params.id), 'is_admin').map(({ email }) => email),
  }))

  // Replaces all rights. If some addresses are unknown, the others are saved and the unknown ones returned.
  api.put<ById>('/workspaces/:id(\\d+)/rules', ({ user, params, body }) => {
    const workspace = managedBy(user, params.id)
    const isOwner = workspace.ownerId === user.id || hasRole(user, 'ROLE_ADMIN')
    if (!isOwner && !workspace.subscribers_manageable_by_admins) refuse(403)
    const remaining: Record<string, string[]> = {}
    for (const [list, right] of [
      ['followers', 'is_readable'],
      ['writers', 'is_writable'],
      ['admins', 'is_admin'],
    ] as const) {
      if (body[list] === undefined) continue
      const addresses = addressesIn(body[list])
      const chosen = new Set(addresses.flatMap((address) => people.byName(address)?.id ?? []))
      for (const person of people.all.all()) {
        const has = chosen.has(person.id) || workspace.ownerId === person.id
        if (workspaces.ruleOf(workspace, person)[right] !== has) workspaces.setRule(workspace, person, { [right]: has })
      }
      const unknown = addresses.filter((address) => !people.byName(address))
      if (unknown.length) remaining[`remaining_${list}`] = unknown
    }
    if (Object.keys(remaining).length) refuse(400, { content: remaining })
  })
  api.put<ById>('/workspaces/:id(\\d+)/owner', ({ user, params, body }) => {
    const workspace = managedBy(user, params.id)
    const changes = Object.fromEntries(ownersSettings.filter((name) => name in body).map((name) => [name, body[name]]))
    const icon = takeIcon(server, body.icon as SentWorkspace['icon'], user)
    workspaces.all.update(workspace.id, { ...changes, ...icon })
    return workspaces.record(workspace, user)
  })

  api.put<ById>('/workspaces/:id(\\d+)/user', ({ user, params }) => {
    workspaces.setRule(openFor(user, params.id), user, { read_until: now() })
  })

  // For settings of a single person, which administrators can also change.
  function ownPerson({ user, params }: { user: Person; params: ById['Params'] }) {
    if (params.userId !== user.id && !hasRole(user, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN')) refuse(403)
    return found(people.all.get(params.userId))
  }
  function ownRule(request: { user: Person; params: ById['Params'] }) {
    const person = ownPerson(request)
    return { workspace: openFor(person, request.params.id), person }
  }
  api.put<ById>('/workspaces/:id(\\d+)/silents/:userId(\\d+)/mode', (request) => {
    const { workspace, person } = ownRule(request)
    if (!workspace.silent_mode) refuse(403)
    workspaces.setRule(workspace, person, { is_half_readable: !workspaces.ruleOf(workspace, person).is_half_readable })
  })
  api.post<ById>('/workspaces/:id(\\d+)/users/:userId(\\d+)/subscriptions', (request) => {
    const { workspace, person } = ownRule(request)
    workspaces.setRule(workspace, person, { followed: true })
  })
  // This also works for people who can no longer read the workspace.
  api.delete<ById>('/workspaces/:id(\\d+)/users/:userId(\\d+)/subscription', (request) => {
    const person = ownPerson(request)
    const workspace = get(request.params.id)
    workspaces.setRule(workspace, person, { followed: false })
  })

  const choices: Record<number, { right: 'is_readable' | 'is_writable' | 'is_half_readable'; setting: string }> = {
    0: { right: 'is_readable', setting: 'subscription_management_read_by_user' },
    1: { right: 'is_writable', setting: 'subscription_management_write_by_user' },
    2: { right: 'is_half_readable', setting: 'silent_mode' },
  }
  api.put<ById>('/workspaces/:id(\\d+)/rule/user', ({ user, params, body }) => {
    const rule = allowed(workspaces.rules.get(params.id), ({ personId }) => personId === user.id)
    const { right, setting } = choices[Number(body.type)] ?? refuse(400)
    if (!get(rule.workspace_id)[setting]) refuse(403)
    workspaces.rules.update(rule.id, { [right]: !rule[right] })
  })

  const withWorkspace = (rule: Rule, person: Person) => ({
    ...rule,
    workspace: workspaces.record(get(rule.workspace_id), person),
  })
  api.get('/all/authorized/workspaces/rules/by/user', ({ user }) => {
    const groups: Record<number, { name: string; workspaceRules: object[] }> = {}
    const isOffered = (workspace: Workspace) =>
      workspaces.isListed(workspace, user) ||
      (!workspace.is_secret &&
        !workspace.hidden &&
        Boolean(workspace.subscription_management_read_by_user) &&
        !workspaces.isArchived(workspace))
    for (const rule of workspaces.rulesOf(user).filter((one) => isOffered(get(one.workspace_id)))) {
      const category = found(workspaces.categories.get(get(rule.workspace_id).categoryId))
      groups[category.id] ??= { name: category.name, workspaceRules: [] }
      groups[category.id].workspaceRules.push(withWorkspace(rule, user))
    }
    return groups
  })
  api.get('/all/workspaces/user/subscriptions', ({ user }) =>
    workspaces
      .rulesOf(user)
      .filter(({ followed }) => followed)
      .map(({ workspace_id }) => ({ workspace_id, workspace_name: get(workspace_id).name })),
  )
  for (const [path, isMeant] of [
    ['/all/workspace/rules/by/user', () => true],
    ['/all/workspace/admin/rules/by/user', (rule: Rule) => rule.is_admin],
  ] as const) {
    api.get<{ Querystring: { userId?: string } }>(path, editors, ({ query }) => {
      const person = found(people.all.get(Number(query.userId)))
      return workspaces
        .rulesOf(person)
        .filter(isMeant)
        .map((rule) => ({ ...rule, workspace: { id: rule.workspace_id } }))
    })
  }
})
