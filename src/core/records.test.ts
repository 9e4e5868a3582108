/*
 * Checks how text ids become numbers, in answers still to be parsed or already parsed, and how a
 * loaded user gets the lists missing from the answer.
 */
import { expect, test } from 'vitest'
import { setUpPlatform } from './config/setup'
import { parseRecords, readRecords } from './records'
import { answerRequests } from './testing'
import { User } from './user/user'

test('ids come as numbers, however the server writes them, and nothing else changes', () => {
  // '007' stays text because of its leading zero, and the 20-digit id because the pattern takes at
  // most 15 digits, few enough for a number to hold exactly.
  const answer = {
    id: '5',
    user: { id: 7, playerId: 'a-1', workspaceId: '12' },
    comments: [{ id: '9', workspace_id: '3', code: '75001', paid: '12' }],
    content: 'Voir "id":"5"',
    stored: '{"id":"5","user_id":"7"}',
    order_id: '007',
    transaction_id: '12345678901234567890',
  }
  const read = {
    ...answer,
    id: 5,
    user: { id: 7, playerId: 'a-1', workspaceId: 12 },
    comments: [{ id: 9, workspace_id: 3, code: '75001', paid: '12' }],
  }
  expect(parseRecords(JSON.stringify(answer))).toEqual(read)
  // Indented JSON has a space after each colon, which the pattern allows.
  expect(parseRecords(JSON.stringify(answer, null, 1))).toEqual(read)
  expect(readRecords([answer, undefined])).toEqual([read, null])
  // Returned before any conversion, as JSON.stringify(undefined) gives no text to search.
  expect(readRecords(undefined)).toBeUndefined()
})

test('whoever has no notification yet can receive one, though the server leaves empty lists out', async () => {
  setUpPlatform()
  answerRequests({ 'GET /user/information': { id: '7', username: 'lea' } })
  expect(await User.getUser()).toMatchObject({ id: 7, roles: [], notificationsData: [], unread_comments: [] })
})
