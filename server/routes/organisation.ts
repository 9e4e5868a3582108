import type {
  DirectoryConfig,
  GroupConfigForm,
  OrganizationalUnit,
  OrganizationalUnitForm,
} from '../../src/services/people/organisation/records'
import { hasOneOf, withoutAddresses } from '../records/organisation'
import { hasRole } from '../records/people'
import { defineRoutes, found, isTrue, needs, only, queryNumbers, refuse } from '../requests'

type Sent<Body> = { Body: Body }

const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')
const byPosition = (one: OrganizationalUnit, other: OrganizationalUnit) =>
  (one.position ?? 0) - (other.position ?? 0) || one.id - other.id
const numbers = (list: (number | string)[] = []) => list.map(Number).filter(Boolean)

/** User groups, groups created from levels, and the settings of the directory. */
export default defineRoutes(({ api, organisation, people, workspaces }) => {
  const { units, groupConfigs, directoryConfigs, levels } = organisation

  api.get<{ Querystring: { onlyEntities?: string; onlyTargetable?: string } }>(
    '/organizational/units',
    ({ query: { onlyEntities, onlyTargetable }, user }) =>
      units
        .filter(({ entity }) => !isTrue(onlyEntities) || Boolean(entity))
        .filter(({ targetable }) => !isTrue(onlyTargetable) || Boolean(targetable))
        .sort(byPosition)
        .map((unit) => (hasRole(user, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN') ? unit : withoutAddresses(unit))),
  )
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
    return {
      linkedToUser: all.filter(isLinked),
      remaining: all.filter((unit) => !isLinked(unit) && !isMember(unit)),
      manual: all.filter((unit) => !isLinked(unit) && isMember(unit)),
    }
  })
  api.post<{ Body: { organizationalUnit?: OrganizationalUnitForm } }>('/organizationals/units', editors, ({ body }) => {
    const sent = body.organizationalUnit ?? refuse(400)
    if (!sent.name?.trim()) refuse(400)
    const ids = (list: ({ id: number } | number)[] = []) => list.map((one) => (typeof one === 'object' ? one.id : one))
    const { id, name, position, entity, for_externals, targetable, staff_count } = sent
    const unit = {
      ...(id && { id }),
      ...(position != null && { position }),
      name,
      entity: Boolean(entity),
      for_externals: Boolean(for_externals),
      targetable: Boolean(targetable),
      staff_count: String(staff_count ?? ''),
      readable_workspaces_target: ids(sent.readable_workspaces_target),
      writable_workspaces_target: ids(sent.writable_workspaces_target),
      levels_target: ids(sent.levels_target),
      excluded_emails: sent.excluded_emails ?? [],
      manualUserEmails: sent.manualUserEmails ?? [],
    }
    const { excluded_emails, manualUserEmails } = unit
    const unknown_emails = people.unknownAmong([...excluded_emails, ...manualUserEmails])
    return { ...found(organisation.saveUnit(unit)), unknown_emails }
  })
  api.delete('/organizational/unit/:id(\\d+)', needs({ id: 'administer unit' }), ({ named }) => {
    organisation.removeUnit(named.unit.id)
  })
  api.get('/total/users/crossover/count', editors, (request) => {
    const meant = queryNumbers(request, 'workspaces').flatMap((id) => workspaces.all.get(id) ?? [])
    const ids = queryNumbers(request, 'levels')
    return people.all.filter(
      (person) =>
        person.enabled &&
        (!ids.length || hasOneOf(person, ids)) &&
        (!meant.length || meant.some((workspace) => workspaces.ruleOf(workspace, person).is_readable)),
    ).length
  })

  /** The groups of a configuration: one for each level of the dimension, with the level's id. */
  const groupsOf = (config: { level_index: number; excluded_level_values: (number | string)[] }) =>
    levels
      .filter(({ index, name }) => index === Number(config.level_index) && name !== '')
      .filter(({ id }) => !numbers(config.excluded_level_values).includes(id))
      .map(({ id, name }) => ({ id, name }))
  function groupConfigFrom(sent: GroupConfigForm) {
    const level_index = Number(sent.levelIndex ?? sent.level_index)
    if (!sent.name?.trim() || !(level_index > 0)) refuse(400)
    return {
      name: sent.name,
      description: sent.description ?? '',
      level_index,
      excluded_level_values: numbers(sent.excludedLevelValues ?? sent.excluded_level_values),
      admin_level_index: Number(sent.adminLevelIndex ?? sent.admin_level_index) || null,
      admin_level_values: numbers(sent.adminLevelValues ?? sent.admin_level_values),
    }
  }
  const withTotal = (config: ReturnType<typeof groupConfigs.all>[number]) => ({
    ...config,
    total_groups: groupsOf(config).length,
  })
  api.get('/group/configs', editors, () => groupConfigs.all())
  api.get('/group/configs/details', editors, () => groupConfigs.all().map(withTotal))
  const grouping = needs({ id: 'administer groupConfig' })
  api.get('/group/config/:id(\\d+)', grouping, ({ named }) => named.groupConfig)
  api.post<Sent<GroupConfigForm>>('/group/config', editors, ({ body }) =>
    withTotal(groupConfigs.insert(groupConfigFrom(body))),
  )
  api.put<Sent<GroupConfigForm>>('/group/config/:id(\\d+)', grouping, ({ named, body }) =>
    withTotal(groupConfigs.update(named.groupConfig.id, groupConfigFrom(body))!),
  )
  api.delete('/group/config/:id(\\d+)', grouping, ({ named }) => void groupConfigs.remove(named.groupConfig.id))
  api.get('/groups/:id(\\d+)', grouping, ({ named }) => groupsOf(named.groupConfig))
  api.get('/group/users/:id(\\d+)', needs({ id: 'administer level' }), ({ named }) =>
    organisation.peopleWithLevel([named.level.id]).map(({ id, username }) => ({ id, username })),
  )

  function directoryFrom(sent: Partial<DirectoryConfig>) {
    if (!sent.name?.trim()) refuse(400)
    const chips = sent.directoryLevelConfigs ?? []
    const last = Math.max(
      0,
      ...directoryConfigs.all().flatMap((one) => one.directoryLevelConfigs.map(({ id = 0 }) => id)),
    )
    return {
      name: sent.name,
      enabled: Boolean(sent.enabled),
      restrictedOrganizationalUnits: (sent.restrictedOrganizationalUnits ?? []).map(withoutAddresses),
      directoryLevelConfigs: chips.map((chip, position) => ({ ...chip, id: chip.id ?? last + 1 + position })),
      displayConfigs: sent.displayConfigs ?? [],
    }
  }
  api.get('/directory-configs', editors, () => directoryConfigs.all())
  api.get(
    '/directory-configs/user',
    ({ user }) => organisation.directoryFor(user) ?? refuse(403, { message: 'NO_ACCESS_TO_DIRECTORY_V2' }),
  )
  api.post<Sent<Partial<DirectoryConfig>>>('/directory-configs', editors, ({ body }) =>
    directoryConfigs.insert(directoryFrom(body)),
  )
  const arranging = needs({ id: 'administer directoryConfig' })
  api.put<Sent<Partial<DirectoryConfig>>>('/directory-configs/:id(\\d+)', arranging, ({ named, body }) =>
    directoryConfigs.update(named.directoryConfig.id, directoryFrom(body)),
  )
})
