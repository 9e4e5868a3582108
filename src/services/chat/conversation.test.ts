import { expect, test, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { Sockets } from '@/core/sockets'
import { answerRequests } from '@/core/testing'
import { openConversation, preloadConversation } from './conversation'

test('what is said between the press and the screen is there', async () => {
  Config.apiUrl = '/api'
  const toMessage = (id: number) => ({ id, user: { id: 8 }, content: `${id}`, created_at: `2026-01-01 10:0${id}:00` })
  const requests = answerRequests({
    'GET /channels/5': { channel: { id: 5, name: 'Cinq' }, users: [] },
    'GET /channels/5/messages': { messages: [toMessage(1)], lastViewDate: null },
  })
  const heard = vi.spyOn(Sockets, 'on')
  await preloadConversation('5')
  const [, tell] = heard.mock.calls.find(([event]) => event === 'post_message_5')!
  tell(toMessage(2))
  const { conversation, leave } = openConversation(5, false)
  await vi.waitFor(() => expect(conversation.messages.map(({ id }) => id)).toEqual([1, 2]))
  expect(requests).toHaveLength(2)
  leave()
})

test('a conversation without messages opens when the server leaves the empty list out', async () => {
  Config.apiUrl = '/api'
  answerRequests({ 'GET /channels/6': { channel: { id: 6, name: 'Six' } }, 'GET /channels/6/messages': {} })
  const { conversation, leave } = openConversation(6, false)
  await vi.waitFor(() => expect(conversation.areMessagesLoaded && conversation.info).toBeTruthy())
  expect(conversation).toMatchObject({ messages: [], users: [], failure: null })
  leave()
})
