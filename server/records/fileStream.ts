import { createReadStream, statSync } from 'node:fs'
import type { FastifyReply, FastifyRequest } from 'fastify'
import { refuse } from '../answers'

/** Types that a browser can show without running anything. All others are downloaded. */
const shownInline =
  /^(image\/(png|jpe?g|gif|webp|avif|bmp)|video\/[\w.+-]+|audio\/[\w.+-]+|application\/pdf|text\/plain)$/

function readRange(header: string | undefined, size: number) {
  const [, first, last] = header?.match(/^bytes=(\d*)-(\d*)$/) ?? []
  if (!first && !last) return null
  const start = first ? Number(first) : Math.max(0, size - Number(last))
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1
  return start <= end ? { start, end } : 'outside'
}

export function headersOf(type: string, name: string) {
  const isShown = shownInline.test(type)
  return {
    'content-type': /^[\w.+-]+\/[\w.+-]+$/.test(type) ? type : 'application/octet-stream',
    'content-disposition': `${isShown ? 'inline' : 'attachment'}; filename*=UTF-8''${encodeURIComponent(name)}`,
    'cache-control': 'private, max-age=3600',
    // Uploaded files must never run scripts that use the reader's session.
    ...(!isShown && { 'content-security-policy': "sandbox; default-src 'none'; style-src 'unsafe-inline'" }),
  }
}

/** Sends a picture that the server has drawn, under the same policy as uploaded ones. */
export const sendDrawing = (reply: FastifyReply, picture: string, caching: string) =>
  reply.headers({ ...headersOf('image/svg+xml', 'image.svg'), 'cache-control': caching }).send(picture)

/** Sends a file from the disk, or the part of it that a player asks for. */
export function streamFile(
  { headers }: FastifyRequest,
  reply: FastifyReply,
  { path, type, name }: { path: string; type: string; name: string },
) {
  const size = statSync(path, { throwIfNoEntry: false })?.size ?? refuse(404)
  reply.headers({ ...headersOf(type, name), 'accept-ranges': 'bytes' })
  const range = readRange(headers.range, size)
  if (range === 'outside') return reply.code(416).header('content-range', `bytes */${size}`).send()
  if (!range) return reply.header('content-length', size).send(createReadStream(path))
  reply.code(206).headers({
    'content-range': `bytes ${range.start}-${range.end}/${size}`,
    'content-length': range.end - range.start + 1,
  })
  return reply.send(createReadStream(path, range))
}
