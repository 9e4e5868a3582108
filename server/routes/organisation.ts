/*
 * Serves the administration of user groups, of configurations that turn levels into groups, and of
 * directories. A sent body is matched against one of the forms at the top, and the handler or a
 * builder function makes a complete record of it, with defaults for what is absent, before it is
 * stored. Removing a group or a group configuration first passes the current state to `checkSeen`.
 * A group that is the last to see some content cannot be removed, which `reservedFor` finds out
 * across shared documents, blog and tags.
 */
import type { DirectoryConfig, GroupConfig, OrganizationalUnit } from '../../src/services/people/organisation/records'
import { toListedState } from '../../src/services/comparedState'
import {
  AtLeast,
  Colour,
  Each,
  Fields,
  Figure,
  Flag,
  Id,
  Known,
  List,
  LongText,
  OneOf,
  type Sent,
  Text,
} from '../bodies'
import { hasOneOf, withoutAddresses } from '../records/organisation'
import { hasRole } from '../records/people'
import type { Tag } from '../records/posts'
import { checkSeen, defineRoutes, found, isTrue, needs, only, queryNumbers, refuse, takes } from '../requests'

const workspaceIds = List(Id('know workspace'))
const values = List(Figure)
const addresses = List(LongText)
const unitForm = {
  id: Known('administer unit'),
  name: Text,
  position: AtLeast(0),
  ...Each(Flag, 'entity', 'for_externals', 'targetable'),
  staff_count: Text,
  ...Each(workspaceIds, 'readable_workspaces_target', 'writable_workspaces_target'),
  levels_target: List(Id('know level')),
  ...Each(addresses, 'excluded_emails', 'manualUserEmails'),
}
/**
 * The same settings are accepted in two spellings. `groupConfigFrom` merges them, so a new field
 * needs both here and there.
 */
const groupForm = {
  name: Text,
  description: LongText,
  ...Each(Figure, 'levelIndex', 'level_index', 'adminLevelIndex', 'admin_level_index'),
  ...Each(values, 'excludedLevelValues', 'excluded_level_values', 'adminLevelValues', 'admin_level_values'),
}
const directoryForm = {
  name: Text,
  enabled: Flag,
  restrictedOrganizationalUnits: List(Fields({ id: Id('know unit'), name: Text })),
  directoryLevelConfigs: List(
    Fields({
      ...Each(Figure, 'id', 'directoryPosition'),
      level: Fields({ id: Id('know level'), name: Text, index: Figure }),
      directoryLabel: Text,
      ...Each(Colour, 'directoryColor', 'directoryBorderColor', 'directoryBackgroundColor'),
    }),
  ),
  displayConfigs: List(
    Fields({
      type: OneOf('userInfo', 'userExtra', 'levelConfig'),
      ...Each(Text, 'name', 'label'),
      ...Each(Figure, 'id', 'index'),
    }),
  ),
}

const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')
/**
 * A missing position counts as 0, and equal positions fall back to the id, which keeps the order
 * stable. Ids 5, 9 and 3 with positions 2, none and 2 come out as 9, 3, 5.
 */
const byPosition = (one: OrganizationalUnit, other: OrganizationalUnit) =>
  (one.position ?? 0) - (other.position ?? 0) || one.id - other.id

/** User groups, groups created from levels, and the settings of the directory. */
export default defineRoutes(({ api, organisation, people, workspaces, posts, blog, sharedDocuments: space }) => {
  const { units, groupConfigs, directoryConfigs, levels } = organisation

  /** What only this group sees. Without the group, the next one who changes it would open it to everybody. */
  function reservedFor(id: number) {
    // Ids of groups that no longer exist do not count as other readers. With `unitIds` of 4 and 9,
    // and 9 gone from `units`, the content is reserved for 4.
    const isReserved = ({ unitIds }: { unitIds: number[] }) =>
      unitIds.includes(id) && !unitIds.some((other) => other !== id && units.get(other))
    // Tags carry whole groups instead of ids, so they are reshaped for the same test. A tag
    // without groups is reserved for nobody.
    const isReservedTag = ({ organizationalUnits = [] }: Tag) =>
      isReserved({ unitIds: organizationalUnits.map((unit) => unit.id) })
    // These are titles to show to people, not ids. The order matters, since the refusal to delete
    // quotes the first one and only counts the rest.
    return [
      ...space.categories.filter(isReserved).map(({ name }) => name),
      ...space.articles.filter(isReserved).map(({ title }) => title),
      ...space.resources.filter(isReserved).map(({ label }) => label),
      ...blog.categories.filter(isReserved).map(({ name }) => Object.values(name)[0]),
      ...blog.articles.filter(isReserved).map(({ contents }) => contents[0].title),
      ...posts.tags.filter(isReservedTag).map(({ name }) => name),
    ]
  }

  // Each filter works only when its flag is true; otherwise it lets every group through. Only
  // administrators get the groups as stored, the others get them through `withoutAddresses`.
  api.get<{ Querystring: { onlyEntities?: string; onlyTargetable?: string } }>(
    '/organizational/units',
    ({ query: { onlyEntities, onlyTargetable }, user }) =>
      units
        .filter(({ entity }) => !isTrue(onlyEntities) || Boolean(entity))
        .filter(({ targetable }) => !isTrue(onlyTargetable) || Boolean(targetable))
        .sort(byPosition)
        .map((unit) => (hasRole(user, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN') ? unit : withoutAddresses(unit))),
  )
  // The fields are picked one by one, so the address lists of a group do not leave with this
  // answer.
  api.get('/organizational/units/with/staff', () =>
    units
      .all()
      .sort(byPosition)
      .map(({ id, name, for_externals, staff_count }) => ({ id, name, for_externals, staff_count })),
  )
  const ofPerson = needs({ 'query.userId': 'know person' }, editors)
  api.get('/organizational/units/by/user', ofPerson, ({ named: { person } }) => {
    const isMember = ({ id }: { id: number }) => person.organizational_units.some((unit) => unit.id === id)
    const isLinked = (unit: OrganizationalUnit) => organisation.isLinked(unit, person)
    const all = units.all().sort(byPosition)
    // Each group lands in exactly one list. A link takes precedence: a group that is linked and
    // also among the person's own appears only under `linkedToUser`, while `manual` keeps the
    // memberships that no link explains.
    return {
      linkedToUser: all.filter(isLinked),
      remaining: all.filter((unit) => !isLinked(unit) && !isMember(unit)),
      manual: all.filter((unit) => !isLinked(unit) && isMember(unit)),
    }
  })
  api.post('/organizationals/units', takes({ organizationalUnit: Fields(unitForm) }, editors), ({ body }) => {
    const sent = body.organizationalUnit ?? refuse(400)
    if (!sent.name?.trim()) refuse(400)
    const { id, name, position, entity, for_externals, targetable, staff_count } = sent
    // `id` and `position` appear only if they were sent, so that `saveUnit` can tell an absent one
    // from a value; a position of null becomes 0. All other fields get a default, so a client has
    // to send the whole group: leaving out `levels_target` saves an empty list.
    const unit = {
      ...(id && { id }),
      ...(position !== undefined && { position: position ?? 0 }),
      name,
      entity: Boolean(entity),
      for_externals: Boolean(for_externals),
      targetable: Boolean(targetable),
      staff_count: String(staff_count ?? ''),
      readable_workspaces_target: sent.readable_workspaces_target ?? [],
      writable_workspaces_target: sent.writable_workspaces_target ?? [],
      levels_target: sent.levels_target ?? [],
      excluded_emails: sent.excluded_emails ?? [],
      manualUserEmails: sent.manualUserEmails ?? [],
    }
    const { excluded_emails, manualUserEmails } = unit
    // Unknown addresses do not stop the saving. They go back with the saved group, so that the
    // editor can tell the user about them.
    const unknown_emails = people.unknownAmong([...excluded_emails, ...manualUserEmails])
    return { ...found(organisation.saveUnit(unit)), unknown_emails }
  })
  api.delete('/organizational/unit/:id(\\d+)', needs({ id: 'administer unit' }), ({ named, query }) => {
    // This comes before the search for reserved content and before the removal, so a refusal here
    // leaves the group untouched.
    checkSeen(query, toListedState(named.unit))
    const [first, ...others] = reservedFor(named.unit.id)
    if (first) {
      // Two reserved contents give "(et 1 autre contenu)", three give "(et 2 autres contenus)",
      // and a single one adds nothing.
      const more = others.length
        ? ` (et ${others.length} ${others.length > 1 ? 'autres contenus' : 'autre contenu'})`
        : ''
      const message = `Ce groupe est le seul à voir « ${first.slice(0, 60)} »${more} : choisissez-y d'abord un autre groupe.`
      refuse(409, { message })
    }
    organisation.removeUnit(named.unit.id)
  })
  // Counts enabled people who meet both conditions, where one match within a list is enough.
  // Workspaces 1 and 2 with level 5 count those who have level 5 and may read 1 or 2. An empty
  // list sets no condition.
  api.get('/total/users/crossover/count', editors, (request) => {
    const meant = queryNumbers(request, 'workspaces').flatMap((id) => workspaces.all.get(id) ?? [])
    const ids = queryNumbers(request, 'levels')
    return people.all.filter(
      (person) =>
        person.enabled &&
        (!ids.length || hasOneOf(person, ids)) &&
        (!meant.length || meant.some((workspace) => workspaces.rightsOf(workspace, person).is_readable)),
    ).length
  })

  /** The groups of a configuration: one for each level of the dimension, with the level's id. */
  const groupsOf = (config: Pick<GroupConfig, 'level_index' | 'excluded_level_values'>) =>
    levels
      .filter(({ index, name }) => index === config.level_index && name !== '')
      .filter(({ id }) => !config.excluded_level_values.includes(id))
      .map(({ id, name }) => ({ id, name }))
  // Used for creating and for changing, so a change also starts from defaults: a description left
  // out becomes empty instead of keeping its old text.
  function groupConfigFrom(sent: Sent<typeof groupForm>) {
    // A missing index becomes 0 and is refused below, because a configuration needs a level
    // dimension above 0.
    const level_index = sent.levelIndex ?? sent.level_index ?? 0
    // `in` instead of `??` lets an explicit null clear the value. With `adminLevelIndex: null` and
    // `admin_level_index: 3` the result is null, where `??` would have taken 3. An index of 0 is
    // stored as null as well.
    const adminIndex = 'adminLevelIndex' in sent ? sent.adminLevelIndex : sent.admin_level_index
    if (!sent.name?.trim() || !(level_index > 0)) refuse(400)
    return {
      name: sent.name,
      description: sent.description ?? '',
      level_index,
      excluded_level_values: sent.excludedLevelValues ?? sent.excluded_level_values ?? [],
      admin_level_index: adminIndex || null,
      admin_level_values: sent.adminLevelValues ?? sent.admin_level_values ?? [],
    }
  }
  // The total is worked out for each answer and not stored, so it follows later changes to the
  // levels.
  const withTotal = (config: ReturnType<typeof groupConfigs.all>[number]) => ({
    ...config,
    total_groups: groupsOf(config).length,
  })
  api.get('/group/configs', editors, () => groupConfigs.all())
  api.get('/group/configs/details', editors, () => groupConfigs.all().map(withTotal))
  const grouping = needs({ id: 'administer groupConfig' })
  api.get('/group/config/:id(\\d+)', grouping, ({ named }) => named.groupConfig)
  api.post('/group/config', takes(groupForm, editors), ({ body }) =>
    withTotal(groupConfigs.insert(groupConfigFrom(body))),
  )
  api.put('/group/config/:id(\\d+)', takes(groupForm, grouping), ({ named, body }) =>
    withTotal(groupConfigs.update(named.groupConfig.id, groupConfigFrom(body))!),
  )
  api.delete('/group/config/:id(\\d+)', grouping, ({ named, query }) => {
    checkSeen(query, toListedState(named.groupConfig))
    groupConfigs.remove(named.groupConfig.id)
  })
  api.get('/groups/:id(\\d+)', grouping, ({ named }) => groupsOf(named.groupConfig))
  // The id is that of a level, which is what `groupsOf` gives out as the id of a group, and not
  // that of a configuration.
  api.get('/group/users/:id(\\d+)', needs({ id: 'administer level' }), ({ named }) =>
    organisation.peopleWithLevel([named.level.id]).map(({ id, username }) => ({ id, username })),
  )

  function directoryFrom(sent: Sent<typeof directoryForm>) {
    if (!sent.name?.trim()) refuse(400)
    const chips = sent.directoryLevelConfigs ?? []
    // The highest id in use across all directories, not just this one. The leading 0 matters when
    // there are none yet, as `Math.max` of nothing is -Infinity.
    const last = Math.max(
      0,
      ...directoryConfigs.all().flatMap((one) => one.directoryLevelConfigs.map(({ id = 0 }) => id)),
    )
    // Entries keep the id they came with, and new ones get a number above all stored ones. With
    // `last` at 7, a first entry with id 3 and two without become 3, 9 and 10: the position is
    // counted for all entries, so gaps are normal.
    return {
      name: sent.name,
      enabled: Boolean(sent.enabled),
      restrictedOrganizationalUnits: sent.restrictedOrganizationalUnits ?? [],
      directoryLevelConfigs: chips.map((chip, position) => ({ ...chip, id: chip.id ?? last + 1 + position })),
      displayConfigs: sent.displayConfigs ?? [],
    } as Omit<DirectoryConfig, 'id'>
  }
  api.get('/directory-configs', editors, () => directoryConfigs.all())
  // Having no directory is answered with a refusal and a message, not with an empty result.
  api.get(
    '/directory-configs/user',
    ({ user }) => organisation.directoryFor(user) ?? refuse(403, { message: 'NO_ACCESS_TO_DIRECTORY_V2' }),
  )
  api.post('/directory-configs', takes(directoryForm, editors), ({ body }) =>
    directoryConfigs.insert(directoryFrom(body)),
  )
  const arranging = needs({ id: 'administer directoryConfig' })
  api.put('/directory-configs/:id(\\d+)', takes(directoryForm, arranging), ({ named, body }) =>
    directoryConfigs.update(named.directoryConfig.id, directoryFrom(body)),
  )
})
