/*
 * Checks how `takenOnce` settles when the answer to a request is lost: with success if `isDone`
 * finds the work done, otherwise with a failure.
 */
import { expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { Connection } from '@/core/sending/connection'
import { Http } from '@/core/http'
import { answerRequests, refuse } from '@/core/testing'
import { takenOnce } from './takenOnce'

setUpPlatform()

// A 409 is a clear answer, so `isDone` has no say although it would return true.
test.each([
  ['a lost answer counts as given once it is done', new Response('<html><h1>Merci</h1></html>'), true, 'done'],
  ['a lost answer is a failure while nothing is done', refuse(504), false, 504],
  ['a refusal stays one, whoever was quicker', refuse(409), true, 409],
])('%s', async (_name, answer, isDone, end) => {
  answerRequests({ 'PUT /comments/1/publish': answer })
  const sending = takenOnce(Http.put('/comments/1/publish'), async () => isDone)
  expect(await sending.then(() => 'done').catch(({ status }) => status)).toBe(end)
})

test('on a cut line, nobody looks before it is back', async () => {
  const answers = { 'PUT /comments/1/publish': Promise.reject(new TypeError('Failed to fetch')) }
  answerRequests({ ...answers, 'HEAD /sso_configs': () => Promise.reject(new TypeError('Failed to fetch')) })
  const isDone = vi.fn(async () => true)
  const sending = takenOnce(Http.put('/comments/1/publish'), isDone)
  // The cut is noticed only after a while; without this wait, the next check would pass before
  // anything had happened.
  await vi.waitFor(() => expect(Connection.isCut).toBe(true))
  expect(isDone).not.toHaveBeenCalled()
  // The PUT still fails once the line is back, so the null below comes from `isDone`.
  answerRequests(answers)
  dispatchEvent(new Event('online'))
  expect(await sending).toBe(null)
})

test.each([
  ['a line that goes again while somebody looks is waited for', { status: 0 }, null],
  ['nobody reads of a failure once the session is over', { status: 401 }, 'closed'],
])('%s', async (_name, refusal, end) => {
  answerRequests({ 'PUT /comments/1/publish': refuse(504) })
  // Only the first look fails. After status 0 a second one returns true, whereas 401 ends the
  // wait.
  const isDone = vi.fn(async () => true).mockRejectedValueOnce(refusal)
  const sending = takenOnce(Http.put('/comments/1/publish'), isDone)
  expect(await sending.catch(({ message }) => message)).toBe(end)
})
