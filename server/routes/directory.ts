/*
 * Answers the lists of accounts and of employees, by page, letter or search. Account routes pass
 * through findAccounts, which checks rights and filters, and then toPage, which cuts and shapes
 * the result. Employee routes share findEmployees, which joins each employee to an open account if
 * there is one; autocomplete reads the register directly. Employee routes are for internal staff
 * only.
 */
import type { FastifyRequest } from 'fastify'
import { byLetter, hasLevels, inOrder, toCard } from '../records/directory'
import { type Person, hasRole, matchesWords, searchedIn } from '../records/people'
import type { Employee } from '../records/staff'
import { defineRoutes, isTrue, only, pageOf, paging, queryNumbers, refuse } from '../requests'

type Query = Record<string, string | undefined>

const accountsOnPage = 48
const employeesOnPage = 45
const longestAnswer = 30

/** The accounts from A to Z, and the staff register. */
export default defineRoutes(({ api, store, people, profiles, organisation }) => {
  // Grouped by a yes or no: accounts(true) gives the enabled accounts, accounts(false) the
  // disabled ones.
  const accounts = people.all.groupedBy(({ enabled }) => enabled)
  const employees = store.collection<Employee>('employees')
  // The key is turned round, so register(true) holds those who have not left.
  const register = employees.groupedBy(({ has_left }) => !has_left)
  const isAdmin = (person: Person) => hasRole(person, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN')

  function findAccounts(request: FastifyRequest) {
    const { fromAdmin, onlyDisabled, onlyExternal, onlyAdmins, role } = request.query as Query
    if (hasRole(request.user, 'ROLE_HIDE_LIST_USERS')) refuse(403)
    // Any of these parameters needs an administrator, even if the list would come out the same.
    if ([fromAdmin, onlyDisabled, onlyExternal, onlyAdmins, role].some(isAsked) && !isAdmin(request.user)) refuse(403)
    const filters: ((person: Person) => boolean)[] = []
    if (isTrue(onlyExternal)) filters.push((person) => !hasRole(person, 'ROLE_INTERNAL'))
    if (isTrue(onlyAdmins)) filters.push(isAdmin)
    if (role) filters.push((person) => hasRole(person, role))
    // onlyDisabled=true asks for accounts(false), so the answer holds either enabled or disabled
    // accounts, not both.
    const list = inOrder(accounts(!isTrue(onlyDisabled)))
    return filters.length ? list.filter((person) => filters.every((isMeant) => isMeant(person))) : list
  }
  // A client may send onlyAdmins=false without being refused, since that asks for nothing special.
  const isAsked = (value?: string) => Boolean(value) && value !== 'false'

  // Expects that findAccounts has run for this request, as that is where fromAdmin is refused to
  // others; no right is checked here. The letters come from all and not from found, so the choice
  // of letters stays whole while one of them is open.
  function toPage(request: FastifyRequest, all: Person[], found: Person[], letter: string | null = null) {
    const seesAll = isTrue((request.query as Query).fromAdmin)
    return {
      users: pageOf(found, (request.query as Query).page, null, accountsOnPage).map((person) =>
        seesAll ? people.account(person, request.user) : profiles.card(person),
      ),
      letters: [...byLetter(all).keys()].sort().map((one) => ({ letter: one })),
      letter,
      paging: paging(found.length, accountsOnPage),
      levelConfigs: organisation.levelConfigs.all(),
    }
  }
  api.get<{ Querystring: Query }>('/users', (request) => {
    const all = findAccounts(request)
    // An empty letter means all accounts, while a letter that nobody has gives an empty page.
    const letter = request.query.letter?.toUpperCase() || null
    return toPage(request, all, letter ? (byLetter(all).get(letter) ?? []) : all, letter)
  })
  api.get<{ Querystring: Query }>('/search/users', (request) => {
    const { q = '' } = request.query
    const all = findAccounts(request)
    const seesAll = isTrue(request.query.fromAdmin)
    // An address is searched only for the administrators' list or if its owner shows it. Otherwise
    // a match would reveal it.
    const found = all.filter(({ full_name, job, company, city, email, show_email_in_directory }) => {
      const address = seesAll || show_email_in_directory ? searchedIn(email, q) : ''
      return matchesWords(q, full_name, job, company, city, address)
    })
    // Many share a company or a city.
    const named = found.filter(({ full_name }) => matchesWords(q, full_name))
    // Matches by name come first, and the set keeps the first place of each person: named [B] and
    // found [A, B, C] give [B, A, C].
    return toPage(request, all, [...new Set([...named, ...found])])
  })

  const staffOnly = only('ROLE_INTERNAL')
  function findEmployees(request: FastifyRequest) {
    const { letter, query, employee_id, page } = request.query as Query
    if (hasRole(request.user, 'ROLE_HIDE_LIST_USERS')) refuse(403)
    // Level ids that do not exist are dropped.
    const wanted = queryNumbers(request, 'levels').flatMap((id) => organisation.levels.get(id) ?? [])
    const all = inOrder(register(true))
    const found = (letter ? (byLetter(all).get(letter.toUpperCase()) ?? []) : all).filter(
      (employee) =>
        (!query || matchesWords(query, employee.first_name, employee.last_name)) && hasLevels(employee.levels, wanted),
    )
    // Finds the page on which an employee stands, counted in the filtered list. Index 44 is still
    // on page 1 and index 45 opens page 2. If the employee is not in the list, the page asked for
    // is used.
    const index = employee_id ? found.findIndex(({ id }) => id === Number(employee_id)) : -1
    const asked = index < 0 ? page : 1 + Math.floor(index / employeesOnPage)
    return pageOf(found, asked, null, employeesOnPage).map((employee) => {
      const account = people.all.get(employee.user_id)
      const person = account?.enabled ? account : undefined // nobody writes to a closed one
      return { employee, person, answers: person ? profiles.answersOf(person) : [] }
    })
  }
  // The card is spread first so that id stays the employee's; the account's id is sent as user_id.
  // Without an open account, job and city come from the register.
  api.get('/employees.json', staffOnly, (request) =>
    findEmployees(request).map(({ employee: { id, first_name, last_name, levels, job, city }, person }) => ({
      ...(person ? profiles.card(person) : { job, city }),
      id,
      first_name,
      last_name,
      levels,
      user_id: person?.id ?? null,
      employee: { levels },
    })),
  )
  api.get('/employees/v2', staffOnly, (request) => {
    const configs = organisation.directoryFor(request.user) ?? refuse(403, { message: 'NO_ACCESS_TO_DIRECTORY_V2' })
    return findEmployees(request).map((entry) => toCard(entry, configs, organisation.levelConfigs.all()))
  })
  for (const path of ['/employees/autocomplete', '/employees/autocomplete/v2']) {
    // availableOnly keeps employees that have no account yet. The list is cut to 30 after
    // filtering, so matches far down the alphabet are still found.
    api.get<{ Querystring: Query }>(path, staffOnly, ({ user, query: { criteria = '', availableOnly } }) => {
      if (hasRole(user, 'ROLE_HIDE_LIST_USERS')) refuse(403)
      return inOrder(register(true))
        .filter(({ user_id }) => !isTrue(availableOnly) || !user_id)
        .filter(({ first_name, last_name }) => matchesWords(criteria, first_name, last_name))
        .slice(0, longestAnswer)
        .map(({ id, first_name, last_name, user_id, levels }) => ({ id, first_name, last_name, user_id, levels }))
    })
  }
})
