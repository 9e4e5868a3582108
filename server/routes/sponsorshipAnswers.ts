import type { PublicClient } from '../../src/services/sponsorship/records'
import {
  Sponsorship,
  accepted,
  clip,
  contactOptions,
  filesOf,
  open as unanswered,
  refused,
} from '../records/sponsorship'
import { defineRoutes, found, isTrue, needs, open, refuse } from '../requests'

interface ByKey<Body = unknown> {
  Params: { id: string }
  Body: Body
}

// The secret id of the address is the right.
const answering = needs({ id: 'answer invitation' }, open)

/**
 * Requests of people whom a client has recommended. They have no account: the secret id in the address identifies them.
 */
export default defineRoutes((server) => {
  const { api, files, now } = server
  const sponsorship = new Sponsorship(server)
  const { programs, clients } = sponsorship
  const find = (id: string) => {
    sponsorship.followDelays()
    return clients.get(id)
  }

  api.get('/sponsorship/public/client/programs', open, () =>
    sponsorship
      .sortedPrograms()
      .filter(({ enabled }) => enabled)
      .map(({ id, label_public, position, program_file }) => ({ id, label_public, position, program_file })),
  )
  api.get<ByKey>('/sponsorship/public/client/:id', answering, ({ params }) => {
    const client = find(params.id)
    if (!client) return { id: params.id, error: true }
    if (!client.opened_at) clients.update(client.id, { opened_at: now() })
    return sponsorship.toPublic(client)
  })

  function readAnswer(sent: Partial<PublicClient> = {}) {
    const contact = { sponsored_phone: clip(sent.sponsored_phone), sponsored_email: clip(sent.sponsored_email) }
    const names = {
      sponsored_lastname: clip(sent.sponsored_lastname),
      sponsored_firstname: clip(sent.sponsored_firstname),
    }
    if (!Object.values(names).every(Boolean) || !Object.values(contact).some(Boolean)) refuse(400)
    const program = programs.get(Number(sent.sponsorship_client_program?.id))
    const option = contactOptions.find((name) => name === sent.option_selected)
    return { ...names, ...contact, ...(program?.enabled && { programId: program.id }), option_selected: option }
  }
  api.put<ByKey<{ sponsorShipClient?: Partial<PublicClient> }>>(
    '/sponsorship/public/client/:id',
    answering,
    ({ params, body }) => {
      const client = found(find(params.id))
      if (client.status !== unanswered) refuse(409)
      return sponsorship.toPublic(clients.update(client.id, readAnswer(body.sponsorShipClient))!)
    },
  )
  api.post<ByKey<{ sponsorshipClient?: Partial<PublicClient> }>>(
    '/sponsorship/public/lead/client/:id',
    answering,
    ({ params, body }) => {
      const client = found(find(params.id))
      // The client sends it again if the first answer was lost.
      if (client.status === accepted && !client.has_accepted_implicitly) return
      if (client.status !== unanswered) refuse(409)
      if (!isTrue(body.sponsorshipClient?.rgpdChecked)) refuse(400)
      clients.update(client.id, readAnswer(body.sponsorshipClient))
      sponsorship.accept(client)
    },
  )
  api.delete<ByKey>('/sponsorship/public/client/:id', answering, ({ params }) => {
    const client = found(find(params.id))
    if (client.status === refused) return
    if (client.status !== unanswered) refuse(409)
    clients.update(client.id, { status: refused, answered_at: now() })
  })
  api.get<{ Params: { id: string; name: string } }>(
    '/sponsorship/public/client/:id/attachment/:name',
    answering,
    (request, reply) => {
      const { id, name } = request.params
      const client = found(clients.get(id))
      const meant = programs.filter((program) => Boolean(program.enabled) || program.id === client.programId)
      const file = meant.flatMap(filesOf).find(({ hard_name }) => hard_name.split('.')[0] === name)
      return files.send(request, reply, files.uploads.get(found(file).hard_name), file!.custom_name)
    },
  )
})
