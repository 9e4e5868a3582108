import { expect, it } from 'vitest'
import { startServer } from '../testing'
import type { Employee } from './staff'

it('leaves no name of an anonymous account behind', async () => {
  const { server, visitor } = await startServer()
  const { people, store, organisation, notices, profiles } = server
  const admin = await visitor('admin@demo.test')
  const person = people.byName('mehdi.haddad@orival.test')!
  const { id, email } = person
  people.all.update(id, { company: 'Haddad Jardins', job: 'Mehdi, du rayon jardin' })
  profiles.save(person, [{ id: profiles.fields.all()[0].id, value: 'Haddad' }])
  organisation.saveUnit({ name: 'Invités', manualUserEmails: [email] } as never)
  notices.give([people.byName('admin@demo.test')!.id], 'new_like', {
    type: 'post',
    title: `${person.full_name} aime votre actualité`,
  })
  const { levels } = person.employee

  expect((await admin.put(`/users/${id}/anonymize`)).status).toBe(409)
  await admin.request('DELETE', `/api/users/${id}`)
  expect((await admin.put(`/users/${id}/anonymize`)).status).toBe(200)
  const everything = [people.account(person, people.byName('admin@demo.test')!), people.details(person)]
  const others = [organisation.units.all(), notices.all.all()]
  expect(JSON.stringify([...everything, ...others])).not.toMatch(/haddad/i)
  expect(person.employee.levels).toEqual(levels)
  expect(store.collection<Employee>('employees').find(({ user_id }) => user_id === id)).toBeUndefined()
  await server.close()
})
