/*
 * Opens a route with a tag filter, mounts the notice about filters and clicks its button. The tag
 * must leave the address while the words stay, and the button must go.
 */
import { expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import { setUpPlatform } from '@/core/config/setup'
import { go, Route } from '@/core/router/router'
import { registerStates } from '@/core/router/states'
import UnseenFilters from './UnseenFilters.vue'

test('a search within a tag says so, and leads back to everything for the same words', async () => {
  setUpPlatform()
  registerStates([{ name: 'found', url: '/found?{page:int}&q&tag&user', component: async () => ({ default: {} }) }])
  // Starts on page 3, so that page 1 afterwards proves the return to the beginning.
  await go('found', { q: 'serre', tag: '4', page: 3 })
  const box = document.createElement('div')
  createApp(UnseenFilters, { by: ['tag', 'user'] }).mount(box)
  box.querySelector('button')!.click()
  await vi.waitFor(() => expect(Route.params).toMatchObject({ q: 'serre', tag: undefined, page: 1 }))
  // The address changes before Vue has drawn the notice again.
  await nextTick()
  expect(box.querySelector('button')).toBeNull()
})
