/*
 * Lets a recommended person without an account open an invitation, correct its data, accept or
 * decline it, and download programme files. The id in the address leads to the recommendation,
 * mostly through `find`, which brings delays up to date first. Correcting and accepting share
 * `readAnswer` and need a recommendation that is still unanswered; accepting stores the answer
 * before it calls `sponsorship.accept`.
 */
import { Each, Fields, Flag, Id, type Sent, Text } from '../bodies'
import { Sponsorship, accepted, contactOptions, filesOf, open as unanswered, trim } from '../records/sponsorship'
import { defineRoutes, found, needs, open, refuse, takes } from '../requests'

const answer = {
  ...Each(Text, 'sponsored_lastname', 'sponsored_firstname', 'sponsored_phone', 'sponsored_email'),
  sponsorship_client_program: Id('know program'),
  option_selected: Text,
  rgpdChecked: Flag,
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
  // No hook calls `followDelays` for these routes, so it happens here, before the record is read
  // and its status judged. The result is undefined if the recommendation is gone, and callers must
  // handle that.
  const find = ({ id }: { id: string | number }) => {
    sponsorship.followDelays()
    return clients.get(String(id))
  }

  api.get('/sponsorship/public/client/programs', open, () =>
    sponsorship
      .sortedPrograms()
      .filter(({ enabled }) => enabled)
      .map(({ id, label_public, position, program_file }) => ({ id, label_public, position, program_file })),
  )
  api.get('/sponsorship/public/client/:id', answering, ({ named: { invitation } }) => {
    const client = find(invitation)
    if (!client) return { id: invitation.id, error: true }
    // Only the first visit sets the date; later ones leave it alone.
    if (!client.opened_at) clients.update(client.id, { opened_at: now() })
    return sponsorship.toPublic(client)
  })

  function readAnswer(sent: Sent<typeof answer>) {
    const contact = { sponsored_phone: trim(sent.sponsored_phone), sponsored_email: trim(sent.sponsored_email) }
    const names = {
      sponsored_lastname: trim(sent.sponsored_lastname),
      sponsored_firstname: trim(sent.sponsored_firstname),
    }
    // Both names are required, but one of phone and e-mail is enough: names with just a phone
    // number pass, names with neither get 400.
    if (!Object.values(names).every(Boolean) || !Object.values(contact).some(Boolean)) refuse(400)
    // An unknown or disabled programme isn't an error: `programId` is left out of the result, so
    // the update doesn't touch the one already stored. An option outside `contactOptions` becomes
    // undefined.
    const program = programs.get(sent.sponsorship_client_program)
    const option = contactOptions.find((name) => name === sent.option_selected)
    return { ...names, ...contact, ...(program?.enabled && { programId: program.id }), option_selected: option }
  }
  const changing = takes({ sponsorShipClient: Fields(answer) }, answering)
  api.put('/sponsorship/public/client/:id', changing, ({ named, body }) => {
    const client = found(find(named.invitation))
    if (client.status !== unanswered) refuse(409)
    return sponsorship.toPublic(clients.update(client.id, readAnswer(body.sponsorShipClient ?? {}))!)
  })
  const accepting = takes({ sponsorshipClient: Fields(answer) }, answering)
  api.post('/sponsorship/public/lead/client/:id', accepting, ({ named, body: { sponsorshipClient: sent } }) => {
    const client = found(find(named.invitation))
    // The client sends it again if the first answer was lost.
    if (client.status === accepted && !client.has_accepted_implicitly) return
    // This must stay below the check for a repeated answer, which would otherwise end in 409. An
    // implicit acceptance does end here, as it isn't unanswered any more.
    if (client.status !== unanswered) refuse(409)
    if (!sent?.rgpdChecked) refuse(400)
    clients.update(client.id, readAnswer(sent))
    sponsorship.accept(client)
  })
  api.delete('/sponsorship/public/client/:id', answering, ({ named }) => {
    sponsorship.refuse(found(find(named.invitation)))
  })
  api.get<{ Params: { id: string; name: string } }>(
    '/sponsorship/public/client/:id/attachment/:name',
    answering,
    (request, reply) => {
      const { id, name } = request.params
      const client = found(clients.get(id))
      // The person's own programme counts even if it has been disabled since, so its files can
      // still be downloaded.
      const meant = programs.filter((program) => Boolean(program.enabled) || program.id === client.programId)
      // The address carries the stored name up to its first dot: `ab12` finds `ab12.pdf`.
      const file = meant.flatMap(filesOf).find(({ hard_name }) => hard_name.split('.')[0] === name)
      // `found(file)` is evaluated first and refuses a missing file, which is why `file!` can
      // follow.
      return files.send(request, reply, files.uploads.get(found(file).hard_name), file!.custom_name)
    },
  )
})
