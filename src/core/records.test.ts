import { expect, test } from 'vitest'
import { parseRecords, readRecords } from './records'

test('ids come as numbers, however the server writes them, and nothing else changes', () => {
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
  expect(parseRecords(JSON.stringify(answer, null, 1))).toEqual(read)
  expect(readRecords([answer, undefined])).toEqual([read, null])
  expect(readRecords(undefined)).toBeUndefined()
})
