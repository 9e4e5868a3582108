/*
 * Checks, by counting requests, when `load` takes the answer of askAhead and when it asks anew.
 * Only the date is faked, since that is what the age of an answer is measured by.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests, refuse } from '@/core/testing'
import { askAhead, load } from './loads'

const running = { type: 'social', status: 'running' } as const
const address = 'GET /dashboard/socials'

beforeEach(() => {
  setUpPlatform()
  vi.useFakeTimers({ toFake: ['Date'] })
})
afterEach(() => void vi.useRealTimers())

test('a list that was asked for during the press is used once, while it is fresh', async () => {
  const answers: Record<string, unknown> = { [address]: { campaigns: [{ id: 1 }], paging: null } }
  const requests = answerRequests(answers)
  const count = () => requests.filter(({ name }) => name === address).length
  askAhead(running)
  expect((await load('campaignsData', { ...running, page: 1 })).campaigns).toMatchObject([{ id: 1 }])
  expect(count()).toBe(1)
  await load('campaignsData', running)
  expect(count()).toBe(2)

  askAhead(running)
  await load('campaignsData', { ...running, status: 'draft' })
  vi.advanceTimersByTime(2000)
  await load('campaignsData', running)
  // Two before, one ahead, one for the drafts, whose key differs, and one because 2000 ms is past
  // the limit of 1000.
  expect(count()).toBe(5)

  answers[address] = refuse(500)
  askAhead(running)
  // The refusal has to be used up before the answer is replaced below.
  await vi.waitFor(() => expect(count()).toBe(6))
  answers[address] = { campaigns: [{ id: 2 }], paging: null }
  expect((await load('campaignsData', running)).campaigns).toMatchObject([{ id: 2 }])
})
