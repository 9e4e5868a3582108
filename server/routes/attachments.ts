/*
 * Receives uploads, lets people rename or delete attachments, and sends them to the browser. An
 * upload is first only a file; the fields sent with it decide whether it becomes the poster of an
 * existing attachment, a loose attachment of its own, or both. Routes with an id in the address
 * find the attachment in `named.file`, after the check of the wish they declare.
 */
import { Each, Text } from '../bodies'
import { defineRoutes, download, isTrue, needs, open, refuse, takes } from '../requests'

/** Uploads, and the addresses under which the browser opens them. */
export default defineRoutes(({ api, files }) => {
  api.post('/attachments', async (request) => {
    const { file, fields } = await files.receive(request)
    const { attachmentId, poster, save } = fields
    // The id lies in the uploaded form, which is read only inside the route, so `needs` can't
    // cover it. `request.need` ends the request before the poster is changed.
    if (isTrue(poster) && Number(attachmentId))
      files.attachments.update(request.need('change file', attachmentId).id, { poster: file.id })
    return { hard_name: file.id, ...(isTrue(save) && { attachment: { id: files.attach(file, { isLoose: true }).id } }) }
  })

  const naming = takes(Each(Text, 'name', 'custom_name'), needs({ id: 'rename file' }))
  api.put('/attachments/:id(\\d+)', naming, ({ named, body }) => {
    const name = body.name || body.custom_name || refuse(400)
    files.attachments.update(named.file.id, { name, custom_name: name })
  })
  api.delete('/attachments/:id(\\d+)', needs({ id: 'change file' }), ({ named }) => files.remove(named.file))

  // Joins the two configs by hand, since spreading the options themselves would let one `config`
  // replace the other.
  const visitors = { config: { ...open.config, ...download.config } }
  for (const path of ['/download/attachments/:id(\\d+)/internal.json', '/before/download/attachments/:id(\\d+)']) {
    api.get(path, needs({ id: 'read file' }, download), (request, reply) =>
      files.sendAttachment(request, reply, request.named.file),
    )
  }
  api.get('/download/attachments/:id(\\d+)/external.json', needs({ id: 'read file' }, visitors), (request, reply) =>
    files.sendAttachment(request, reply, request.named.file),
  )
  api.get('/download/attachments/:id(\\d+)/poster', needs({ id: 'read file' }, download), (request, reply) =>
    files.sendPoster(request, reply, request.named.file),
  )
  api.get<{ Querystring: { hard_name?: string } }>('/download/tmp/attachments', download, (request, reply) =>
    files.sendUpload(request, reply, request.query.hard_name ?? ''),
  )
})
