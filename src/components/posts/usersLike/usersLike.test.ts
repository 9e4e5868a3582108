/*
 * Checks the counting of reactions, and that the shared panel shows its latest opening whatever
 * order the answers come in.
 */
import { expect, test, vi } from 'vitest'
import type { ReactorEntry } from '@/services/reactions/records'
import { groupReactions } from './reactionGroups'
import { UsersLike } from './usersLike'

const rows = [1, 2, 1].map((rId) => ({ rId, name: `n°${rId}` }) as ReactorEntry)

test('counts each kind of reaction, in the order of their first', () => {
  expect(groupReactions(rows).map(({ rId, count }) => [rId, count])).toEqual([
    [1, 2],
    [2, 1],
  ])
})

/**
 * The panel's own promise isn't awaited; catching it keeps a rejection from surfacing as
 * unhandled.
 */
const open = (opening: Parameters<typeof UsersLike.createPanel>[0]) =>
  void UsersLike.createPanel(opening).catch(() => {})

test('shows what was asked for last, also when an earlier answer comes late', async () => {
  let answerLate = (_rows: ReactorEntry[]) => {}
  open({ reactionsResolver: new Promise((resolve) => (answerLate = resolve)) })
  open({ likesResolver: Promise.resolve([{ firstName: 'Léa', lastName: 'Roy' }]) })
  // The first opening is answered only now, after the second: its three rows must not replace the
  // one like.
  answerLate(rows)
  await vi.waitFor(() => expect(UsersLike.loaded).toBe(true))
  expect([UsersLike.type, UsersLike.data.length]).toEqual(['likes', 1])
  open({ likesResolver: Promise.reject({ status: 500 }) })
  await vi.waitFor(() => expect(UsersLike.hasFailed).toBe(true))
  expect(UsersLike.data).toEqual([])
})
