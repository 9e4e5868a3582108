/*
 * Lets the request that stores a survey and the one that lists surveys both fail, then calls
 * addOnce twice. Both calls must reject and be told, but only the first may post.
 */
import { expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { Http, isClaimed } from '@/core/http'
import { later } from '@/core/later'
import { answerRequests, refuse } from '@/core/testing'
import type { Campaign } from '@/services/campaigns/records'
import { createCampaign } from './blank'
import { addOnce } from './kindServices'

test('every failed attempt to store a new campaign is told', async () => {
  setUpPlatform()
  const told: unknown[] = []
  Http.handleFailures((failure) => later(() => isClaimed(failure) || told.push(failure)))
  const requests = answerRequests({
    'POST /dashboard/surveys/campaigns': refuse(500),
    'GET /dashboard/survey/campaigns': refuse(500),
  })
  const campaign = createCampaign('survey')
  // The draft name and the chosen content are the same each time, so the second call counts as a
  // repetition of the first.
  const send = () => addOnce('campaign.drafts new', campaign, (model) => model as unknown as Campaign, {})
  await expect(send()).rejects.toMatchObject({ status: 500 })
  await vi.waitFor(() => expect(told).toHaveLength(1))
  // It may be stored already: nothing is sent until the lists have been checked.
  await expect(send()).rejects.toMatchObject({ status: 500 })
  // This failure comes from reading the lists, not from a second post.
  await vi.waitFor(() => expect(told.length).toBeGreaterThan(1))
  expect(requests.filter(({ name }) => name.startsWith('POST'))).toHaveLength(1)
})
