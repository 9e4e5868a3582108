/*
 * Sends a rating and a confirmation together and lets the rating's answer come last, to show that
 * neither undoes the other. The confirmation is answered straight away, while the rating waits
 * until the test calls `rate`. The parts are drawn into a real document, with the card provided
 * around them.
 */
import { expect, test, vi } from 'vitest'
import { createApp, h, nextTick } from 'vue'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { provideCard } from '@/components/posts/post/card'
import FeedbackAnswer from './FeedbackAnswer.vue'
import { createPost } from '@/components/posts/post/testing'

test('a rating and a confirmation may be on their way at once, and come back in any order', async () => {
  setUpPlatform()
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  // Replaced by the promise's own `resolve` as soon as `answerRequests` gets its table.
  let rate = (_history: object) => {}
  answerRequests({
    'POST /feedback/rating/5': new Promise((resolve) => (rate = resolve)),
    'POST /feedback/action/5': { id: 3, feedback_confirmed: true, feedback_rating: null },
  })
  const post = createPost({ has_feedback_action: true, feedback_action_text: 'Je viens', has_feedback_rating: true })
  const box = document.createElement('div')
  const app = createApp({
    setup() {
      provideCard({ post })
      return () => h(FeedbackAnswer)
    },
  })
  app.mount(box)
  const press = (selector: string) => box.querySelector<HTMLElement>(selector)!.click()
  document.body.append(box) // else a form isn't sent
  press('input[value="4"]')
  await nextTick()
  press('[type=submit]')
  press('[type=button].is-primary')
  await vi.waitFor(() => expect(post.post_consultation_history).toMatchObject({ feedback_confirmed: true }))
  // This late answer still has null for the confirmation, which is true on the post by now and
  // must stay so.
  rate({ id: 3, feedback_confirmed: null, feedback_rating: 4 })
  const both = { feedback_confirmed: true, feedback_rating: 4 }
  await vi.waitFor(() => expect(post.post_consultation_history).toMatchObject(both))
  app.unmount()
  box.remove()
})
