/*
 * Checks over HTTP and on the server's own records that units, workspace rights, roles and access
 * to the directory follow a person's levels, address and kind of account. Most tests share one
 * server, so what one test leaves behind is there for the next; they compare with a state read
 * beforehand or look for their own records. The usual path is a request by the administrator,
 * followed by a look at the person's record or at the answer to a second request.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startServer } from '../testing'
import type { Employee } from './staff'

/**
 * Both are filled before the first test runs, so read them inside tests, not while the tests are
 * being declared.
 */
let started: Awaited<ReturnType<typeof startServer>>
let garden: number
beforeAll(async () => {
  started = await startServer()
  // The id comes from the employee's own levels, which guarantees that rules and units aimed at
  // this level reach that account.
  garden = started.server.people.byName('employee@demo.test')!.employee.levels.find(({ name }) => name === 'Jardin')!.id
})
afterAll(() => started.server.close())

it('gives the rights of a level rule, and takes back only those that nothing else gives', async () => {
  const { workspaces, people } = started.server
  const admin = await started.visitor('admin@demo.test')
  const person = people.byName('employee@demo.test')!
  // Looks the rule up at every call, so the same check serves before and after a change.
  const isHeld = (workspace: (typeof closed)[number]) => workspaces.ruleOf(workspace, person).is_writable
  // The list is drawn up before the rule exists. `closed[0]` therefore stays the same workspace
  // once the person may write in it.
  const closed = workspaces.all.filter((workspace) => !isHeld(workspace))
  const open = workspaces.all.find((workspace) => workspaces.firstRights(workspace, person).is_writable)!
  const rights = { is_readable: false, is_half_readable: false, is_writable: true, is_admin: false }
  const update: unknown[] = []
  // The position in the array is the workspace's id: for ids 2 and 5, slots 2 and 5 are filled and
  // the others stay empty.
  for (const { id } of [closed[0], open]) update[id] = rights

  const object = { name: 'Jardin', levelsId: [null, [{ id: garden }]], level_rights_update: update }
  await admin.post('/levels/rights', { object })
  expect(isHeld(closed[0])).toBe(true)
  const rule = (await admin.get('/admin/levels/rights')).body.at(-1)
  expect(rule).toMatchObject({ enable: true, levels: [String(garden)] })
  // The rule has a single level, so the people it affects are exactly those counted for that
  // level.
  expect(rule.total_employees_affected.total).toBe(rule.level_employees_count[0].total)

  // The rule was enabled, so this request switches it off. `setGiven` then finds no source for the
  // right in the closed workspace, while `firstRights` still gives it in the open one.
  await admin.put(`/levels/${rule.id}/right/enable`)
  expect([isHeld(closed[0]), isHeld(open)]).toEqual([false, true])
  const employee = await started.visitor('employee@demo.test')
  expect((await employee.put(`/levels/${rule.id}/right/enable`)).status).toBe(403)
})

it('follows levels and rights into units, rules and hidden lists, whichever way they come and go', async () => {
  // Has a server of its own because it deletes the level "Jardin", on which other tests rely
  // through `garden`.
  const { server, visitor } = await startServer()
  const { people, workspaces, organisation, store } = server
  const admin = await visitor('admin@demo.test')
  const [level, other] = ['Jardin', 'Logistique'].map((name) => organisation.levels.find((one) => one.name === name)!)
  const staff = store.collection<Employee>('employees')
  // An entry of the staff register that has the level but no account yet, so that it can be linked
  // further down.
  const entry = staff.find(({ user_id, levels }) => !user_id && levels.some(({ id }) => id === level.id))!
  const person = people.add({ email: 'nour@demo.test', first_name: 'Nour', last_name: 'Bel', roles: ['ROLE_INTERNAL'] })
  const closed = workspaces.all.filter((one) => !workspaces.firstRights(one, person).is_readable).slice(0, 2)
  // Only the first workspace becomes readable: `!index` is true for 0 and false for 1.
  const rights = closed.map(({ id: workspaceId }, index) => {
    return { workspaceId, is_readable: !index, is_half_readable: false, is_writable: false, is_admin: false }
  })
  // Inserted straight into the store, the rule changes nobody's rights yet. It takes effect when
  // somebody's levels change.
  organisation.levelRules.insert({ name: 'Jardin', enable: true, levels: [level.id], rights })
  organisation.saveUnit({ name: 'Jardiniers', levels_target: [level.id] } as never)
  // This unit depends on the level only indirectly: the level brings the rule, the rule the right
  // to read, and that right the unit.
  organisation.saveUnit({ name: 'Lecteurs', readable_workspaces_target: [closed[0].id] } as never)
  await admin.put('/role/hide/list/users', { levels: [level.id], roleToApply: 'ROLE_HIDE_LIST_USERS' })
  const forNobody = await admin.put('/role/hide/list/users', { levels: [], roleToApply: 'ROLE_HIDE_LIST_USERS' })
  expect(forNobody.status).toBe(400)
  // With a role given, an empty list of levels is accepted, even if the role's name is one that
  // plain objects inherit as a property.
  const unknown = { roles: ['__proto__'], levels: [], roleToApply: 'ROLE_HIDE_LIST_USERS' }
  expect((await admin.put('/role/hide/list/users', unknown)).status).toBe(200)
  // Reads `person` again at each call. This works because the store changes the record that `add`
  // returned instead of replacing it.
  const whatFollows = () => [
    ...person.organizational_units.map(({ name }) => name).filter((name) => /Jardiniers|Lecteurs/.test(name)),
    ...person.roles.filter((role) => role.includes('HIDE')),
  ]
  // The order matters to `toEqual`. `followLevels` applies rules before it goes through the units,
  // and `attach` puts a unit last, so "Lecteurs" precedes "Jardiniers".
  const all = ['Lecteurs', 'Jardiniers', 'ROLE_HIDE_LIST_USERS']

  // The dialog sends the rights as they were: what the level gives comes on top of them.
  const ticked: unknown[] = []
  for (const { id } of closed) ticked[id] = { is_readable: false, is_half_readable: false, is_writable: false }
  // Names and address are sent unchanged, so that only the given changes can explain a difference.
  const save = (changes: object) => {
    const { first_name, last_name, email } = person
    return admin.put(`/users/${person.id}/admin`, {
      user: { first_name, last_name, email, workspace_rules: ticked, ...changes },
    })
  }
  await save({ employee: { levels: [] }, employeeLevels: [level] })
  expect(whatFollows()).toEqual(all)
  await save({ employee: { levels: [] }, employeeLevels: [other] })
  expect(whatFollows()).toEqual([])
  // Here the levels come from the linked register entry, not from a choice in the request.
  await save({ employee: { id: entry.id } })
  expect(whatFollows()).toEqual(all)
  // Deleting the level itself must have the same effect as taking it from the person.
  await admin.post('/levels/admin/delete', { levels: [level] })
  expect(whatFollows()).toEqual([])

  // The entry remains linked to the first account although its level is gone, so a second account
  // can't have it.
  const taken = await admin.put(`/users/${people.byName('external@demo.test')!.id}/admin`, {
    user: { first_name: 'Ana', last_name: 'Roy', email: 'external@demo.test', employee: { id: entry.id } },
  })
  expect(taken).toMatchObject({ status: 409, body: { error: 'UI_EMPLOYEE_TAKEN' } })
  await server.close()
})

it('gives an account made by hand what internals have by default, and the units of readers and addresses', async () => {
  const { people, workspaces } = started.server
  const admin = await started.visitor('admin@demo.test')
  // Readable for internals but not for everybody, so the right to read it shows whether the
  // account counts as internal.
  const feed = workspaces.all.find(({ readable_by_default, readable_by_default_for_internals }) =>
    Boolean(!readable_by_default && readable_by_default_for_internals),
  )!
  const units = [
    { name: 'Lecteurs', readable_workspaces_target: [{ id: feed.id }] },
    { name: 'Invités', manualUserEmails: [' Nour.Bel@Demo.test ', 'faux@demo.test'] },
  ]
  // `Promise.all` keeps the order of the units, whichever request ends first, so the second answer
  // is that of "Invités".
  const [, invited] = await Promise.all(
    units.map((organizationalUnit) => admin.post('/organizationals/units', { organizationalUnit })),
  )
  // No account has these addresses yet. They come back as typed, with capitals and blanks.
  expect(invited.body.unknown_emails).toEqual([' Nour.Bel@Demo.test ', 'faux@demo.test'])

  const user = { first_name: 'Nour', last_name: 'Bel', email: 'nour.bel@demo.test', password: 'Un-mot-2-passe' }
  const { id } = (await admin.post('/users', { user })).body
  const person = people.all.get(id)!
  // Sorted, because leaving and joining again changes a unit's place in the record.
  const now = () => [
    workspaces.ruleOf(feed, person).is_readable,
    ...person.organizational_units.map(({ name }) => name).sort(),
  ]
  expect(now()).toEqual([false, 'Invités'])
  // The form sends the rights as it has read them.
  const rules = (await admin.get(`/all/workspace/rules/by/user?userId=${id}`)).body
  const workspace_rules: unknown[] = []
  for (const { workspace, ...rule } of rules) workspace_rules[workspace.id] = rule
  // Sends the rights read before the first change each time. `followKind` must still set those
  // that differ between the two kinds of account.
  const setInternal = (ROLE_INTERNAL: boolean) =>
    admin.put(`/users/${id}/admin`, { user: { ...user, workspace_rules, update_roles: { ROLE_INTERNAL } } })
  await setInternal(true)
  expect(now()).toEqual([true, 'Invités', 'Lecteurs'])
  await setInternal(false)
  expect(now()).toEqual([false, 'Invités'])
  // The list still holds the old address. `followAddress` also compares the record from before the
  // change, and so finds the unit to leave.
  people.all.update(id, { email: 'nour@demo.test' })
  expect(now()).toEqual([false])
})

it('keeps people in the units that they belong to', async () => {
  const { people } = started.server
  const admin = await started.visitor('admin@demo.test')
  const namesOf = (email: string) => people.byName(email)!.organizational_units.map(({ name }) => name)
  const before = namesOf('employee@demo.test')
  const organizationalUnit = { name: 'Jardiniers', levels_target: [{ id: garden }] }
  const { id } = (await admin.post('/organizationals/units', { organizationalUnit })).body
  const { body } = await admin.get(`/organizational/units/by/user?userId=${people.byName('employee@demo.test')!.id}`)
  expect(body.linkedToUser.map((unit: { id: number }) => unit.id)).toContain(id)
  // Together the two lists hold one unit more than before, so the new one isn't counted twice.
  expect(body.linkedToUser.length + body.manual.length).toBe(before.length + 1)

  // The same id now has an address instead of the level. `saveUnit` removes the employee, who was
  // linked by the old conditions and isn't by the new ones.
  const changed = { id, name: 'Partenaires proches', manualUserEmails: ['external@demo.test'] }
  await admin.post('/organizationals/units', { organizationalUnit: changed })
  expect(namesOf('employee@demo.test')).toEqual(before)
  expect(namesOf('external@demo.test')).toContain('Partenaires proches')
})

it('keeps a group as long as something is reserved for it', async () => {
  const { organisation, sharedDocuments: space, blog } = started.server
  const admin = await started.visitor('admin@demo.test')
  const [group, other] = ['Achats', 'Direction'].map((name) => organisation.saveUnit({ name } as never)!.id)
  const remove = (id: number) => admin.request('DELETE', `/api/organizational/unit/${id}`)
  space.categories.update(space.categories.all()[0].id, { unitIds: [group, other] })
  // The order counts: "Direction" can go while "Achats" is still there, but "Achats" is then the
  // category's last group and is refused.
  expect([(await remove(other)).status, (await remove(group)).status]).toEqual([200, 409])
  space.categories.update(space.categories.all()[0].id, { unitIds: [] })
  blog.articles.update(blog.articles.all()[0].id, { unitIds: [group] })
  expect((await remove(group)).body.message).toContain('le seul à voir «')
  blog.articles.update(blog.articles.all()[0].id, { unitIds: [] })
  const tag = { name: 'Tarifs', organizationalUnits: [group] }
  const { id } = (await admin.post('/tags', { ...tag, admin: true })).body
  expect((await remove(group)).body.message).toContain('« Tarifs »')
  // Sending the id changes the existing tag. Once it no longer names the group, nothing holds the
  // group back.
  await admin.post('/tags', { id, ...tag, organizationalUnits: [] })
  expect((await remove(group)).status).toBe(200)
})

it('opens the set-up of the directory to those for whom it is meant', async () => {
  // With no enabled configuration, `directoryFor` gives internals an empty list rather than null,
  // which is the answer expected first.
  for (const { id } of started.server.organisation.directoryConfigs.all())
    started.server.organisation.directoryConfigs.remove(id)
  const admin = await started.visitor('admin@demo.test')
  const employee = await started.visitor('employee@demo.test')
  expect((await employee.get('/directory-configs/user')).body).toEqual([])
  const chips = [{ level: { id: garden }, directoryLabel: 'Jardin' }, { level: null }]
  const config = { name: 'Le siège', enabled: true, directoryLevelConfigs: chips }
  const restrictedOrganizationalUnits = [{ id: 1, manualUserEmails: ['external@demo.test'], excluded_emails: [] }]
  const saved = (await admin.post('/directory-configs', { ...config, restrictedOrganizationalUnits })).body
  // Only the unit's id comes back, not the addresses sent with it.
  expect(saved.restrictedOrganizationalUnits).toEqual([{ id: 1 }])
  expect(saved.directoryLevelConfigs[0].id).toBeGreaterThan(0)
  expect((await admin.get('/directory-configs/user')).body).toEqual([saved])
  expect((await admin.get('/employees/v2?page=1')).status).toBe(200)
  // The same request gave an empty list above. Now a configuration is enabled, but none is meant
  // for the employee's units, so access is refused.
  expect(await employee.get('/directory-configs/user')).toMatchObject({
    status: 403,
    body: { message: 'NO_ACCESS_TO_DIRECTORY_V2' },
  })
})
