/*
 * Checks which keys are left in the browser's storage after a session ends and when there is no
 * more room. Each test starts from an empty localStorage and compares full key names, so the
 * prefixes count too.
 */
import { expect, test, vi } from 'vitest'
import { LastingStore, LocalStore, NotedStore } from './storage'
import type { UserRecord } from './user/records'
import { User } from './user/user'

const getKeys = () => Object.keys(localStorage).sort()

test('what is noted of somebody goes with their session, and what they have typed stays', () => {
  localStorage.clear()
  NotedStore.set('members', ['Léa'])
  LocalStore.set('homepage', {})
  LastingStore.set('editor.drafts', 'Nos pots')
  localStorage.setItem('quorvel.channel.members.9', '{}') // of the release before
  User.user = { id: 9, roles: [] } as unknown as UserRecord
  User.forget()
  expect(getKeys()).toEqual(['quorvel.editor.drafts', 'quorvel.isSignedIn'])
})

test('a full storage gives up what is noted before a draft', () => {
  localStorage.clear()
  NotedStore.set('members', ['Léa'])
  const { setItem } = Storage.prototype
  const store = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, value) {
    // Only an empty storage accepts a value. The noted one is therefore refused, while the draft's
    // second attempt succeeds once "members" has been cleared.
    if (this.length) throw new DOMException('Full', 'QuotaExceededError')
    setItem.call(this, key, value)
  })
  expect(NotedStore.set('others', ['Zoé'])).toBe(false)
  expect(LastingStore.set('editor.drafts', 'Nos pots')).toBe(true)
  expect(getKeys()).toEqual(['quorvel.editor.drafts'])
  store.mockRestore()
})
