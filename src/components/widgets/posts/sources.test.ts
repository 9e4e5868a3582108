/*
 * Checks where a posts widget gets its posts, and which notices of a change in a workspace make it
 * ask again.
 */
import { beforeEach, expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import { answerRequests } from '@/core/testing'
import { getSource } from './sources'

beforeEach(() => {
  setUpPlatform()
  answerRequests({ 'GET /posts/all': [], 'GET /workspaces/2/posts': [], 'GET /tags/5/posts': [] })
  // Workspace 1 can't be read, and 4 can but is silent, which keeps it out of the whole feed.
  RoleStore.replace(['2_READ', '3_READ', '4_READ', '4_SILENT'])
})

const pick = (value: number) => ({ value, name: '' })

// Of workspaces 1, 2 and 3, the first readable one is taken, so 3 doesn't count. A tag may concern
// any workspace, even 1. Ids match as text too.
test.each([
  [
    'the whole feed',
    {},
    [
      ['2', true],
      [1, false],
      [4, false],
    ],
  ],
  [
    'the first workspace that is read',
    { displayMode: 'latestByFeeds', feeds: [1, 2, 3].map(pick) },
    [
      ['2', true],
      [3, false],
    ],
  ],
  ['workspaces that nobody may read', { displayMode: 'latestByFeeds', feeds: [pick(1)] }, [[1, false]]],
  ['a tag', { displayMode: 'latestBySharedTag', tag: pick(5) }, [[1, true]]],
] as const)('posts come from %s, and only what concerns them is asked for again', async (_case, settings, notices) => {
  const source = getSource(settings as never)
  expect(await source.load()).toEqual([])
  for (const [workspace_id, isMeant] of notices) expect(source.concerns({ workspace_id })).toBe(isMeant)
})
