import { expect, test, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { Connection } from '@/core/sending/connection'
import { Http, isClaimed, quietly } from '@/core/http'
import { later, wait } from '@/core/later'
import { answerRequests, refuse } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { askThere } from './askThere'

const signIn = (id: number) => {
  User.forget()
  User.user = { id, roles: [] } as unknown as UserRecord
  User.setIsLoggedIn(true)
}
const address = 'GET /posts/5'
const ask = () => askThere(() => Http.get('/posts/5'))

test.each([
  ['is asked again once there is a line', 1, [5, 2]],
  ['isn’t asked in the name of the next person', 2, ['closed', 1]],
])('what a press rests on %s', async (_, next, end) => {
  setUpPlatform()
  signIn(1)
  const requests = answerRequests({ 'HEAD /sso_configs': () => Promise.reject(new TypeError('Failed to fetch')) })
  const answer = ask().then(
    (post) => (post as { id: number }).id,
    ({ message }) => message,
  )
  await vi.waitFor(() => expect(Connection.isCut).toBe(true))
  if (next !== 1) signIn(next)
  const asked = answerRequests({ [address]: { id: 5 } })
  dispatchEvent(new Event('online'))
  expect([await answer, [...requests, ...asked].filter(({ name }) => name === address).length]).toEqual(end)
})

test.each([
  ['refuses to answer', { [address]: refuse(500) }, 500],
  ['never answers this alone', {}, 0],
])('a server that %s is told of once, unless the caller does so', async (_, answers, status) => {
  setUpPlatform()
  const told: number[] = []
  Http.handleFailures((failure) => later(() => isClaimed(failure) || told.push(failure.status)))
  answerRequests(answers)
  await expect(quietly(ask())).rejects.toMatchObject({ status })
  await expect(ask()).rejects.toMatchObject({ status })
  await wait(20)
  expect(told).toEqual([status])
})
