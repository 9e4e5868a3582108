import type {
  DirectoryConfig,
  GroupConfigForm,
  OrganizationalUnit,
  OrganizationalUnitForm,
} from '../../src/services/people/organisation/records'
import { hasOneOf, withoutAddresses } from '../records/organisation'
import { hasRole } from '../records/people'
import { defineRoutes, found, isTrue, only, queryNumbers, refuse } from '../requests'

interface ById<Body = unknown> {
  Params: { id: number }
  Body: Body
}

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
  api.get<{ Querystring: { userId?: string } }>('/organizational/units/by/user', editors, ({ query }) => {
    const person = found(people.all.get(Number(query.userId)))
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
    return found(organisation.saveUnit(unit))
  })
  api.delete<ById>('/organizational/unit/:id(\\d+)', editors, ({ params }) => void organisation.removeUnit(params.id))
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
  api.get<ById>('/group/config/:id(\\d+)', editors, ({ params }) => found(groupConfigs.get(params.id)))
  api.post<ById<GroupConfigForm>>('/group/config', editors, ({ body }) =>
    withTotal(groupConfigs.insert(groupConfigFrom(body))),
  )
  api.put<ById<GroupConfigForm>>('/group/config/:id(\\d+)', editors, ({ params, body }) =>
    withTotal(found(groupConfigs.update(params.id, groupConfigFrom(body)))),
  )
  api.delete<ById>('/group/config/:id(\\d+)', editors, ({ params }) => void groupConfigs.remove(params.id))
  api.get<ById>('/groups/:id(\\d+)', editors, ({ params }) => groupsOf(found(groupConfigs.get(params.id))))
  api.get<ById>('/group/users/:id(\\d+)', editors, ({ params }) =>
    organisation.peopleWithLevel([params.id]).map(({ id, username }) => ({ id, username })),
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
  api.post<ById<Partial<DirectoryConfig>>>('/directory-configs', editors, ({ body }) =>
    directoryConfigs.insert(directoryFrom(body)),
  )
  api.put<ById<Partial<DirectoryConfig>>>('/directory-configs/:id(\\d+)', editors, ({ params, body }) =>
    found(directoryConfigs.update(params.id, directoryFrom(body))),
  )
})
