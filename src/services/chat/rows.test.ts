/*
 * Checks how messages are placed, counted, coloured and merged, and which reactions survive
 * reading. One helper builds bare messages with times as text, written by user 1 unless a test
 * says otherwise. Several tests share the first message and none changes it, so they don't depend
 * on their order.
 */
import { expect, test } from 'vitest'
import { mergeMessages } from './conversation'
import { messageShape, type ChatMessage } from './records'
import { countUnreadFrom, getReaders, getUserColor, isMessageRead, onlyEmoji, placeMessage } from './rows'

const message = (id: number, created_at: string, userId = 1): ChatMessage => ({ id, user: { id: userId }, created_at })
/**
 * Fifty seconds before midnight, so that a change of day can be told from a minute's distance:
 * 00:00:01 is only 51 seconds later, yet isn't stacked.
 */
const first = message(1, '2026-01-31 23:59:10')

// 31 January and 28 February 2026 are both Saturdays, so the last row would fail if days were
// compared by weekday.
test.each([
  ['less than a minute later', message(2, '2026-01-31 23:59:59'), true, false],
  ['a minute later', message(2, '2026-02-01 00:00:10'), false, true],
  ['on another day', message(2, '2026-02-01 00:00:01'), false, true],
  ['by somebody else', message(2, '2026-01-31 23:59:20', 2), false, false],
  ['a month later, on a day of the same number', message(2, '2026-02-28 23:59:20'), false, true],
])('a message %s', (_, next, isStacked, startsDay) => {
  expect(placeMessage(next, first, undefined)).toEqual({ isStacked, startsDay, needToDisplayDate: true })
  expect(placeMessage(first, undefined, next).needToDisplayDate).toBe(!isStacked)
})

test('unread messages begin once, after what was seen last, and one forwarded by oneself is none', () => {
  const messages = [first, message(2, '2026-02-01 10:00:00'), message(3, '2026-02-01 11:00:00')]
  const count = (date: string, ownId = 9) => messages.map((_, index) => countUnreadFrom(messages, index, date, ownId))
  expect(['2025-01-01', '2026-02-01 10:00:00', '2027-01-01'].map((date) => count(date))).toEqual([
    [3, 0, 0],
    [0, 0, 1],
    [0, 0, 0],
  ])
  // What came while one read along has no line, and counts in none.
  const countAlong = (readAlong: number) =>
    messages.map((_, index) => countUnreadFrom(messages, index, '2026-02-01 09:00:00', 9, new Set([readAlong])))
  expect([countAlong(2), countAlong(3)]).toEqual([
    [0, 0, 1],
    [0, 1, 0],
  ])
  // With the second message one's own, the first and third make 2. Once the first is seen, the
  // search backwards passes over one's own, and the line stands above the third.
  messages[1].user = { id: 5 }
  expect([count('2025-01-01', 5), count('2026-01-31 23:59:59', 5)]).toEqual([
    [2, 0, 0],
    [0, 0, 1],
  ])
})

test('a message is read once everybody else has read it', () => {
  const users = [{ id: 1 }, { id: 2, updated_at: '2026-02-01 10:00:00' }, { id: 3, updated_at: '2026-01-01 10:00:00' }]
  expect(getReaders(first, users, 1).map(({ id }) => id)).toEqual([2])
  // Of three, user 3 was last there before the message; of two, the only other has read it; alone,
  // there is nobody to read it.
  expect([3, 2, 1].map((count) => isMessageRead(first, users.slice(0, count), 1))).toEqual([false, true, false])
})

test('members of a group have colours of their own, two people one', () => {
  const users = Array.from({ length: 20 }, (_, id) => ({ id }))
  // There are 19 colours, so index 19 wraps round to the first. Id 99 is no member: its index of
  // -1 is raised to 0.
  expect([0, 1, 19, 99].map((id) => getUserColor(id, users))).toEqual(['#03A9F4', '#00BCD4', '#03A9F4', '#03A9F4'])
  expect(getUserColor(1, users.slice(0, 2))).toBe('#03A9F4')
})

test('tells emoji from words', () => {
  expect(['👍🏽👨‍👩‍👧', '❤️', 'Oui 👍', '12', ''].map(onlyEmoji)).toEqual([true, true, false, false, false])
})

test('a reaction is an emoji, and never a sentence without an author', () => {
  const emoji = ['👍🏽', '❤️', '❤', '👩🏽‍❤️‍💋‍👨🏿', '🇫🇷', '🏴󠁧󠁢󠁥󠁮󠁧󠁿', '1️⃣', '©️']
  const words = ['Supprimé par Sophie', 'Oui 👍', '𝐎𝐮𝐢', '0475123456', '👍'.repeat(99), '', null]
  const reactions = [...emoji, ...words].map((each) => ({ emoji: each, user: { id: 1 } }))
  const read = messageShape.read({ id: 1, user: { id: 1 }, reactions })
  expect(read!.reactions!.map((reaction) => reaction.emoji)).toEqual(emoji)
})

test('messages stand in the order of the server, each once, whatever way and how often they come', () => {
  const known = [message(2, ''), message(4, '')]
  const merged = mergeMessages(known, [
    { ...message(4, ''), deleted_at: 'now' },
    message('3' as never, ''),
    message(1, ''),
  ])
  expect(merged.map(({ id }) => id)).toEqual([1, 2, 3, 4])
  // The known object is kept and updated in place, so whatever already holds it sees the deletion.
  expect(merged[3]).toBe(known[1])
  expect(known[1].deleted_at).toBe('now')
})
