/*
 * Asks one server for the same posts with and without gzip, and expects equal bodies under
 * different headers.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startServer } from './testing'

let started: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => (started = await startServer()))
afterAll(() => started.server.close())

test('long texts travel compressed, to whoever can read that', async () => {
  const visitor = await started.visitor('employee@demo.test')
  const ask = async (path: string, encoding: string) => {
    const { headers, body } = await visitor.get(path, { 'accept-encoding': encoding })
    return { encoding: headers.get('content-encoding'), body }
  }
  const packed = await ask('/posts/all?page=1', 'gzip')
  const plain = await ask('/posts/all?page=1', 'identity')
  expect([packed.encoding, plain.encoding]).toEqual(['gzip', null])
  expect(packed.body).toEqual(plain.body)
  // This answer is shorter than the `smallest` of `compress`, so it travels plain although gzip is
  // accepted.
  expect((await ask('/user/token', 'gzip')).encoding).toBeNull()
})
