/*
 * Runs the participant dialog against prepared answers and checks what its model holds, what it
 * sends and what its draft stores. Each test opens the dialog with show and waits until the model
 * has been filled from the answers before it compares or edits the lists, which are texts with one
 * address a line. The promise of show is caught because no test waits for it.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests } from '@/core/testing'
import { User } from '@/core/user/user'
import type { Workspace } from '@/services/workspaces/records'
import { WorkspaceAdministration } from '@/services/workspaces/administration'
import { ParticipantEditor } from './participantEditor'

beforeEach(() => setUpPlatform())

// In the third case one of two people has no address, so read leaves the managers out of the model
// altogether. toEqual treats a missing key and undefined alike.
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
  // One entry in post_status is enough for hasManagers, so the managers are asked for as well.
  ParticipantEditor.show({ id: 5, post_status: [{}] } as Workspace).catch(() => {}) // nobody saves
  await vi.waitFor(() => expect(ParticipantEditor.model).toEqual({ id: 5, writers: '', followers: '', admins }))
})

it('gives rights in the workspace that it was opened for, also while another is opened', async () => {
  Object.assign(User, { user: { id: 1 } })
  const lists = [5, 6].flatMap((id) => ['writers', 'followers'].map((name) => `GET /workspaces/${id}/${name}/email`))
  const feed = { id: 5, name: 'Jardin', category: { id: 1, name: 'Magasins' }, readable_by_default: true }
  answerRequests({ ...Object.fromEntries(lists.map((name) => [name, { users: [] }])), 'GET /workspaces/5/infos': feed })
  const put = vi.spyOn(WorkspaceAdministration, 'putWorkspaceRules').mockResolvedValue(null as never)
  const open = (id: number) => void ParticipantEditor.show({ id } as Workspace).catch(() => {})
  open(5)
  await vi.waitFor(() => expect(ParticipantEditor.model).toBeTruthy())
  ParticipantEditor.model!.writers = 'Léa Roux <lea@demo.test>;'
  const end = ParticipantEditor.save()
  // Another workspace opens while the save is still under way. What is sent must come from the
  // participants that save began with, not from whatever the dialog holds by then.
  open(6)
  await end
  // The typed name and the semicolon are gone: only the bare address is sent.
  expect(put.mock.lastCall![0]).toMatchObject({ id: 5, writers: ['lea@demo.test'] })
})

it('keeps a draft of the addresses that have come or gone, not of thousands of others', async () => {
  Object.assign(User, { user: { id: 1 } })
  const users = Array.from({ length: 5000 }, (_, index) => `personne${index}@demo.test`)
  const lists = ['writers', 'followers'].map((name) => [`GET /workspaces/5/${name}/email`, { users }])
  answerRequests(Object.fromEntries(lists))
  const open = async () => {
    void ParticipantEditor.show({ id: 5 } as Workspace).catch(() => {})
    await vi.waitFor(() => expect(ParticipantEditor.model).toBeTruthy())
    return ParticipantEditor.model!
  }
  const model = await open()
  // One address takes the place of the first, so the draft has two changes to hold: personne0
  // gone, lea come. Either list written out in full would take over 90,000 characters.
  model.followers = ['lea@demo.test', ...users.slice(1)].join('\n')
  ParticipantEditor.keepDraft()
  expect(JSON.stringify({ ...localStorage }).length).toBeLessThan(5000)
  const { writers, followers } = await open()
  // The added address comes back last, though it was typed first: a draft remembers which lines
  // have come or gone, not where they stood.
  expect([writers.split('\n'), followers.split('\n')]).toEqual([users, [...users.slice(1), 'lea@demo.test']])
})
