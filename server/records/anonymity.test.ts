/*
 * Spreads an employee's name, address or portrait over a profile, a unit, notifications, a mail, a
 * widget and a post, anonymizes the account by request, and searches what is left for them. A
 * namesake with another picture shows that an equal name alone doesn't make a notification theirs.
 * The order counts: everything is planted first, the trial rename is undone, and the account is
 * deleted before it is anonymized.
 */
import { expect, it } from 'vitest'
import { startServer } from '../testing'
import { pictureOf } from './notices'
import type { Employee } from './staff'
import type { StoredWidget } from './widgets'

it('leaves no name of an anonymous account behind', async () => {
  const { server, visitor } = await startServer()
  const { people, store, organisation, notices, profiles, mails } = server
  const admin = await visitor('admin@demo.test')
  const person = people.byName('mehdi.haddad@orival.test')!
  const { id, email } = person
  people.all.update(id, { company: 'Haddad Jardins', job: 'Mehdi, du rayon jardin' })
  profiles.save(person, [{ id: profiles.fields.all()[0].id, value: 'Haddad' }])
  organisation.saveUnit({ name: 'Invités', manualUserEmails: [email] } as never)
  notices.give([people.byName('admin@demo.test')!.id], 'new_like', {
    type: 'post',
    title: `${person.full_name} aime votre actualité`,
    image: pictureOf(person),
  })
  // Kept now because anonymizing gives the person another picture, and the old file name is
  // searched for at the end.
  const { image_profile_name: portrait } = person
  const namesake = people.add({ email: 'autre@orival.test', first_name: 'Mehdi', last_name: 'Haddad' })
  const title = 'Mehdi Haddad aime votre commentaire'
  notices.give([1], 'new_like', { type: 'post', title, image: pictureOf(namesake) })
  mails.send({ to: 'admin@demo.test', subject: 'Une actualité', text: 'Par Mehdi Haddad.' })
  const widgets = store.collection<StoredWidget>('widgets')
  const widget = widgets.find(({ type }) => type === 'ambassador')!
  const user = { value: id, name: person.full_name, image_profile_name: portrait }
  const ambassador = { criterion: 'total_comments', value: 42, user }
  widgets.update(widget.id, { fields: [{ key: 'ambassador', value: ambassador }] })
  // Names follow whoever is called otherwise.
  people.all.update(id, { last_name: 'Haddad-Roy', full_name: 'Mehdi Haddad-Roy' })
  expect(JSON.stringify(widgets.get(widget.id))).toContain('Mehdi Haddad-Roy')
  // The mail above still has the first name and surname as they were, since followNames leaves
  // mails alone, and anonymize looks in them for the current full name. Without this step the old
  // one would stay there.
  people.all.update(id, { last_name: 'Haddad', full_name: 'Mehdi Haddad' })
  const named = `<span class="mention" data-denotation-char="@" data-id="${id}" data-value="Mehdi Haddad">\uFEFF<span contenteditable="false">@Mehdi Haddad</span>\uFEFF</span>`
  const post = server.posts.add({ workspaceId: 1, userId: 1, content: `<p>Merci ${named}, et à Léa !</p>` })
  const { levels } = person.employee

  // As long as the account isn't deleted, the request is refused; the same one succeeds after the
  // deletion.
  expect((await admin.put(`/users/${id}/anonymize`)).status).toBe(409)
  await admin.request('DELETE', `/api/users/${id}`)
  expect((await admin.put(`/users/${id}/anonymize`)).status).toBe(200)
  const everything = [people.account(person, people.byName('admin@demo.test')!), people.details(person)]
  // Found by its unchanged title: the namesake's picture isn't among the person's portraits.
  const ofNamesake = notices.all.filter((notice) => notice.title === title)
  expect(ofNamesake).toHaveLength(1)
  const others: object[][] = [organisation.units.all(), notices.all.filter((notice) => !ofNamesake.includes(notice))]
  const { body: directory } = await admin.get('/employees/autocomplete?criteria=haddad')
  others.push(directory, mails.all.all(), widgets.all())
  expect(JSON.stringify([...everything, ...others])).not.toMatch(/haddad/i)
  expect(JSON.stringify(notices.all.all())).not.toContain(portrait)
  // Both the data-value and the visible name change, while the id and the words around the mention
  // stay.
  expect(post.content).toBe(`<p>Merci ${named.replaceAll('Mehdi Haddad', 'Utilisateur anonyme')}, et à Léa !</p>`)
  expect(person.employee.levels).toEqual(levels)
  expect(store.collection<Employee>('employees').find(({ user_id }) => user_id === id)).toBeUndefined()

  // Whoever isn't of the house deletes their account themselves.
  const partner = people.byName('external@demo.test')!
  await (await visitor(partner.email)).post('/users/ask/delete', {})
  expect([partner.enabled, partner.full_name]).toEqual([false, 'Utilisateur anonyme'])
  await server.close()
})
