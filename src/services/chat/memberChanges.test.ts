/*
 * Checks how joins and departures are derived from successive member lists, and how they are then
 * placed between messages. In the first test the calls build on each other through what the
 * browser has stored, so their order and request times matter; the second only filters a fixed
 * list of changes.
 */
import { beforeEach, expect, test } from 'vitest'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { getChangesBetween, noteMembers } from './memberChanges'

const [me, lea, zoe] = [9, 8, 10].map((id) => ({ id, first_name: `N${id}` }))

beforeEach(() => {
  localStorage.clear()
  User.user = { id: 9, roles: [] } as unknown as UserRecord
})

test('nothing is said of who came before one looked, of oneself, or by a list that is old or missing', () => {
  expect(noteMembers(1, [me, lea], 100, 5)).toEqual([])
  expect(noteMembers(2, [me, lea, zoe], 100, 5)).toEqual([])
  expect(noteMembers(1, [], 200, 5)).toEqual([])
  const joined = [{ after: 6, joined: [zoe], left: [] }]
  // Zoé is compared with the list asked for at 100: the empty one at 200 lacked oneself and was
  // not kept.
  expect(noteMembers(1, [me, lea, zoe], 300, 6)).toEqual(joined)
  expect(noteMembers(1, [me, lea], 250, 7)).toEqual(joined) // asked before that, and answered later
  expect(noteMembers(1, [me, lea, zoe], 400, 7)).toEqual(joined)
  User.forget() // their session is over
  User.user = { id: 7, roles: [] } as unknown as UserRecord
  expect(noteMembers(1, [{ id: 7 }, lea], 500, 7)).toEqual([])
})

test('each change stands once, between the messages before and after it', () => {
  const changes = [0, 4, 7].map((after) => ({ after, joined: [zoe], left: [] }))
  const find = (...[previous, next, hasOlder]: [number?, number?, boolean?]) =>
    getChangesBetween(changes, previous ? { id: previous } : undefined, next ? { id: next } : undefined, hasOlder).map(
      ({ after }) => after,
    )
  // The lower bound counts and the upper doesn't: a change after 7 stands below message 7, not
  // above it.
  expect([find(undefined, 3), find(3, 5), find(5, 7), find(7)]).toEqual([[0], [4], [], [7]])
  expect([find(undefined, 5, true), find()]).toEqual([[], [0, 4, 7]])
})
