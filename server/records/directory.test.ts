// @vitest-environment node
import { afterAll, beforeAll, expect, it } from 'vitest'
import type { Employee } from './staff'
import { startServer } from '../testing'

/**
 * One server serves all the tests here, so people, levels and settings that one test adds or
 * changes are still there for those after it. Names and queries have to stay distinct between
 * tests.
 */
let started: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => {
  started = await startServer()
})
afterAll(() => started.server.close())

const names = (list: { last_name: string }[]) => list.map(({ last_name }) => last_name)

it('lists the accounts by letter, and hides the addresses of those who want it so', async () => {
  const { people } = started.server
  for (const last_name of ['Xavier', 'Xérès', 'Xantin'])
    people.add({ email: `${last_name}@demo.test`, first_name: 'Zoé', last_name, show_email_in_directory: false })
  const visitor = await started.visitor('external@demo.test')
  const { body } = await visitor.get('/users?page=1&letter=X&fromAdmin=false')
  // The accented name is filed under the plain letter and sorted among the others. The total of 3
  // holds only while nobody else is listed under X.
  expect([names(body.users), body.paging]).toEqual([['Xantin', 'Xavier', 'Xérès'], { nb_pages: 1, total: 3 }])
  expect(body.letters).toContainEqual({ letter: 'X' })
  // The whole answer is searched as text, so that an address is noticed in whatever member it
  // turns up.
  expect(JSON.stringify(body)).not.toContain('demo.test')
  // Each word of the query has to match, in either order: "xer" finds Xérès without its accents,
  // and "zo" finds Zoé.
  expect((await visitor.get('/search/users?page=1&q=xer zo')).body.users).toHaveLength(1)
  expect((await visitor.get('/users?page=1&onlyAdmins=true')).status).toBe(403)
  expect((await visitor.get('/employees.json?page=1')).status).toBe(403)
})

it('finds colleagues by their names and own addresses, not by the company in all of them', async () => {
  const { people } = started.server
  people.add({ email: 'accueil@orival.test', first_name: 'Oriane', last_name: 'Petit' })
  const visitor = await started.visitor('employee@demo.test')
  const find = async (criteria: string) => names((await visitor.get(`/users/autocomplete?criteria=${criteria}`)).body)
  // "ori" begins both Oriane and the domain orival.test. Only Petit may come back, so a piece of
  // the domain doesn't count as a match, whereas the full address does.
  expect([await find('ori'), await find('accueil'), await find('accueil@orival.test')]).toEqual([
    ['Petit'],
    ['Petit'],
    ['Petit'],
  ])
})

it('finds accounts by all that their page shows, and by name first', async () => {
  const { people } = started.server
  people.add({ email: 'standard@abeille.test', first_name: 'Ada', last_name: 'Quint', company: 'Ruche et fils' })
  people.add({ email: 'x@abeille.test', first_name: 'Zoé', last_name: 'Ruche', show_email_in_directory: false })
  const find = async (who: string, query: string) =>
    names((await (await started.visitor(`${who}@demo.test`)).get(`/search/users?page=1&q=${query}`)).body.users)
  // By alphabet Quint would come first. Ruche leads because the query matches a name there, and
  // only the company "Ruche et fils" for Quint.
  expect(await find('employee', 'ruche')).toEqual(['Ruche', 'Quint'])
  expect(await find('employee', 'standard')).toEqual(['Quint'])
  // Even the exact address finds nothing when its owner hides it, as a hit would confirm whose it
  // is. The administrator's search below does find it.
  expect(await find('employee', 'x@abeille.test')).toEqual([])
  expect(await find('admin', 'x@abeille.test&fromAdmin=true')).toEqual(['Ruche'])
})

it('finds the staff by name and level, and the page on which somebody stands', async () => {
  const { store, organisation, people } = started.server
  const register = store.collection<Employee>('employees')
  // Both levels have the index 8 and thus belong to one dimension, where having either is enough.
  const levels = [
    organisation.levels.insert({ name: 'Ici', index: 8 }),
    organisation.levels.insert({ name: 'Là', index: 8 }),
  ]
  // Without user_id the copies are staff who have no account.
  const line = { ...register.all()[0], user_id: undefined }
  for (let count = 0; count < 60; count++)
    register.insert({ ...line, id: undefined, last_name: `Zz${count + 10}`, levels: [levels[count % 2]] })
  // The loop gives each level 30 people, and this one is the 31st of the second. The name sorts
  // after Zz10 to Zz69, which puts it on a late page.
  const last = register.insert({ ...line, id: undefined, last_name: 'Zzz', levels: [levels[1]] })
  const visitor = await started.visitor('employee@demo.test')
  const find = async (query: string) => names((await visitor.get(`/employees.json?page=1&${query}`)).body)

  expect(await find(`levels=${levels[0].id}`)).toHaveLength(30)
  // 61 people match, but one page holds 45.
  expect(await find(`levels=${levels[0].id},${levels[1].id}`)).toHaveLength(45)
  // The second level is of another dimension, so both would be required, and the people added here
  // have just one level each.
  expect(await find(`levels=${levels[0].id},${organisation.levels.all()[0].id}`)).toEqual([])
  // The page with this person is returned, although the query asks for page 1.
  expect(await find(`employee_id=${last.id}`)).toContain('Zzz')
  expect((await visitor.get('/employees/v2?page=1&query=zzz')).body[0]).toMatchObject({ type: 'employee', id: last.id })

  // Nobody can write to a closed account.
  const { id } = people.add({ email: 'zzz@orival.test', first_name: 'Zoé', last_name: 'Zzz', enabled: false })
  // Linked to a disabled account, the employee stays in the list, but the answer gives no user_id.
  register.update(last.id, { user_id: id })
  expect((await visitor.get('/employees.json?page=1&query=zzz')).body).toMatchObject([{ id: last.id, user_id: null }])
})

it('shows a dimension on the cards only as long as it is for the directory', async () => {
  const { levelConfigs } = started.server.organisation
  const trade = levelConfigs.find(({ name }) => name === 'Métier')!
  const visitor = await started.visitor('employee@demo.test')
  const readNames = async () =>
    (await visitor.get('/employees/v2?page=1')).body[0].fields.map(({ name }: { name: string }) => name)
  // Both dimensions have to be there at first, or their absence after the change would prove
  // nothing.
  expect(await readNames()).toEqual(expect.arrayContaining(['Magasin', 'Métier']))
  levelConfigs.update(trade.id, { show_in_directory: false })
  expect(await readNames()).toContain('Magasin')
  expect(await readNames()).not.toContain('Métier')
  const { body } = await visitor.get('/levels/configs?forDirectory=1')
  expect(body.map(({ name }: { name: string }) => name)).toEqual(['Région', 'Magasin'])
})

it('keeps what people tell of themselves', async () => {
  const visitor = await started.visitor('employee@demo.test')
  const [field, ...others] = (await visitor.get('/profile/contents')).body
  // Only the first field gets a new value; the others go back as they were read.
  await visitor.put('/profile/contents', { profile_contents: [{ ...field, value: 'Occitan' }, ...others] })
  const { id } = (await visitor.get('/user/information')).body
  // Somebody else reads the profile, which shows that the value was stored and is visible to
  // others, while the roles are left out.
  const { body } = await (await started.visitor('external@demo.test')).get(`/user?id=${id}`)
  expect(body.user_profile_contents[0]).toMatchObject({ profile_content: { id: field.id }, value: 'Occitan' })
  expect(body.roles).toBeUndefined()
})
