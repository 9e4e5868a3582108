/*
 * Registers the routes for reading workspaces, for deciding who reads, writes and administers in
 * them, and for what people set for themselves. Rights are written with `setRule`, one person and
 * workspace at a time, and read back as `rightsOf`, `rulesOf` or `peopleWith`. Before any route is
 * defined, `tellRights` starts following rules, people and workspaces, so the handlers just store
 * their changes and leave it to that function to notify open windows. Most answers about a
 * workspace pass through `workspaces.record`, which also takes the person they are meant for.
 */
import { Colour, Each, Flag, Free, Html, OneOf, Text } from '../bodies'
import type { Person } from '../records/people'
import { hasRole } from '../records/people'
import { defineRoutes, found, needs, only, queryNumbers, refuse, takes } from '../requests'
import type { Rule, Workspace } from '../records/workspaces'
import type { Server } from '../server'
import { takeIcon, workspaceForm } from '../records/workspaceSettings'

const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')

/** The settings that owners can change in the feed. All others are changed in the back office. */
const ownersForm = {
  name: workspaceForm.name,
  icon: workspaceForm.icon,
  icon_color: Colour,
  ...Each(Html, 'description', 'writer_description'),
  ...Each(Text, 'custom_post_action_label', 'custom_filter_action_label', 'custom_reward_label'),
  ...Each(Flag, 'only_owner_folder_create', 'allow_force_push', 'only_writer_can_comment'),
}

/** A text with one address on each line, or a list of them. */
const addresses = Free
const rulesForm = { followers: addresses, writers: addresses, admins: addresses }

/** Reads addresses from a text with one on each line, or from a list. */
const addressesIn = (given: unknown): string[] =>
  (Array.isArray(given)
    ? given.map((one) => (typeof one === 'object' ? one?.email : one))
    : String(given ?? '').split(/[\s,;]+/)
  )
    .map((address) => String(address ?? '').trim())
    .filter(Boolean)

/**
 * The rights whose change is worth telling. Other changes to a rule, such as `followed` or
 * `read_until`, send nothing.
 */
const rights = ['is_readable', 'is_half_readable', 'is_writable', 'is_admin'] as const

/** Tells people's open windows that they may do more or less by now, in a workspace or at all, whoever changed it. */
function tellRights({ workspaces, people, live }: Server) {
  // Shared by `note`, which fills it, and `tell`, which empties it. Being a set, it holds a person
  // once however many of their rights change.
  const concerned = new Set<number>()
  function tell() {
    live.notify(concerned, 'update_workspace_rules', { people: concerned.size })
    // Emptying the set also lets the next `note` schedule a new message, as that happens only when
    // the set is empty.
    concerned.clear()
  }
  function note(...ids: (number | null)[]) {
    // Only the first change schedules `tell`, which runs after the current code has finished.
    // Saving a list that changes 200 people therefore leads to one call with 200 ids instead of
    // 200 calls.
    if (!concerned.size) setImmediate(tell)
    for (const id of ids) if (id) concerned.add(id)
  }
  // Compares the rule as it was with the one stored now. A rule with no earlier state, or one that
  // no longer exists, is passed over.
  workspaces.rules.follow((id, before) => {
    const rule = workspaces.rules.get(id)
    if (before && rule && rights.some((right) => rule[right] !== before[right])) note(rule.personId)
  })
  people.all.follow((id, before) => {
    const person = people.all.get(id)
    // As texts, the roles are compared by content, whereas two separate arrays with the same roles
    // would count as different.
    if (before && person && `${person.roles}` !== `${before.roles}`) note(person.id)
  })
  workspaces.all.follow((id, before) => {
    const ownerId = workspaces.all.get(id)?.ownerId ?? null
    // Both the former and the new owner are told. When a workspace is gone its owner reads as
    // null, so only the former one is.
    if (before && before.ownerId !== ownerId) note(before.ownerId, ownerId)
  })
}

/** Workspaces, their people, and people's rights in them. */
export default defineRoutes((server) => {
  tellRights(server)
  const { api, store, workspaces, people, now } = server
  const get = (id: number) => found(workspaces.all.get(id))
  const opening = needs({ id: 'open workspace' })
  const managing = needs({ id: 'manage workspace' })
  const enrolling = needs({ id: 'enrol workspace' })

  for (const path of ['/workspaces/:id(\\d+)/infos', '/workspaces/:id(\\d+)']) {
    api.get(path, opening, ({ user, named }) => workspaces.record(named.workspace, user))
  }
  api.get('/workspaces/:id(\\d+)/folders', opening, ({ user, named: { workspace } }) => {
    return { workspace: workspaces.record(workspace, user), folders: workspaces.foldersIn(workspace.id) }
  })

  api.get('/all/workspaces', editors, (request) => {
    const excluded = queryNumbers(request, 'excludedIds')
    // Unlike the public list below, this one keeps secret and archived workspaces, as it is
    // limited to editors.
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
        // Picks the fields that leave the server, as the full record holds more. A new field has
        // to be added here and in the parameters above to be sent.
        return { id, name, icon_name, icon_color, reader, owner, category, allow_to_use_in_recruiting_campaign }
      })
  })
  api.get('/all/workspace/forms', () => workspaces.forms.all())
  api.get('/workspaces/top/ambassador', ({ user }) =>
    workspaces.all
      .filter((workspace) => Boolean(workspace.ownerId) && !workspace.is_secret && workspaces.isListed(workspace, user))
      .filter((workspace) => workspaces.maySuggest(workspace, user))
      .map((workspace) => workspaces.record(workspace, user)),
  )
  api.get<{ Querystring: { workspaces?: string } }>('/workspaces/distinct/contributors/count', ({ query }) => {
    let ids: unknown
    try {
      // Without the parameter the list is empty and the count 0. Broken JSON is refused, while
      // valid JSON that isn't a list matches no workspace and also gives 0.
      ids = JSON.parse(query.workspaces || '[]')
    } catch {
      refuse(400)
    }
    const meant = workspaces.all.filter(({ id }) => Array.isArray(ids) && ids.map(Number).includes(id))
    // The set counts somebody who reads several workspaces once: with 3 and 4 readers of whom 2
    // are the same, the answer is 5. This relies on `peopleWith` giving the same object for the
    // same person.
    return new Set(meant.flatMap((workspace) => workspaces.peopleWith(workspace, 'is_readable'))).size
  })

  const lists = { writers: 'is_writable', followers: 'is_readable' } as const
  // Makes two routes for each list. The one with people asks for the right to meet them, the one
  // with addresses for the stronger right to enrol.
  for (const [name, right] of Object.entries(lists)) {
    api.get(`/workspaces/:id(\\d+)/${name}`, needs({ id: 'meet workspace' }), ({ named }) => ({
      users: workspaces.peopleWith(named.workspace, right).map((person) => people.ref(person)),
      levelConfigs: store.collection('level_configs').all(),
    }))
    api.get(`/workspaces/:id(\\d+)/${name}/email`, enrolling, ({ named }) => ({
      users: workspaces.peopleWith(named.workspace, right).map(({ email }) => email),
    }))
  }
  api.get('/workspaces/:id(\\d+)/admins', enrolling, ({ named }) => ({
    users: workspaces.peopleWith(named.workspace, 'is_admin').map(({ email }) => email),
  }))

  // Replaces all rights. If some addresses are unknown, the others are saved and the unknown ones returned.
  api.put('/workspaces/:id(\\d+)/rules', takes(rulesForm, enrolling), ({ user, named: { workspace }, body }) => {
    // The right to enrol isn't enough by itself: anyone but the owner or an administrator also
    // needs the workspace to allow it.
    const isOwner = workspace.ownerId === user.id || hasRole(user, 'ROLE_ADMIN')
    if (!isOwner && !workspace.subscribers_manageable_by_admins) refuse(403)
    const remaining: Record<string, string[]> = {}
    for (const [list, right] of [
      ['followers', 'is_readable'],
      ['writers', 'is_writable'],
      ['admins', 'is_admin'],
    ] as const) {
      // A list that is left out keeps its rights as they are, while an empty one takes the right
      // from everybody except the owner.
      if (body[list] === undefined) continue
      const addresses = addressesIn(body[list])
      // An address that belongs to nobody yields an empty list, which `flatMap` drops.
      const chosen = new Set(addresses.flatMap((address) => people.byName(address)?.id ?? []))
      // People who aren't enabled are passed over, so their rights stay as they were.
      for (const person of people.all.filter(({ enabled }) => enabled)) {
        // The owner keeps every right in the lists that are sent, even when missing from them.
        const has = chosen.has(person.id) || workspace.ownerId === person.id
        // Only differences are written, so saving an unchanged list stores nothing and notifies
        // nobody.
        if (workspaces.rightsOf(workspace, person)[right] !== has)
          workspaces.setRule(workspace, person, { [right]: has })
      }
      const unknown = addresses.filter((address) => !people.byName(address))
      if (unknown.length) remaining[`remaining_${list}`] = unknown
    }
    if (Object.keys(remaining).length) refuse(400, { content: remaining })
  })
  api.put('/workspaces/:id(\\d+)/owner', takes(ownersForm, managing), ({ user, named: { workspace }, body }) => {
    // The icon is taken out because `takeIcon` turns it into the settings to be stored. A name
    // that isn't sent stays as it is, but an empty or null one is refused.
    const { icon, name = workspace.name, ...changes } = body
    const settings = { ...(changes as Partial<Workspace>), name: name?.trim() || refuse(400) }
    workspaces.all.update(workspace.id, { ...settings, ...takeIcon(server, icon, user) })
    return workspaces.record(workspace, user)
  })

  api.put('/workspaces/:id(\\d+)/user', opening, ({ user, named }) => {
    workspaces.setRule(named.workspace, user, { read_until: now() })
  })

  // For settings of a single person, which administrators can also change.
  const subscribing = needs({ userId: 'subscribe person', id: 'know workspace' })
  // Asks about the person whose setting is changed, who may be someone other than the caller. It
  // is needed because `know workspace` is granted to everybody.
  function openFor(workspace: Workspace, person: Person) {
    if (!workspaces.mayOpen(workspace, person)) refuse(403)
  }
  api.put('/workspaces/:id(\\d+)/silents/:userId(\\d+)/mode', subscribing, ({ named: { workspace, person } }) => {
    openFor(workspace, person)
    const isMeant = workspaces.isFor(workspace.subscription_management_half_read_by_user_ous, person)
    if (!workspace.silent_mode || !isMeant) refuse(403)
    // Turns the present state around, so sending the same request twice restores the first state.
    workspaces.setRule(workspace, person, {
      is_half_readable: !workspaces.rightsOf(workspace, person).is_half_readable,
    })
  })
  api.post(
    '/workspaces/:id(\\d+)/users/:userId(\\d+)/subscriptions',
    subscribing,
    ({ named: { workspace, person } }) => {
      openFor(workspace, person)
      workspaces.setRule(workspace, person, { followed: true })
    },
  )
  // This also works for people who can no longer read the workspace.
  api.delete(
    '/workspaces/:id(\\d+)/users/:userId(\\d+)/subscription',
    subscribing,
    ({ named: { workspace, person } }) => {
      workspaces.setRule(workspace, person, { followed: false })
    },
  )

  /** What people may choose for themselves, where the workspace lets them or their user groups. */
  const toChoice = (right: 'is_readable' | 'is_writable' | 'is_half_readable', name: string, setting?: string) => ({
    right,
    setting: setting ?? `subscription_management_${name}_by_user`,
    groups: `subscription_management_${name}_by_user_ous`,
  })
  // The keys are the values of `type` in the request. Type 0 looks at
  // `subscription_management_read_by_user` and its `_ous` groups, while type 2 is switched on by
  // `silent_mode` instead of a setting named in that way.
  const choices = {
    0: toChoice('is_readable', 'read'),
    1: toChoice('is_writable', 'write'),
    2: toChoice('is_half_readable', 'half_read', 'silent_mode'),
  }
  // Besides the workspaces listed for a person, this admits those they could join themselves, as
  // long as these aren't secret, hidden or archived.
  const isOffered = (workspace: Workspace, person: Person) =>
    workspaces.isListed(workspace, person) ||
    (!workspace.is_secret &&
      !workspace.hidden &&
      Boolean(workspace.subscription_management_read_by_user) &&
      !workspaces.isArchived(workspace))
  const choosing = takes({ type: OneOf(0, 1, 2) }, needs({ id: 'own rule' }))
  api.put('/workspaces/:id(\\d+)/rule/user', choosing, ({ user, named: { rule }, body }) => {
    // `??` matters here, since 0 is a valid type that `||` would refuse.
    const { right, setting, groups } = choices[body.type ?? refuse(400)]
    const workspace = get(rule.workspace_id)
    // The setting must be on, the workspace must be offered to this person, and they must be among
    // the groups it is meant for.
    if (!workspace[setting] || !isOffered(workspace, user) || !workspaces.isFor(workspace[groups], user)) refuse(403)
    workspaces.setRule(workspace, user, { [right]: !rule[right] })
  })

  const withWorkspace = (rule: Rule, person: Person) => ({
    ...rule,
    workspace: workspaces.record(get(rule.workspace_id), person),
  })
  api.get('/all/authorized/workspaces/rules/by/user', ({ user }) => {
    const groups: Record<number, { name: string; workspaceRules: object[] }> = {}
    for (const rule of workspaces.rulesOf(user).filter((one) => isOffered(get(one.workspace_id), user))) {
      const category = found(workspaces.categories.get(get(rule.workspace_id).categoryId))
      // The first rule of a category creates its group and later ones join it, so rules in
      // categories 3, 3 and 5 give two groups. Categories without a rule don't appear.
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
  // Both addresses share one handler and differ in the filter alone: the second keeps just the
  // rules that make the person an administrator of the workspace.
  for (const [path, isMeant] of [
    ['/all/workspace/rules/by/user', () => true],
    ['/all/workspace/admin/rules/by/user', (rule: Rule) => rule.is_admin],
  ] as const) {
    api.get<{ Querystring: { userId?: string } }>(path, editors, ({ query, user }) => {
      const person = found(people.all.get(Number(query.userId)))
      // The rules are those of the person in the query, but the right to enrol is checked for the
      // caller, who sees nothing of workspaces they can't manage people in.
      return workspaces
        .rulesOf(person)
        .filter((rule) => isMeant(rule) && workspaces.mayEnrol(get(rule.workspace_id), user))
        .map((rule) => ({ ...rule, workspace: { id: rule.workspace_id } }))
    })
  }
})
