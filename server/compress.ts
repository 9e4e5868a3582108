import { pipeline, Readable } from 'node:stream'
import { promisify } from 'node:util'
import { createGzip, gzip } from 'node:zlib'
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
    const isWritten = payload instanceof Readable
    if (!isText && !isWritten && !Buffer.isBuffer(payload)) return payload
    // Parts of a file stay as they are.
    const isSmall = isWritten
      ? reply.hasHeader('content-length') || reply.statusCode !== 200
      : payload.length < smallest
    if (isSmall || !worthwhile.test(`${reply.getHeader('content-type')}`)) return payload
    reply.header('vary', 'accept-encoding')
    if (!`${headers['accept-encoding']}`.includes('gzip')) return payload
    if (isWritten) {
      reply.header('content-encoding', 'gzip')
      return pipeline(payload, createGzip({ level: 4 }), () => {}) // whoever reads it hears of a failure
    }
    const body = await (isText ? pack(payload, { level: 4 }) : packFile(payload))
    reply.header('content-encoding', 'gzip').header('content-length', body.length)
    return body
  })
