import type { FastifyRequest } from 'fastify'
import type { Attachment } from '../records/files'
import { defineRoutes, download, found, isTrue, open, refuse } from '../requests'

/** Uploads, and the addresses under which the browser opens them. */
export default defineRoutes(({ api, files }) => {
  api.post('/attachments', async (request) => {
    const { file, fields } = await files.receive(request)
    const { attachmentId, poster, save } = fields
    if (isTrue(poster) && Number(attachmentId)) {
      files.attachments.update(ownAttachment(request, Number(attachmentId)).id, { poster: file.id })
    }
    return { hard_name: file.id, ...(isTrue(save) && { attachment: { id: files.attach(file).id } }) }
  })

  api.put<{ Params: { id: number }; Body: Partial<Attachment> }>('/attachments/:id(\\d+)', (request) => {
    const { custom_name, name } = request.body
    const { id } = ownAttachment(request, request.params.id)
    files.attachments.update(id, { ...(name && { name }), custom_name: custom_name || name || refuse(400) })
  })
  api.delete<{ Params: { id: number } }>('/attachments/:id(\\d+)', (request) =>
    files.remove(ownAttachment(request, request.params.id)),
  )

  function ownAttachment({ user }: FastifyRequest, id: number) {
    const attachment = found(files.attachments.get(id))
    return files.mayChange(attachment, user) ? attachment : refuse(403)
  }

  type ById = { Params: { id: number } }
  const visitors = { config: { ...open.config, ...download.config } }
  for (const path of ['/download/attachments/:id(\\d+)/internal.json', '/before/download/attachments/:id(\\d+)']) {
    api.get<ById>(path, download, (request, reply) =>
      files.sendAttachment(request, reply, files.attachments.get(request.params.id)),
    )
  }
  api.get<ById>('/download/attachments/:id(\\d+)/external.json', visitors, (request, reply) =>
    files.sendAttachment(request, reply, files.attachments.get(request.params.id)),
  )
  api.get<ById>('/download/attachments/:id(\\d+)/poster', download, (request, reply) => {
    const attachment = found(files.attachments.get(request.params.id))
    if (!files.mayRead(attachment, request.visitor)) refuse(404)
    return files.send(request, reply, files.uploads.get(attachment.poster ?? ''))
  })
  api.get<{ Querystring: { hard_name?: string } }>('/download/tmp/attachments', download, (request, reply) => {
    const upload = files.uploads.get(request.query.hard_name ?? '')
    return files.send(request, reply, upload && files.mayTake(upload, request.user) ? upload : undefined)
  })
})
