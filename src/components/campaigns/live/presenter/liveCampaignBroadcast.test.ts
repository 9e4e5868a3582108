/*
 * Plays one presenter session with mocked requests: ask, show results, correct the survey, end,
 * publish again. The stored marks must outlast each new `show`, until a survey that was ended is
 * no longer closed.
 */
import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { Campaigns } from '@/services/campaigns/campaigns'
import type { Campaign } from '@/services/campaigns/records'
import { LiveCampaignBroadcast as Live } from './liveCampaignBroadcast'

it('keeps what was asked, with the questions as they are now, until the survey is published anew', async () => {
  vi.spyOn(Campaigns, 'putCampaignStatus').mockResolvedValue(undefined)
  // `broadcastCurrentQuestion` reads the results first; zero answers let it send without a
  // confirmation. `goToResults` then gets the 2.
  vi.spyOn(Campaigns, 'getLiveCampaignQuestionResults')
    .mockResolvedValueOnce({ total_answers: 0, answers: [] }) // nobody has asked it before
    .mockResolvedValue({ total_answers: 2, answers: [] })
  const question = { title: 'Où ?', type: { type: 'radio' }, answers: [{ title: 'Jardn' }], duration: 20 }
  const campaign = reactive({ id: 7, status: 2, questions: [question] }) as unknown as Campaign

  Live.show({ campaign })
  Live.start()
  await Live.broadcastCurrentQuestion()
  await Live.goToResults(0)
  campaign.questions = [{ ...campaign.questions![0], answers: [{ title: 'Jardin' }], duration: 40 }]
  Live.show({ campaign })
  expect(Live.question).toMatchObject({ is_broadcasted: true, results: { total_answers: 2 }, duration: 40 })
  expect(Live.question!.answers).toEqual([{ title: 'Jardin' }])

  // Ending stores `isOver`, yet the marks stay while the status is closed.
  await Live.endLive()
  Live.show({ campaign })
  expect(Live.question!.is_broadcasted).toBe(true)
  // With `isOver` stored and another status, `show` starts from no known questions.
  campaign.status = 2
  Live.show({ campaign })
  expect(Live.question!.is_broadcasted).toBeFalsy()
})
