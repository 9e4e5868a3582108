/*
 * Checks that a text sent from a draft counts once, even when its answer is lost or its writer
 * presses twice, changes it or withdraws it. Fakes answer the requests, and an earlier press
 * without an answer is planted in `localStorage`, where `sendNew` and `hasArrived` look for it.
 * Each test starts with empty storage and a server that knows write ids; those about searching for
 * the record take that role away. The maps that `sendNew.ts` keeps for the page are not reset in
 * between, so a text that stays in them needs a draft name of its own.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { Connection } from '@/core/sending/connection'
import { Http, isClaimed } from '@/core/http'
import { later, wait } from '@/core/later'
import { RoleStore } from '@/core/roles'
import { answerRequests, refuse } from '@/core/testing'
import { Translate } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { askForWaiting } from './question'
import { hasArrived, sendNew, withdraw } from './sendNew'
import { forgetSent } from './unanswered'

const stored = { id: 7, name: 'Brand' }
const unanswered = 'quorvel.unanswered'

beforeEach(() => {
  setUpPlatform()
  RoleStore.replace(['HAS_WRITE_IDS'])
  // This id is part of the key `1 brand` that `leaveBehind` plants: for another user, `sendNew`
  // would not find that entry.
  User.user = { id: 1 } as UserRecord
  localStorage.clear()
})

/**
 * `found` is what the search brings back where write ids don't help. Null proves nothing there:
 * `findArrived` turns it into undefined.
 */
const press = (name: string, found: object | null = null) =>
  sendNew<{ id: number }>({
    draft: 'brand',
    mark: name,
    send: ({ id, ...press }) =>
      id ? Http.put('/brands', { id, name }) : Http.post('/brands', { name, ...press }, { doubles: true }),
    toId: ({ id }) => id,
    search: { after: 0, find: async () => found as typeof stored },
  })

/** An earlier page has sent it, and was closed before an answer came. */
const leaveBehind = (hasId = true) =>
  localStorage.setItem(
    unanswered,
    JSON.stringify({ '1 brand': { mark: 'Brand', at: Date.now(), after: 0, ...(hasId && { $$write: '1.a' }) } }),
  )

/** What is sent again after that, by a server that has the first one or not. */
async function sendAgain(name: string, { isThere = true, hasIds = true } = {}) {
  leaveBehind(hasIds)
  RoleStore.replace(hasIds ? ['HAS_WRITE_IDS'] : [])
  // `found: null` says for certain that the write never arrived, so `sendAlone` sends the same
  // text again under its old id `1.a`.
  const requests = answerRequests({
    'GET /writes/1.a': isThere ? { found: { status: 200, data: stored } } : refuse(404, { found: null }),
    'POST /brands': stored,
    'PUT /brands': stored,
  })
  await press(name, isThere ? stored : null).catch(() => {})
  expect(JSON.parse(localStorage.getItem(unanswered)!)).toEqual({}) // the next one is something new
  return requests.map((request) => request.name).filter((each) => !each.startsWith('GET'))
}

test.each([true, false])('what has arrived is not sent again (a server that knows ids: %s)', async (hasIds) => {
  expect(await sendAgain('Brand', { hasIds })).toEqual([])
  expect(await sendAgain('Brand', { hasIds, isThere: false })).toEqual(['POST /brands'])
})

test('finding nothing proves nothing: people look first, and nothing goes out again by itself', async () => {
  RoleStore.replace([])
  const requests = answerRequests({ 'POST /brands': refuse(504) })
  await expect(press('Brand')).rejects.toMatchObject({ mayBeDone: 'UI_MAY_BE_DONE' })
  const send = vi.fn()
  const again = { draft: 'brand', mark: 'Brand', send, search: { after: 0, find: async () => undefined } }
  // The 504 has left its entry behind, and the search gives undefined. With `isByItself`,
  // `sendAlone` then throws before it calls `send`.
  await expect(sendNew({ ...again, isByItself: true })).rejects.toMatchObject({ mayBeDone: 'UI_MAY_BE_DONE' })
  expect([requests.length, send.mock.calls.length]).toEqual([1, 0])
})

test.each([true, false])('a failure is told once it was looked for in vain (found: %s)', async (isFound) => {
  RoleStore.replace([])
  const told: string[] = []
  Http.handleFailures((failure) => later(() => isClaimed(failure) || told.push('failure')))
  answerRequests({ 'POST /brands': refuse(504) })
  const find = async () => {
    // Long enough for a failure that is told too early to land in `told` ahead of `looked`.
    await wait(20)
    told.push('looked')
    return isFound ? stored : null
  }
  const send = (press: object) => Http.post<typeof stored>('/brands', press, { doubles: true })
  await sendNew({ draft: 'lost', mark: 'Brand', send, search: { after: 0, find } }).catch(() => {})
  await wait(20)
  expect(told).toEqual(isFound ? ['looked'] : ['looked', 'failure'])
})

test('nobody promises to send what has left, and is looked for', async () => {
  RoleStore.replace([])
  Translate.texts = { UI_GOES_ON: 'En cours', UI_POST_WAITS_TEXT: 'Sera envoyée' }
  const ask = vi.spyOn(Alert, 'showActionSheet').mockReturnValue()
  const open = async () => void askForWaiting('sought', 'Brand')
  answerRequests({ 'POST /brands': () => open().then(() => refuse(504)) })
  const send = (press: object) => Http.post<typeof stored>('/brands', press, { doubles: true })
  const search = { after: 0, find: () => open().then(() => stored) }
  await sendNew({ draft: 'sought', mark: 'Brand', send, search })
  await open()
  // The question is opened during the POST, during the search and after it: only in between is the
  // draft in `lost`.
  expect(ask.mock.calls.map(([{ text }]) => text)).toEqual(['Sera envoyée', 'En cours', 'Sera envoyée'])
})

test('whoever has changed it since chooses whether that replaces the first version', async () => {
  // Confirming means replacing: `askToReplace` gives `{ id: 7 }`, and the press becomes a PUT. The
  // rejection further down is the other button, which sends the text beside the first one.
  const ask = vi.spyOn(Alert, 'showConfirm').mockResolvedValueOnce(undefined)
  expect(await sendAgain('Marque')).toEqual(['PUT /brands'])
  ask.mockRejectedValueOnce(new Error('cancel'))
  expect(await sendAgain('Marque')).toEqual(['POST /brands'])
})

test('a version that got lost still takes the place of the first one when it is sent again', async () => {
  RoleStore.replace([])
  vi.spyOn(Alert, 'showConfirm').mockResolvedValueOnce(undefined)
  leaveBehind(false)
  const send = vi.fn(async (_press: { id?: number }) => stored).mockRejectedValueOnce({ status: 504, data: null })
  const find = async ({ mark }: { mark: string }) => (mark === 'Brand' ? stored : null)
  const change = () =>
    sendNew({ draft: 'brand', mark: 'Marque', send, toId: ({ id }) => id, search: { after: 0, find } })
  await expect(change()).rejects.toMatchObject({ status: 504 })
  await change()
  // The first try gets 7 from the record found for `Brand`. It fails, but its entry keeps that id,
  // and the second try takes it from there without asking again.
  expect(send.mock.calls.map(([{ id }]) => id)).toEqual([7, 7])
})

test('a text that has arrived is not sent again by a form that has taken it up', async () => {
  const send = vi.fn(async () => stored)
  const record = { draft: 'text 0.5', send }
  const date = new Date().toISOString()
  for (const isOneText of [false, true]) {
    for (const answer of [stored, stored])
      expect(await sendNew({ ...record, isOneText, mark: 'Brand' })).toEqual(answer)
    expect(await hasArrived(record.draft, date)).toBe(isOneText)
  }
  // Without `isOneText`, both presses send, as a finished one leaves `running`. With it, the first
  // stays there as stored and answers the second: 2 + 1 = 3.
  expect(send).toHaveBeenCalledTimes(3)
  vi.spyOn(Alert, 'showConfirm').mockResolvedValueOnce(undefined)
  await sendNew({ ...record, isOneText: true, mark: 'Marque' })
  expect(send).toHaveBeenCalledTimes(4)
})

test('a draft that has arrived is none, unless it was changed since', async () => {
  leaveBehind()
  answerRequests({ 'GET /writes/1.a': { found: { status: 200, data: stored } } })
  const date = (ms: number) => new Date(Date.now() + ms).toISOString()
  expect(await hasArrived('brand', date(-1000))).toBe(true)
  // The draft is a second newer than the planted press, so `hasArrived` says no without asking the
  // server.
  expect(await hasArrived('brand', date(1000))).toBe(false)
  forgetSent('brand')
  expect(await hasArrived('brand', date(-1000))).toBe(false)
})

test('what is withdrawn stays here, unless it has left', async () => {
  let answer = (_data: unknown) => {}
  const requests = answerRequests({ 'POST /brands': () => new Promise((resolve) => (answer = resolve)) })
  Connection.isCut = true
  const waiting = press('Brand').catch(({ message }) => message)
  // The write must be waiting for the line before it is withdrawn: aborted there, it ends as
  // `closed` and no request goes out.
  await vi.waitFor(() => expect(Connection.waiting).toBe(1))
  expect([await withdraw('brand'), await waiting, requests.length]).toEqual([false, 'closed', 0])
  Connection.isCut = false
  const sent = press('Brand')
  // Now the request has left, so `withdraw` still finds the key in `running` and returns true.
  await vi.waitFor(() => expect(requests).toHaveLength(1))
  expect(await withdraw('brand')).toBe(true)
  answer(stored)
  expect(await sent).toEqual(stored)
})

test('a second press waits for the first, and each has an id of its own', async () => {
  let answer = (_data: unknown) => {}
  const requests = answerRequests({ 'POST /brands': () => new Promise((resolve) => (answer = resolve)) })
  // The first call enters itself in `running` before it waits for anything. The second finds it
  // there and, as the marks are equal, returns its answer.
  const presses = [press('Brand'), press('Brand')]
  await vi.waitFor(() => expect(requests).toHaveLength(1))
  answer(stored)
  expect(await Promise.all(presses)).toEqual([stored, stored])
  // The first press is settled and gone from `running`, so the same text now counts as something
  // new.
  const another = press('Brand')
  await vi.waitFor(() => expect(requests).toHaveLength(2))
  answer(stored)
  await another
  const ids = requests.map(({ url }) => url.searchParams.get('write'))
  expect(new Set(ids).size).toBe(2)
  expect(ids[0]).toMatch(/^1\./)
})
