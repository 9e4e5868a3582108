/*
 * Checks how a registry merges answers into one shared object per id, and which answers it passes
 * over. The tests control two orders separately: calling `ask` sends a request and fixes its age,
 * while calling the function it returns delivers the answer. What counts is when a request was
 * sent compared with the last change of the record, not when its answer arrives.
 */
import { expect, test, vi } from 'vitest'
import { User } from '@/core/user/user'
import { act } from './actions'
import { ignoreOlderAnswers, Registry, renewRecord } from './registry'

interface Message {
  id: number
  text?: string
  isOpen?: boolean
  author?: { name: string }
  replies?: { id: number; likes: number }[]
}

const create = () => new Registry<Message>({ own: ['isOpen'], lists: ['replies'] })

/** Sends a request that the test answers later. */
function ask(registry: Registry<Message>) {
  let answer!: (messages: Message[]) => void
  // `keep` notes its moment before it first waits, so the request is dated here and not when the
  // test answers.
  const kept = registry.keep(new Promise((resolve) => (answer = resolve)))
  return async (message: object) => {
    answer([message as Message])
    return (await kept)[0]
  }
}

test('every answer changes the one object, which keeps nothing that the server no longer sends but its own marks', async () => {
  const registry = create()
  const first = await ask(registry)({ id: '5', text: 'a', author: { name: 'Léa' }, replies: [{ id: 1, likes: 0 }] })
  // Held on to before the second answer, to show that equal or known parts keep their objects.
  const [author, reply] = [first.author, first.replies![0]]
  first.isOpen = true
  const replies = [
    { id: 2, likes: 0 },
    { id: '1', likes: 3 },
  ]
  // Here `text` is missing, the author is equal but newly made, and reply 1 has moved to second
  // place with its id as a text. Ids are compared as numbers, so it is still found.
  const second = await ask(registry)({ id: 5, author: { name: 'Léa' }, replies })
  expect(second).toBe(first)
  expect([first.author === author, first.replies![1] === reply, reply.likes]).toEqual([true, true, 3])
  expect(first).toMatchObject({ id: 5, isOpen: true })
  expect('text' in first).toBe(false)
  expect([registry.find('5'), registry.filter(({ isOpen }) => Boolean(isOpen)), registry.find(6)]).toEqual([
    first,
    [first],
    undefined,
  ])
})

test('what was asked for before somebody changed the record comes too late', async () => {
  const registry = create()
  // Sent in this order, so `early` is the oldest. Once `late` has been taken in, `early` is older
  // than what is known and is dropped.
  const [early, late, later] = [ask(registry), ask(registry), ask(registry)]
  const message = await late({ id: 5, text: 'late' })
  await early({ id: 5, text: 'early' })
  expect(message.text).toBe('late')

  let send!: () => void
  const change = act(message, 'save', {
    send: () => new Promise<void>((resolve) => (send = resolve)),
    settle: () => (message.text = 'changed'),
  })
  await later({ id: 5, text: 'meanwhile' })
  // Sent while the save is still running, so its answer may not know the change, although it
  // arrives after the end.
  const last = ask(registry)
  // `send` is unset until `act` calls its request. Until then the call throws, and `waitFor` tries
  // again.
  await vi.waitFor(() => send())
  await change
  await last({ id: 5, text: 'before it was saved' })
  expect(message.text).toBe('changed')
  await ask(registry)({ id: 5, text: 'new' })
  expect(message.text).toBe('new')
})

test('whoever asks how a record is by now hears it, also when the page passes over that answer', async () => {
  const versions = new Registry<Message>({ isOlder: ({ text }) => text === 'of a late copy' })
  // Each row gives the registry, the text of the answer, and what `read` should return. The second
  // registry takes that answer for an older version, so `read` falls back to the shared record.
  for (const [registry, text, known] of [
    [create(), 'by a colleague', 'by a colleague'],
    [versions, 'of a late copy', 'mine'],
  ] as const) {
    const message = await ask(registry)({ id: 5, text: 'mine' })
    let answer!: (message: Message) => void
    const read = registry.read(new Promise((resolve) => (answer = resolve)))
    // Comes after `read` has dated its request, so the shared record keeps 'mine' in both rows.
    ignoreOlderAnswers(message) // a like, say
    answer({ id: 5, text })
    expect([(await read).text, message.text]).toEqual([known, 'mine'])
  }
})

test('a record that passes over its renewal is asked for once more', async () => {
  const texts = ['before the like', 'now']
  const load = vi.fn(() => registry.keep(Promise.resolve([{ id: 5, text: texts.shift() }])))
  const registry = new Registry<Message>({ load })
  const message = await ask(registry)({ id: 5, text: 'long ago' })
  const renewal = renewRecord(message)
  // The renewal has already sent its first request. If that was at moment 8 and this change is at
  // 9, the answer is passed over and `load` runs again at 10.
  ignoreOlderAnswers(message)
  await renewal
  expect([message.text, load.mock.calls.length]).toEqual(['now', 2])
})

test('somebody else at the screen finds nothing of the person before, however late it comes', async () => {
  const registry = create()
  // Sent for the person before. The switch gives the registry a new map, and an answer that was
  // asked for under the old one isn't registered.
  const late = ask(registry)
  await ask(registry)({ id: 5 })
  User.switchUser({ username: 'lea' })
  await late({ id: 6 })
  expect([registry.find(5), registry.find(6)]).toEqual([undefined, undefined])
  User.exitSwitchUser()
})
