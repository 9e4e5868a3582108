/*
 * Plays several windows and people that write drafts into one local storage. Each call of `open`
 * gives a further window on the same key, so what one instance writes can be read, replaced or
 * removed through another. The cases follow a draft from writing to sending: whose it is, which
 * window may overwrite it, and whether it has changed or gone since a press. The clock is fixed,
 * as stored dates are compared literally.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { UserRecord } from '@/core/user/records'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import { answerRequests, refuse } from '@/core/testing'
import { User } from '@/core/user/user'
import { toUploads } from '@/services/files/uploads/uploads'
import { ChangeDrafts } from './changeDrafts'
import { Drafts } from './drafts'

/**
 * Also signs the person in, so the last call decides who `User.user` is for whatever runs next.
 */
const open = (userId = 1) => {
  User.user = { id: userId } as UserRecord
  return new Drafts<{ content: string }>('channel.drafts')
}
const getStored = () => JSON.parse(localStorage.getItem('quorvel.channel.drafts') ?? 'null')
const read = (drafts: ReturnType<typeof open>, id = 5) => drafts.get(id)?.content

// `User.user` isn't reset here, since `open` sets it. The returned function runs after each test,
// so a mocked `setItem` can't leak into the next one.
beforeEach(() => {
  localStorage.clear()
  User.switch = null
  vi.useFakeTimers({ now: new Date('2026-02-03T13:05:00Z') })
  return () => {
    vi.useRealTimers()
    vi.restoreAllMocks()
  }
})

test('keeps what each person writes apart, for a month', () => {
  const drafts = open()
  drafts.set(5, { content: 'Bonjour' })
  expect(getStored()).toMatchObject({ 5: { date: '2026-02-03T13:05:00.000Z', content: 'Bonjour', user_id: 1 } })
  const others = open(2)
  expect(read(others)).toBeUndefined()
  others.set(5, { content: 'Salut' })
  others.set(6, { content: 'Merci' })
  expect([read(open(1)), read(open(2))]).toEqual(['Bonjour', 'Salut'])
  expect([...open(2).getAll().keys()].sort()).toEqual(['5', '6'])

  // The session has ended: the draft still belongs to the same person.
  User.user = null
  drafts.set(5, { content: 'Bonjour à tous' })
  drafts.remove(5)
  expect([read(open(1)), read(open(2))]).toEqual([undefined, 'Salut'])
  // 35 days after the drafts were written, so person 2's text has expired.
  vi.setSystemTime(new Date('2026-03-10'))
  expect(read(open(2))).toBeUndefined()
})

test('a window left open undoes nothing that another one has written', () => {
  const [old, newer] = [open(), open()]
  old.set(5, { content: 'a' })
  expect(read(newer)).toBe('a')
  newer.set(5, { content: 'ab' })
  // Repeats what this window wrote last, so it is no new text and must not replace "ab". Nor may
  // the two removals below: one window last knew "a", the other has read nothing.
  old.set(5, { content: 'a' })
  old.remove(5)
  open().remove(5)
  expect(read(open())).toBe('ab')
  old.set(5, { content: 'abc' })
  expect(read(newer)).toBe('abc')

  const heard = vi.fn()
  const stop = newer.follow((id, draft) => heard(id, draft?.content))
  // Browsers send storage events only to other windows, so the test sends its own. The second of
  // two events without a write between them must report nothing.
  const hear = () => dispatchEvent(new StorageEvent('storage', { key: 'quorvel.channel.drafts' }))
  old.set(6, { content: 'd' })
  hear()
  hear()
  old.remove(5)
  hear()
  stop()
  old.remove(6)
  hear()
  expect(heard.mock.calls).toEqual([
    ['6', 'd'],
    ['5', undefined],
  ])
})

test('what another window writes after a press is none that has been sent', () => {
  const [sender, other] = [open(), open()]
  // The function is taken off the press and called by itself, so it must work without `this`.
  sender.set(5, { content: 'a' })
  const isChanged = () => sender.press(5).isChanged
  const first = isChanged()
  sender.set(5, { content: 'a.' }) // the form itself, such as the preview of a link
  expect([first(), read(other)]).toEqual([false, 'a.'])
  other.set(5, { content: 'ab' })
  expect(first()).toBe(true)

  // This window writes back what it hears. That makes it the last writer of "ab", yet the press
  // before must still count as changed.
  sender.follow((id, draft) => sender.set(id, { content: draft!.content }))
  const second = isChanged()
  dispatchEvent(new StorageEvent('storage', { key: 'quorvel.channel.drafts' }))
  expect(second()).toBe(true)
  expect(isChanged()()).toBe(false)
})

test('nothing is kept in the name of somebody assisted, nor missed where storage is full', () => {
  User.switch = 'lea'
  const drafts = open()
  drafts.set(5, { content: 'Bonjour' })
  expect([read(drafts), getStored()]).toEqual([undefined, null])

  User.switch = null
  const own = open()
  own.set(5, { content: 'a' })
  // The write of "ab" fails without an error for the caller, and "a" stays stored. Removing must
  // then delete that older text too, or it would come back as a draft.
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  own.set(5, { content: 'ab' })
  full.mockRestore()
  own.remove(5)
  expect(read(own)).toBeUndefined()
})

test('what is written once a text is gone is another one, also in another window', () => {
  const [first, second] = [open(), open()]
  first.set(5, { content: 'a' })
  // The name stays the same while the text grows from "a" to "ab", and every window gets the same
  // one.
  const name = first.toSentName(5)
  first.set(5, { content: 'ab' })
  expect([read(second), second.toSentName(5), open().toSentName(5)]).toEqual(['ab', name, name])
  const isThere = first.press(5).isThere
  expect(isThere()).toBe(true)
  second.remove(5)
  expect(isThere()).toBe(false)
  // The same words again, but a new draft: comparing texts alone would take it for the one that
  // was pressed.
  second.set(5, { content: 'ab' })
  expect([isThere(), second.toSentName(5) === name]).toEqual([false, false])
  first.set(5, { content: 'ab' }) // as before, so it isn't written again
  expect(first.press(5).isThere()).toBe(true) // whoever presses there sends it all the same
})

test.each([true, false])(
  'a draft that the release before sent and was closed over is one unless it has arrived (%s)',
  async (isThere) => {
    setUpPlatform()
    RoleStore.replace(['HAS_WRITE_IDS'])
    const draft = { date: new Date().toISOString(), content: 'Bonjour', user_id: 1 }
    localStorage.setItem('quorvel.channel.drafts', JSON.stringify({ 5: draft }))
    const drafts = open()
    // A window that has never read a text leaves it in place on removal, as an earlier test shows,
    // so `drafts` reads it before its `remove` below.
    read(drafts)
    // The key joins person, kind and id of the draft, and `$$write` is the id that the request
    // below asks about.
    const sent = { '1 channel.drafts 5': { mark: '', at: Date.now(), after: 0, $$write: '1.a' } }
    localStorage.setItem('quorvel.unanswered', JSON.stringify(sent))
    answerRequests({ 'GET /writes/1.a': isThere ? { found: { status: 200, data: {} } } : refuse(404, { found: null }) })
    const begin = vi.fn()
    await open().dropArrived(5, begin)
    // Found on the server: `begin` runs once and the draft goes. Not found: it stays and `begin`
    // isn't called.
    expect([begin.mock.calls.length, read(open())]).toEqual(isThere ? [1, undefined] : [0, 'Bonjour'])
    drafts.remove(5)
    expect(localStorage.getItem('quorvel.unanswered')).toBe('{}') // what is written next is something new
  },
)

test('a draft of changes says when a file stays out of it', () => {
  const drafts = new ChangeDrafts('brand.drafts')
  const [picture] = toUploads([new File(['a'], 'logo.png')])
  const keep = (after: object) => drafts.keep(1, { before: {}, after: { ...after } })
  // The picture hasn't been uploaded, so null is kept in its place and the kept changes differ
  // from those given.
  expect([keep({ title: 'Été', picture }), keep({ title: 'Été' })]).toEqual([false, true])
})
