/*
 * Mounts an avatar and follows whether it draws the portrait or the initials while
 * `Sockets.silentSince` says that the platform is away or back.
 */
import { createApp, nextTick } from 'vue'
import { expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { Sockets } from '@/core/sockets'
import Avatar from './Avatar.vue'

test('a portrait that fails while the platform is away is asked for once more when that is back', async () => {
  setUpPlatform()
  const root = document.createElement('div')
  createApp(Avatar, { user: { id: 5, first_name: 'Léa', image_profile_name: 'lea.webp' } }).mount(root)
  const fail = () => root.querySelector('img')!.dispatchEvent(new Event('error'))
  const shows = () => nextTick(() => root.querySelector('img, .initials')!.tagName)
  Sockets.silentSince.value = 1000
  expect(await shows()).toBe('IMG')
  fail()
  expect(await shows()).toBe('SPAN')
  Sockets.silentSince.value = 0
  expect(await shows()).toBe('IMG')
  // This time `silentSince` is 0 when the portrait fails, so no return of the platform is awaited
  // and the initials show.
  fail()
  expect(await shows()).toBe('SPAN')
})
