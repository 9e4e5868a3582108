/*
 * Checks whether `findNewReaders` reports new readers between two states of workspace 4. Each case
 * answers the requests with the first state, lets `noteReaders` store it with a text, swaps the
 * answers for the second state and asks again. A last test passes in the older form of stored
 * readers.
 */
import { expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests, refuse } from '@/core/testing'
import { findNewReaders, noteReaders } from './readers'
import { Workspaces } from './workspaces'

const chosen = (...ids: number[]) => ({ reader: ids.length, users: ids.map((id) => ({ id })) })
const named = (first_name: string, last_name: string) => ({ reader: 1, users: [{ id: 2, first_name, last_name }] })
/**
 * Up to 300 readers are looked up one by one, so the list is still requested here; it is refused
 * with 404, and the counts 296 and 3 decide.
 */
const crowd = { reader: 296 }
/**
 * All colleagues can read it already, so growing from 30 to 31 is nothing new.
 */
const staff = (reader = 30) => ({ reader, readable_by_default_for_internals: true })
const joinable = { subscription_management_read_by_user: '1' }
/**
 * A group that may join opens it to no whole kind; without that list, as in `joinable`, both kinds
 * are open.
 */
const forSome = { ...joinable, subscription_management_read_by_user_ous: [{ id: 7 }] }

test.each([
  ['are the same', chosen(1, 2, 3), chosen(3, 2, 1), false],
  ['have grown fewer', chosen(1, 2, 3), chosen(1, 3), false],
  ['have somebody else among them', chosen(1, 2, 3), chosen(1, 2, 4), true],
  ['have a colleague among them who has married', named('Ana', 'Roy'), named('Ana', 'Le Goff'), false],
  ['have lost an account to a successor', named('Ana', 'Le Goff'), named('Paul', 'Le Gall'), true],
  ['are many more, and the server keeps their names', chosen(1, 2, 3), crowd, true],
  ['are all by now', chosen(1, 2), { ...chosen(1, 2), readable_by_default: true }, true],
  ['may be people from outside by now', staff(), { ...staff(), readable_by_default_for_externals: 1 }, true],
  ['have a new colleague among them, who could read it anyway', staff(), staff(31), false],
  ['have joined where everybody may', { ...chosen(1, 2), ...joinable }, { ...chosen(1, 2, 4), ...joinable }, false],
  [
    'can be all by now, and not only a user group',
    { ...chosen(1, 2), ...forSome },
    { ...chosen(1, 2), ...joinable },
    true,
  ],
  ['are unknown to an old server', {}, {}, false],
])('the readers of a data feed %s', async (_, before, now, isTold) => {
  setUpPlatform()
  const answer = ({ users, ...settings }: { users?: object[]; reader?: number }) =>
    answerRequests({
      'GET /workspaces/4/infos': { id: 4, ...settings },
      'GET /workspaces/4/followers': users ? { users } : refuse(404),
    })
  const text: Parameters<typeof noteReaders>[0] = {}
  answer(before)
  await noteReaders(text, Workspaces.getWorkspaceInfos(4))
  expect(JSON.stringify(text)).not.toMatch(/Ana|Goff/) // drafts outlast a session
  answer(now)
  expect(Boolean(await findNewReaders(4, text.feed))).toBe(isTold)
})

test('readers that an earlier release has kept with a draft are known again', async () => {
  setUpPlatform()
  const followers = { users: [{ id: 2, first_name: 'Ana', last_name: 'Roy' }] }
  answerRequests({ 'GET /workspaces/4/infos': { id: 4, reader: 1 }, 'GET /workspaces/4/followers': followers })
  // The count stays 1 in both calls, so it is the id, compared as a string, that makes the
  // difference between 2 and 3.
  const find = (id: number) => findNewReaders(4, { openTo: [], ids: [id], count: 1 })
  expect(await find(2)).toBeNull()
  expect(await find(3)).not.toBeNull()
})
