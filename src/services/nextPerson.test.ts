/*
 * Checks that work begun by one person stops once somebody else is signed in. Each case of the
 * first test starts as person 1, switches to person 2 while the first request is being answered,
 * and then looks at what is still sent. The second test drops questions that are still open and
 * expects their promises to stay unsettled.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { act } from './actions'
import { Forwarding } from './chat/forwarding'
import type { BoxMessage } from './chat/boxMessage'
import { see } from './decisions'
import { complete } from './posts/comments/completions'
import { Posts } from './posts/posts'
import type { Post } from './posts/records'

const signIn = (id: number) => {
  User.forget()
  User.user = { id, roles: [] } as unknown as UserRecord
  User.setIsLoggedIn(true)
}

beforeEach(() => {
  localStorage.clear() // the one before would send what it has kept
  setUpPlatform()
  signIn(1)
})

/**
 * The kept post has no `content`, so GET /posts/5 comes before the removal. Person 2 is signed in
 * during that answer, and the DELETE must not follow.
 */
const decide = async () => {
  const [post] = await Posts.keep(Promise.resolve([{ post: { id: 5, likes: [] } as unknown as Post }]))
  const seen = see(post, ({ content }) => content, { load: () => Posts.readPost(5) })
  await act(post, 'removal', { seen, send: () => Posts.delete(5) })
}
const message = { content: 'Bonjour', attachments: [] } as unknown as BoxMessage

test.each<[string, first: string, begin: () => Promise<unknown>]>([
  ['a decision about a record that is still being read', 'GET /posts/5', decide],
  [
    'the comment that completes a decision',
    'POST /comments/posts/statuses',
    () => complete({ post_id: 5, post_status_id: 1 }),
  ],
  [
    'a message to several conversations',
    'POST /channels/1/messages',
    () =>
      new Forwarding().send(
        message,
        [1, 2, 3].map((id) => ({ id, name: `${id}`, created: true })),
      ),
  ],
  [
    'a change of the own record that waits for another one',
    'GET /user/information',
    () => Promise.allSettled([User.updateUser({ lang: 'en' }), User.updateUser({ lang: 'de' })]),
  ],
])('%s doesn’t go on in the name of the next person', async (_, first, begin) => {
  const requests = answerRequests({
    [first]: () => {
      // Switches once only: a later request to the same address finds person 2 already signed in.
      if (User.isMe(1)) signIn(2)
      return { id: 2, roles: [], post: { id: 5 } }
    },
  })
  await begin()
  // The first request was still sent for person 1, so it doesn't count. With three conversations,
  // one POST may go out, but those for 2 and 3 may not.
  const later = requests.slice(1).map(({ name }) => name)
  expect(later.filter((name) => !name.startsWith('GET'))).toEqual([])
})

test('an open question goes with the person who was asked', async () => {
  const answered = vi.fn()
  // The same spy takes both outcomes, so a rejection would be noticed as well as a confirmation.
  Alert.showConfirm({ title: 'Supprimer ?' }).then(answered, answered)
  Alert.showConfirm({ title: 'Et celle-ci ?' }).then(answered, answered)
  Alert.showNext()
  Alert.dropDialogs()
  Alert.showToast({ text: 'Vous êtes déconnecté' })
  await vi.waitFor(() => {
    Alert.showNext()
    expect(Alert.toast?.text).toBe('Vous êtes déconnecté')
  })
  expect([Alert.dialog, answered.mock.calls]).toEqual([null, []])
})
