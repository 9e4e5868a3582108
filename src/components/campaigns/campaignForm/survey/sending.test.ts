/*
 * Runs `sendSurvey` against made-up server replies and checks what it returns, what is requested
 * and what the person is told. Three of the tests load the campaign first and then change the
 * replies, so that the page knows an older state than the server.
 */
import { expect, test, vi } from 'vitest'
import { CampaignForm } from '@/components/campaigns/campaignForm/campaignForm'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { Connection } from '@/core/sending/connection'
import { Http, isClaimed } from '@/core/http'
import { later } from '@/core/later'
import { answerRequests, refuse } from '@/core/testing'
import { Translate } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Campaigns } from '@/services/campaigns/campaigns'
import type { SurveyAnswers } from '@/services/campaigns/submits'
import { sendSurvey } from './sending'

// The sent answer is 1. The server holds the same in the first case and 0 in the second, which
// can't be the one that was sent.
test.each([
  ['counts as given, with thanks', 1, true],
  ['is a failure where the server has another one', 0, false],
])('an answer whose reply was lost %s', async (_case, answer, isThere) => {
  setUpPlatform()
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  const survey = { id: 7, type: 'survey', status: 2, questions: [{ title: 'Le menu ?' }] }
  const own = { id: 3, user: { id: 1 }, answers: [{ title: 'Le menu ?', answer }] }
  const told: unknown[] = []
  // Looked at a little later, so that the sender can claim a failure first. Only unclaimed ones
  // count as told.
  Http.handleFailures((failure) => later(() => isClaimed(failure) || told.push(failure)))
  answerRequests({ 'GET /dashboard/surveys/7/campaign': survey })
  const campaign = await Campaigns.getCampaign('survey', 7)
  // The post ends in a 504, which leaves open whether it was done. The campaign is then read
  // again, and its submit of user 1 is compared with what was sent.
  answerRequests({
    'POST /dashboard/surveys/campaigns/submits': refuse(504),
    'GET /dashboard/surveys/7/campaign': { ...survey, user_already_answered: true, submits: [own] },
  })
  const answers = { ...campaign, questions: [{ title: 'Le menu ?', answer: 1 }] } as SurveyAnswers
  expect(await sendSurvey(campaign, answers)).toBe(isThere)
  await vi.waitFor(() => expect(told).toHaveLength(isThere ? 0 : 1))
})

test('an answer without a name waits here until the server says that the survey still takes such', async () => {
  setUpPlatform()
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  const address = 'GET /dashboard/surveys/8/campaign'
  const survey = { id: 8, type: 'survey', status: 2, questions: [], anonymous: true }
  const told: unknown[] = []
  Http.handleFailures((failure) => later(() => isClaimed(failure) || told.push(failure.status)))
  const answers: Record<string, unknown> = { [address]: survey, 'POST /dashboard/surveys/campaigns/submits': { id: 4 } }
  const requests = answerRequests(answers)
  const campaign = await Campaigns.getCampaign('survey', 8)
  // The page still holds `anonymous: true` from the first reading. Only the second one fails, so
  // the old value must not be enough to send.
  answers[address] = refuse(500)
  expect(await sendSurvey(campaign, { ...campaign, answer_anonymously: true } as SurveyAnswers)).toBe(false)
  // The survey is read before the post, so a failed reading leaves nothing sent.
  expect(requests.map(({ name }) => name)).not.toContain('POST /dashboard/surveys/campaigns/submits')
  await vi.waitFor(() => expect(told).toEqual([500]))
})

test('whoever has closed the form reads that the survey takes nothing any more, with what they had written', async () => {
  setUpPlatform()
  await Translate.use('fr')
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  // Answers at once, as nobody is there to close the dialog.
  const show = vi.spyOn(Alert, 'showConfirm').mockResolvedValue(undefined as never)
  const questions = [{ title: 'Une idée ?', type: { type: 'text' } }]
  answerRequests({
    'GET /dashboard/surveys/10/campaign': { id: 10, type: 'survey', status: 2, questions },
    'POST /dashboard/surveys/campaigns/submits': refuse(409, { error: 'UI_CAMPAIGN_OVER' }),
  })
  const campaign = await Campaigns.getCampaign('survey', 10)
  const answers = { ...campaign, questions: [{ ...questions[0], answer: 'Un banc' }] } as SurveyAnswers
  // No panel was opened in this test, so the held dialog counts as closed and `tellClosed` shows
  // the refusal.
  expect(await sendSurvey(campaign, answers)).toBe(false)
  expect(show).toHaveBeenCalledWith(expect.objectContaining({ text: expect.stringContaining('Un banc') as string }))
})

test('changed answers that are sent on a cut line leave once it is back', async () => {
  setUpPlatform()
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  const survey = { id: 9, type: 'survey', status: 2, questions: [], submits: [{ id: 3, user: { id: 1 }, answers: [] }] }
  const address = 'GET /dashboard/surveys/9/campaign'
  answerRequests({ [address]: survey })
  const campaign = await Campaigns.getCampaign('survey', 9)
  // Even an empty list makes `editingAnswers` true, so the stored answers are read before the
  // post. They are empty too, like `seenAnswers`, so nothing differs.
  Object.assign(CampaignForm, { answers: [], seenAnswers: [] })
  // Fails as `fetch` does without a network: with a TypeError and no status.
  answerRequests({ 'HEAD /sso_configs': () => Promise.reject(new TypeError('Failed to fetch')) })
  // Not awaited yet: the promise stays open until the line is back, which happens further down.
  const isSent = sendSurvey(campaign, { ...campaign, questions: [] } as unknown as SurveyAnswers)
  await vi.waitFor(() => expect(Connection.isCut).toBe(true))
  // The replies have to be in place before the `online` event, which sets the waiting requests
  // going again.
  answerRequests({ [address]: survey, 'POST /dashboard/surveys/campaigns/submits': { id: 3 } })
  dispatchEvent(new Event('online'))
  expect(await isSent).toBe(true)
})
