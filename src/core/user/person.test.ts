/*
 * Checks that what modules and the tab keep for one person doesn't reach the next. The tests sign
 * people in through a prepared answer, fill a store, then end the session or begin to assist
 * somebody. `User` tells its listeners of these changes, and the stores made by `ofPerson` reset
 * themselves on hearing it.
 */
import { beforeEach, expect, test } from 'vitest'
import { shallowRef } from 'vue'
import { setUpPlatform } from '@/core/config/setup'
import { LastingStore, OwnStore } from '@/core/storage'
import { answerRequests } from '@/core/testing'
import type { UserRecord } from './records'
import { ofPerson } from './person'
import { User } from './user'
import { withPerson } from './withPerson'

/**
 * The answer has to be in place before `getUser` asks for it; its `id` decides who is signed in.
 */
async function signIn(id: number) {
  answerRequests({ 'GET /user/information': { id, roles: [] } })
  User.setIsLoggedIn(true)
  await User.getUser(true)
}

beforeEach(() => {
  setUpPlatform()
  sessionStorage.clear()
  User.forget()
})

test('the next person, or the same one again, finds nothing of what modules have kept', async () => {
  // A ref gets its first value back, but a Map is emptied: even the entry it began with is gone
  // after the first sign-in.
  const [names, shown] = [ofPerson(new Map([['', '']])), ofPerson(shallowRef('none'))]
  await signIn(1)
  expect(names.size).toBe(0)
  for (const change of [() => User.forget(), () => User.switchUser({ username: 'lea' })]) {
    await signIn(1)
    names.set('Lise', 'Roy')
    shown.value = 'all'
    change()
    expect([names.size, shown.value]).toEqual([0, 'none'])
  }
})

test('what has to be begun and ended is so once for each person, and not kept before they are known', async () => {
  const told: string[] = []
  const getBox = withPerson(
    () => ({ owner: User.user?.id }),
    ({ owner }) => told.push(`${owner}`),
  )
  expect(getBox().owner).toBeUndefined()
  User.setIsLoggedIn(true)
  expect(getBox().owner).toBeUndefined()
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  expect(getBox()).toBe(getBox())
  expect(getBox().owner).toBe(1)
  User.forget()
  // Both boxes made before the record was there have been ended as well. The calls for person 1
  // shared one box, so '1' appears once.
  expect(told).toEqual(['undefined', 'undefined', '1'])
})

// The same person finds their entry again only while `userId` is still in `LastingStore`. Signing
// out removes it, as `endSession` does, so even person 1 then starts with nothing.
test.each([
  ['the same one comes back after an ended session', 1, () => User.forget(), 'Lise'],
  ['somebody else does', 2, () => User.forget(), null],
  ['they had signed out', 1, () => (LastingStore.remove('userId'), User.forget()), null],
])('what a tab keeps for its person, when %s', async (_, next, end, expected) => {
  await signIn(1)
  OwnStore.set('candidate', 'Lise')
  end()
  await signIn(next)
  expect(OwnStore.get('candidate')).toBe(expected)
})
