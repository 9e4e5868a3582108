import { beforeEach, expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { Http } from '@/core/http'
import { answerRequests, refuse } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { hasArrived, sendNew } from './sendNew'

beforeEach(() => {
  setUpPlatform()
  User.user = { id: 1 } as UserRecord
  localStorage.clear()
})

const lost = () => Promise.reject(new TypeError('Failed to fetch'))
const stored = { id: 7, name: 'Brand' }

/** Stores a record, but its answer is lost, and so is the line for a moment. Then somebody presses again. */
async function sendTwice(second: string, { keeps = true, finds = false } = {}) {
  let isCut = true
  const requests = answerRequests({
    'POST /brands': () => (isCut ? lost() : stored),
    'PUT /brands': stored,
  })
  const cut = globalThis.fetch
  vi.stubGlobal('fetch', async (address: string, options: RequestInit) => {
    if (!address.includes('/writes/')) return cut(address, options)
    if (isCut) return lost()
    return keeps ? refuse(200, { found: { status: 200, data: stored } }) : refuse(404)
  })
  const press = (name: string) =>
    sendNew<{ id: number }>({
      draft: 'brand',
      mark: name,
      send: (id) => (id ? Http.put('/brands', { id, name }) : Http.post('/brands', { name })),
      toId: ({ id }) => id,
      find: async () => (finds && !isCut ? stored : null),
    })
  await expect(press('Brand')).rejects.toMatchObject({ status: 0 })
  await expect(press('Autre')).rejects.toMatchObject({ status: 0 }) // nobody can tell yet whether the first has arrived
  isCut = false
  const answer = await press(second).catch(({ message }) => message)
  return {
    answer,
    sent: requests.slice(1).map(({ name }) => name),
    ids: requests.map(({ url }) => url.searchParams.get('write')),
  }
}

test('what has arrived without an answer is not sent again', async () => {
  expect(await sendTwice('Brand')).toMatchObject({ answer: stored, sent: [] })
  expect(await sendTwice('Brand', { keeps: false, finds: true })).toMatchObject({ answer: stored, sent: [] })
  const { sent, ids } = await sendTwice('Brand', { keeps: false })
  expect([sent, ids[0]]).toEqual([['POST /brands'], ids[1]]) // one id, for servers that only know that
})

test('whoever has changed it since chooses whether that replaces the first version', async () => {
  const ask = vi.spyOn(Alert, 'showConfirm').mockResolvedValueOnce(undefined)
  expect((await sendTwice('Marque')).sent).toEqual(['PUT /brands'])
  ask.mockRejectedValueOnce(new Error('cancel'))
  expect((await sendTwice('Marque')).sent).toEqual(['POST /brands'])
  ask.mockRejectedValueOnce(new Error('cancelBackdrop'))
  expect(await sendTwice('Marque')).toMatchObject({ answer: 'cancelBackdrop', sent: [] })
  expect(await hasArrived('brand')).toBe(true) // so its draft isn't offered again
  expect(await hasArrived('brand')).toBe(false)
})
