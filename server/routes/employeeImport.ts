/*
 * Keeps the configs that say how a staff list is laid out, and turns an uploaded list into
 * employees and their accounts. An upload is read with one config, then its people and the stored
 * employees are matched by a shared identity. From that match follow two groups: those who stay
 * are saved one by one, those who leave are dismissed afterwards. Saving and dismissing are
 * counterparts, as the reason that closes an account in one is what allows the other to reopen it.
 */
import { toListedState } from '../../src/services/comparedState'
import { mappedFields } from '../../src/services/people/employees/mapping'
import { simplify } from '../../src/core/simplify'
import { ByName, Each, Fields, Figure, Flag, Known, List, OneOf, Text } from '../bodies'
import { File } from '../forms'
import type { Person } from '../records/people'
import type { Employee } from '../records/staff'
import { readStaffList, usualMapping, type ImportConfig, type ListedEmployee } from '../records/staffImport'
import { mayAssist } from '../session'
import { checkSeen, defineRoutes, found, needs, only, pageOf, refuse, takes } from '../requests'

/**
 * The columns to map come from mappedFields: a field of kind 'switch' is read as a flag, the
 * others as text. The entries written out after the spread win over mapped fields of the same
 * name.
 */
const form = {
  id: Known('administer employeeImport'),
  ...Each(Text, 'name', 'type', 'connexion_type', 'label_connexion_button'),
  /** Where the list holds what. */
  configs: Fields({
    ...Object.fromEntries(mappedFields.map(({ name, kind }) => [name, kind === 'switch' ? Flag : Text])),
    search_field: OneOf('unique_synchronisation_id', 'email', 'registration_number'),
    levels: List(Fields(Each(Text, 'levelIndex', 'column'))),
    additional_levels: List(Fields({ name: Text, index: Figure })),
  }),
  custom_values: ByName(Text),
}

const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')
const rowsOnPage = 20

/** Imports staff lists. */
export default defineRoutes(({ api, store, people, organisation, files, sessions, now }) => {
  const configs = store.collection<ImportConfig>('employee_imports')
  const employees = store.collection<Employee>('employees')

  api.get('/import/employee/configs', editors, () => configs.all())
  api.post('/import/employee/config', takes({ config: Fields(form) }, editors), ({ body }) => {
    // The id decides between update and insert, so it is taken out of the values that are written.
    const { id, ...sent } = body.config ?? refuse(400)
    if (!sent.name?.trim()) refuse(400)
    const blank = { type: '', connexion_type: '', label_connexion_button: '', custom_values: {} }
    // Updates get the same defaults as new configs: a request without configs writes an empty
    // mapping instead of keeping the stored one.
    const config = { ...blank, ...sent, configs: sent.configs ?? {} } as Omit<ImportConfig, 'id'>
    return id ? found(configs.update(id, config)) : configs.insert(config)
  })
  const configuring = needs({ id: 'administer employeeImport' })
  api.delete('/import/employee/config/:id(\\d+)', configuring, ({ named, query }) => {
    checkSeen(query, toListedState(named.employeeImport))
    configs.remove(named.employeeImport.id)
  })

  api.get<{ Querystring: { page?: string } }>('/employee/list/:id(\\d+)', configuring, ({ named, query }) => {
    // An employee belongs to the config that saved them last, as save overwrites import_id.
    const own = employees.filter(({ import_id }) => import_id === named.employeeImport.id)
    return pageOf(own, query.page, null, rowsOnPage).map((employee) => ({
      id: employee.id,
      lastname: employee.last_name,
      firstname: employee.first_name,
      email: employee.email,
      registration_number: employee.registration_number,
      unique_synchronisation_id: employee.unique_synchronisation_id ?? '',
      phone_number: employee.phone_number ?? '',
      birth_date: employee.birth_date,
      created_at: employee.created_at ?? '',
      levels: employee.levels.map(({ index, name }) => ({ index, name })),
    }))
  })

  // Levels are the same if index and simplified name agree. The same name at another index is a
  // level of its own.
  const nameLevel = ({ index, name }: { index: number; name: string }) => `${index} ${simplify(name)}`
  const levelsNamed = organisation.levels.groupedBy(nameLevel)
  /** Returns the levels with these names, and creates missing ones. */
  const toLevels = (listed: ListedEmployee['levels']) =>
    listed.map(({ index, name }) => {
      const [known] = levelsNamed(nameLevel({ index, name }))
      const { id } = known ?? organisation.levels.insert({ index, name, created_at: now() })
      // The stored spelling wins over the one in the list.
      return { id, index, name: known?.name ?? name }
    })

  // Writes the employee first, then looks for an account to link or creates one. It can stop in
  // between: the employee is then saved, but no account is touched.
  async function save(
    listed: ListedEmployee,
    employee: Employee | undefined,
    { id, configs: mapping }: ImportConfig,
    sender: Person,
  ) {
    // These values don't belong in the employee record as they are: identity serves for matching,
    // password and lang go to the account, and levels are merged below.
    const { identity, levels, password, lang, in_date, out_date, ...fields } = listed
    // An empty cell doesn't erase what is stored: a listed phone_number of '' leaves the old
    // number in place.
    const given = Object.fromEntries(Object.entries(fields).filter(([, value]) => value))
    const own = toLevels(levels)
    // Levels are replaced by index. With stored levels at 1 and 2 and a listed one at 2, the
    // stored level 1 stays and level 2 is exchanged.
    const others = (employee?.levels ?? []).filter(({ index }) => !own.some((level) => level.index === index))
    // Being listed brings back somebody who had left. Without a stored config the id is 0, and
    // import_id stays as it was.
    const changes = { ...given, levels: [...others, ...own], has_left: false, ...(id && { import_id: id }) }
    const blank = { registration_number_suffix: '', job: '', city: '', created_at: now() }
    const stored = employee
      ? employees.update(employee.id, changes)!
      : employees.insert({ ...blank, ...fields, ...changes } as Employee)

    const { create_user, update_password } = Array.isArray(mapping) ? {} : mapping
    const mayCreate = Boolean(create_user && stored.email)
    // The linked account comes first. The e-mail address is tried only if the config creates
    // users, so without that switch no unlinked account is found.
    const known = people.all.get(stored.user_id) ?? (mayCreate ? people.byName(stored.email) : undefined)
    if (known ? !mayAssist(sender, known) : !mayCreate) return
    const { first_name, last_name, email, birth_date, phone_number = '' } = stored
    // These details are for new accounts. A known account keeps its own name and address, and gets
    // just the employee's id and levels.
    const account = { first_name, last_name, email, birth_date, phone_number, lang: lang || 'fr' }
    const person = known ?? people.add({ ...account, roles: ['ROLE_INTERNAL'], created_at: now() })
    employees.update(stored.id, { user_id: person.id })
    people.all.update(person.id, { employee: { id: stored.id, levels: stored.levels } })
    // Accounts that were closed for another reason than dismiss gives stay closed.
    if (person.disable_reason === 'no_more_in_file') people.reopen(person)
    if (password && (!known || update_password)) await sessions.setPassword(person, password)
  }

  // The employee is marked as left in any case; closing the account and ending its sessions depend
  // on what the sender may do.
  function dismiss({ id, user_id }: Employee, sender: Person) {
    employees.update(id, { has_left: true })
    const person = people.all.get(user_id)
    if (!mayAssist(sender, person)) return
    people.close(person, 'no_more_in_file')
    sessions.endAll(person.id)
  }

  const importing = takes(
    { file: File, configId: Known('administer employeeImport'), ...Each(Flag, 'dryRun', 'onlyCreate') },
    editors,
  )
  api.post('/imports/employees', importing, async ({ body, user }) => {
    const { file, dryRun, configId, onlyCreate } = body
    // With id 0, nobody leaves just because the list doesn't name them.
    const config = configs.get(configId) ?? { id: 0, name: '', configs: usualMapping, custom_values: {} }
    const { people: listed, faults } = readStaffList(files.readUpload(file, user), config)
    // A faulty line could disable somebody's account, so nothing is imported.
    if (faults.length) refuse(400, { errors: faults })

    const field = (Array.isArray(config.configs) ? null : config.configs.search_field) ?? 'unique_synchronisation_id'
    // Must give the same form as the identity that readStaffList sets, or known people would be
    // created again.
    const identityOf = (employee: Employee) => simplify(employee[field] ?? '')
    const known = new Map(employees.all().map((employee) => [identityOf(employee), employee]))
    const today = now().slice(0, 10)
    // The last day still counts: with today '2024-05-10', an out_date of '2024-05-10' stays and
    // '2024-05-09' doesn't.
    const stays = ({ out_date }: ListedEmployee) => !out_date || out_date >= today
    const staying = new Set(listed.filter(stays).map(({ identity }) => identity))
    // Somebody who is listed with a past out_date leaves, whichever import they came from.
    // Somebody who isn't listed leaves only if import_id is that of this config.
    const isListed = new Set(listed.map(({ identity }) => identity))
    // Only people who were imported with this list can leave with it.
    const leaves = (employee: Employee) =>
      !employee.has_left &&
      !staying.has(identityOf(employee)) &&
      (isListed.has(identityOf(employee)) || (config.id > 0 && employee.import_id === config.id))
    // Worked out before anything is saved, so a dry run counts the same people as a real one.
    const leaving = onlyCreate ? [] : employees.filter(leaves)

    if (!dryRun) {
      for (const employee of listed.filter(stays)) {
        const before = known.get(employee.identity)
        if (!before || !onlyCreate) await save(employee, before, config, user)
      }
      leaving.forEach((employee) => dismiss(employee, user))
    }
    // Counts distinct identities in the list, not writes: with onlyCreate, known people are
    // included although they were skipped.
    return { enabledEmployees: staying.size, disabledEmployees: leaving.length }
  })
})
