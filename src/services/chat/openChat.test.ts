/*
 * Checks where `openChat` leads for each answer to its POST: to the new conversation, to the one
 * named in a 409, or nowhere, with a toast that tells why.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests, refuse } from '@/core/testing'
import { openChat } from './openChat'

/**
 * Vitest moves `vi.mock` above the imports, so the spy that its factory uses must be hoisted as
 * well.
 */
const go = vi.hoisted(() => vi.fn())
vi.mock(import('@/core/router/router'), async (load) => ({ ...(await load()), go }))

beforeEach(() => {
  setUpPlatform()
  go.mockClear()
})

it.each([
  ['a new one', { id: 5 }, 5],
  ['the one that there is', refuse(409, { channel: { id: 7 } }), 7],
])('opens %s', async (_, answer, id) => {
  answerRequests({ 'POST /channels': answer })
  await openChat({ id: 3 })
  expect(go).toHaveBeenCalledWith('auth.chat.channel', { id })
})

it.each([
  [409, 'UI_NO_CHAT_WITH_ONESELF'],
  [500, 'UI_ERROR'],
])('tells why there is none: %i', async (status, text) => {
  const tell = vi.spyOn(Alert, 'showToast')
  answerRequests({ 'POST /channels': refuse(status) })
  await openChat({ id: 1 })
  expect([go.mock.calls, tell.mock.lastCall]).toMatchObject([[], [{ text }]])
})
