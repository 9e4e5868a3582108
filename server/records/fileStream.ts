import { createHash } from 'node:crypto'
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

const escapeSign = (sign: string) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`

/** Under which name browsers save what they get. With a bare apostrophe in it, they make up another one. */
export const toDisposition = (kind: 'inline' | 'attachment', name: string) =>
  `${kind}; filename*=UTF-8''${encodeURIComponent(name.toWellFormed()).replace(/['()*]/g, escapeSign)}`

/** For what everybody may open who knows its name. */
export const forAll = 'public, max-age=3600'

/** Browsers may keep a file, but ask each time whether this reader may still see it. */
export function headersOf(type: string, name: string, caching = 'private, no-cache') {
  const isShown = shownInline.test(type)
  return {
    'content-type': /^[\w.+-]+\/[\w.+-]+$/.test(type) ? type : 'application/octet-stream',
    'content-disposition': toDisposition(isShown ? 'inline' : 'attachment', name),
    'cache-control': caching,
    // Uploaded files must never run scripts that use the reader's session.
    ...(!isShown && { 'content-security-policy': "sandbox; default-src 'none'; style-src 'unsafe-inline'" }),
  }
}

/** Sends a picture that the server has drawn, under the same policy as uploaded ones. */
export const sendDrawing = (reply: FastifyReply, picture: string, caching: string) =>
  reply.headers(headersOf('image/svg+xml', 'image.svg', caching)).send(picture)

/** Marks an answer with what it is made of. Returns whether the browser already has the same. */
export function isKept({ headers }: FastifyRequest, reply: FastifyReply, ...made: unknown[]) {
  const tag = `"${createHash('sha256').update(made.join()).digest('base64url')}"`
  reply.header('etag', tag)
  return Boolean(headers['if-none-match']?.includes(tag))
}

/** Sends a file from the disk, or the part of it that a player asks for. */
export function streamFile(
  request: FastifyRequest,
  reply: FastifyReply,
  { path, type, name, caching }: { path: string; type: string; name: string; caching?: string },
) {
  const { size, mtimeMs } = statSync(path, { throwIfNoEntry: false }) ?? refuse(404)
  reply.headers({ ...headersOf(type, name, caching), 'accept-ranges': 'bytes' })
  if (isKept(request, reply, path, mtimeMs)) return reply.code(304).send()
  const { range: asked, 'if-range': known } = request.headers
  const range = known && known !== reply.getHeader('etag') ? null : readRange(asked, size)
  if (range === 'outside') return reply.code(416).header('content-range', `bytes */${size}`).send()
  if (!range) return reply.header('content-length', size).send(createReadStream(path))
  reply.code(206).headers({
    'content-range': `bytes ${range.start}-${range.end}/${size}`,
    'content-length': range.end - range.start + 1,
  })
  return reply.send(createReadStream(path, range))
}
