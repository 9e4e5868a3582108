/*
 * Opens one draft id three times and checks that only a change to the kept part is stored and wins
 * over newer answers.
 */
import { expect, it } from 'vitest'
import { nextTick } from 'vue'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { useAnswerDraft } from './answerDrafts'

it('keeps what somebody has changed, not what they have only looked at', async () => {
  User.user = { id: 1 } as UserRecord
  const open = (stored: string) =>
    useAnswerDraft<{ text: string; width: number }, { text: string }>('1 edited', {
      start: ({ text = stored }) => ({ text, width: 0 }),
      toKept: ({ text }) => ({ text }),
    }).state

  // `toKept` leaves `width` out, so the watched JSON stays the same and nothing is stored.
  open('Dehors').width = 300
  await nextTick()
  const latest = open('En ville') // stored from another device meanwhile
  expect(latest.text).toBe('En ville')
  latest.text = 'Au café'
  await nextTick()
  expect(open('En ville').text).toBe('Au café')
})
