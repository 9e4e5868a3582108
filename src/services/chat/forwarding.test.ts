/*
 * Sends a message through Forwarding twice against prepared answers: the first attempt must hand
 * the target back with nothing posted, the second must post.
 */
import { expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests, refuse } from '@/core/testing'
import { newMessage } from './boxMessage'
import { Forwarding } from './forwarding'

test('a message for one person waits when others have joined the conversation of the two', async () => {
  setUpPlatform()
  const louise = { id: 3, first_name: 'Louise', last_name: 'Renaud' }
  const users = [louise, { id: 4, first_name: 'Paul', last_name: 'Guérin' }]
  // Creation is refused, but the 409 carries channel 7, where the later requests go.
  const requests = answerRequests({
    'POST /channels': refuse(409, { channel: { id: 7 } }),
    'GET /channels/7': { channel: { id: 7, name: 'Louise et Paul' }, users },
    'POST /channels/7/messages': { id: 1 },
  })
  const isPosted = () => requests.some(({ name }) => name === 'POST /channels/7/messages')
  const forwarding = new Forwarding()
  // With created false and no readers, send expects Louise alone, so Paul stops it. It notes
  // readers on this very object, which both calls share.
  const target = { ...louise, name: 'Louise Renaud', created: false }
  const message = { ...newMessage(), content: 'Entre nous' }

  expect(await forwarding.send(message, [target])).toEqual([target])
  expect(isPosted()).toBe(false)
  expect(await forwarding.send(message, [target])).toEqual([])
  expect(isPosted()).toBe(true)
})
