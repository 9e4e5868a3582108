/*
 * Sends requests to a started server as several visitors and checks status codes, public answers
 * and stored records. The first test follows one contact through entry, repetition and refusal.
 * The second sets the clock past the delay, then tries what an advisor, a colleague and the
 * contact may do. The requests within a test build on each other, so their order matters.
 */
import { expect, it } from 'vitest'
import { day } from '../dates'
import { startServer } from '../testing'
import { Sponsorship } from './sponsorship'

const form = {
  sponsor_lastname: 'Roy',
  sponsor_firstname: 'Anne',
  sponsored_lastname: 'Noël',
  sponsored_firstname: 'Jean',
  sponsored_contact: '06 12 34 56 78',
  program: '1',
}

it('writes to nobody twice, and never to whoever has refused', async () => {
  const { server, visitor } = await startServer()
  const [advisor, client] = [await visitor('employee@demo.test'), await visitor()]
  const recommend = async (changes = {}) =>
    (await advisor.post('/sponsorship/client', { sponsorshipClient: { ...form, ...changes } })).status

  expect(await recommend({ sponsored_contact: 'bientôt' })).toBe(400)
  expect(await recommend({ sponsor_lastname: ' ' })).toBe(400)
  expect(await recommend()).toBe(200)
  // Spacing and the +33 prefix make no difference: both numbers are compared as 0612345678, and
  // the first recommendation is still open.
  expect(await recommend({ sponsored_contact: '+33612345678' })).toBe(409)
  const { id } = server.store.collection<{ id: string }>('sponsored_clients').all().at(-1)!
  const refuse = () => client.request('DELETE', `/api/sponsorship/public/client/${id}`)
  expect([(await refuse()).status, (await refuse()).status]).toEqual([200, 200]) // tried again after a lost answer
  expect(await recommend()).toBe(403)
  const { body } = await client.get(`/sponsorship/public/client/${id}`)
  expect(body).toMatchObject({ status: 4 })
  expect(body.sponsored_lastname).toBeUndefined()
  await server.close()
})

it('decides when nobody answers in time, and leaves leads to those who work on them', async () => {
  let now = Date.now()
  const { server, visitor } = await startServer({ clock: () => now })
  const [advisor, colleague] = [await visitor('employee@demo.test'), await visitor('manager@demo.test')]
  const sponsorship = new Sponsorship(server)
  await advisor.post('/sponsorship/client', { sponsorshipClient: form })
  await advisor.post('/sponsorship/client', {
    sponsorshipClient: { ...form, sponsored_contact: 'a@b.test', program: '2' },
  })
  // These are the collection's own objects, so the expectations further down see changes that
  // requests make to them in the meantime.
  const [explicit, implicit] = sponsorship.clients.all().slice(-2)
  now += 15 * day
  const { body: leads } = await advisor.get('/sponsorship/leads?status=new')
  expect([explicit.status, implicit.status, implicit.has_accepted_implicitly]).toEqual([5, 3, true])

  const { id } = leads[0]
  // The items are awaited one after another. The advisor's change to status 2 must precede the
  // colleague's attempts to take over and read the lead, since a new lead would still be open to
  // colleagues.
  const statuses = [
    await colleague.put(`/sponsorship/lead/status/${id}`, { status: 5 }),
    await colleague.request('DELETE', `/api/sponsorship/client/${id}`),
    await advisor.put(`/sponsorship/lead/status/${id}`, { status: 2 }),
    await colleague.put(`/sponsorship/lead/preempt/${id}`, {}),
    await colleague.get(`/sponsorship/lead/${id}`),
    await advisor.get('/sponsorship/metric'),
    await colleague.get('/sponsorship/metric'),
  ].map(({ status }) => status)
  expect(statuses).toEqual([403, 403, 200, 403, 403, 403, 200])

  // Silence was taken for a yes, and may still be contradicted.
  const client = await visitor()
  for (const { id } of [explicit, implicit])
    expect((await client.request('DELETE', `/api/sponsorship/public/client/${id}`)).status).toBe(200)
  const { body: lead } = await advisor.get(`/sponsorship/lead/${leads[0].id}`)
  // The two scales differ: 4 means refused for the clients, but lost for the lead.
  expect([explicit.status, implicit.status, lead.status]).toEqual([4, 4, 4])
  await server.close()
})
