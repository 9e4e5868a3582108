import { beforeEach, expect, it, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests } from '@/core/testing'
import type { Workspace } from '@/services/workspaces/records'
import { ParticipantEditor } from './participantEditor'

beforeEach(() => setUpPlatform())

it.each([
  ['as addresses', ['lea@demo.test'], 'lea@demo.test'],
  ['as people', [{ id: 1, email: 'lea@demo.test' }], 'lea@demo.test'],
  // An empty field would take them their right.
  ['as people without an address', [{ id: 1, email: 'lea@demo.test' }, { id: 2 }], undefined],
])('offers to change managers who come %s', async (_, users, admins) => {
  answerRequests({
    'GET /workspaces/5/writers/email': { users: [] },
    'GET /workspaces/5/followers/email': { users: [] },
    'GET /workspaces/5/admins': { users },
  })
  ParticipantEditor.show({ id: 5, post_status: [{}] } as Workspace).catch(() => {}) // nobody saves
  await vi.waitFor(() => expect(ParticipantEditor.model).toEqual({ id: 5, writers: '', followers: '', admins }))
})
