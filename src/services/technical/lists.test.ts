/*
 * Checks the helpers that arrange lists, records and past queries, and the address from which logs
 * are downloaded.
 */
import { expect, it, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { remember, toColumns, toSortedText } from './lists'
import { Technical } from './technical'

it('shows lists in two columns, and names in their order', () => {
  expect([toColumns([1]), toColumns([1, 2, 3, 4, 5])]).toEqual([
    [[1], []],
    [
      [1, 2, 3],
      [4, 5],
    ],
  ])
  expect(toSortedText({ b: 1, a: { d: 2, c: 3 } })).toMatch(/"a": \{\s+"d": 2,\s+"c": 3\s+\},\s+"b": 1/)
})

// Of '0' to '10', the oldest, '0', drops out. Asking '5' again moves it to the front, so the
// length stays ten.
it('remembers ten queries, the latest first and each once', () => {
  const history = Array.from({ length: 11 }, (_, index) => `${index}`).reduce(remember, [] as string[])
  expect(history).toHaveLength(10)
  expect(remember(history, '5').slice(0, 2)).toEqual(['5', '10'])
  expect(remember(history, '5')).toHaveLength(10)
})

it('downloads the logs also where files lie beside the page', async () => {
  // This address has no origin, yet `openUrl` must receive a complete one.
  Config.overrideCurrentPlatform({ staticUrl: '/api/' })
  const openUrl = vi.spyOn(Config, 'openUrl').mockResolvedValue()
  await Technical.downloadLogs()
  expect(openUrl).toHaveBeenCalledWith(`${location.origin}/api/super-admin/logs/download`)
})
