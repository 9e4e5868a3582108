/*
 * Checks that Tile gives empty lists where the prepared answers lack inputs, values or posts.
 */
import { expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests } from '@/core/testing'
import { Tile } from './tile'

test('what a server leaves out of its answer is empty', async () => {
  setUpPlatform()
  answerRequests({
    'GET /tile/workspace/1/filters': { defaultPeriod: 'start', inputs: [{ id: '14', label: 'Urgence' }] },
    'GET /tile/workspace/2/filters': { defaultPeriod: 'start' },
    'GET /tile/workspace/1/posts': { totalPages: 0 },
  })
  // The id '14' comes back as the number 14. `toEqual` passes over undefined properties, so
  // unfolded_filter may stay unset, but a filled-in false would fail.
  expect((await Tile.getWorkspaceTileFilters(1)).inputs).toEqual([{ id: 14, label: 'Urgence', values: [] }])
  expect((await Tile.getWorkspaceTileFilters(2)).inputs).toEqual([])
  const query = { page: 1, status: 0, query: [], order: '', since: '' }
  expect((await Tile.getTilePosts(1, query)).posts).toEqual([])
})
