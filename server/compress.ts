import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import type { FastifyInstance } from 'fastify'

const worthwhile = /^(text\/|image\/svg|application\/(json|manifest))/
const smallest = 1000
const pack = promisify<Buffer | string, { level: number }, Buffer>(gzip)

/** The client's files stay in memory, so each is compressed only once, and as well as possible. */
const packedFiles = new WeakMap<Buffer, Promise<Buffer>>()

function packFile(file: Buffer) {
  if (!packedFiles.has(file)) packedFiles.set(file, pack(file, { level: 9 }))
  return packedFiles.get(file)!
}

/** Compresses texts. */
export const compress = (pages: FastifyInstance) =>
  pages.addHook('onSend', async ({ headers }, reply, payload) => {
    const isText = typeof payload === 'string'
    if (!isText && !Buffer.isBuffer(payload)) return payload
    if (payload.length < smallest || !worthwhile.test(`${reply.getHeader('content-type')}`)) return payload
    reply.header('vary', 'accept-encoding')
    if (!`${headers['accept-encoding']}`.includes('gzip')) return payload
    const body = await (isText ? pack(payload, { level: 4 }) : packFile(payload))
    reply.header('content-encoding', 'gzip').header('content-length', body.length)
    return body
  })
