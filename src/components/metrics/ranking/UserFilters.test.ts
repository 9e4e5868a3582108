/*
 * Mounts the filters with two levels in their query, presses the link button directly below
 * `.filters`, and expects one change that holds nothing but an empty `byLevels`, so that
 * `onlyEmployees` isn't touched.
 */
import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests } from '@/core/testing'
import UserFilters from './UserFilters.vue'

test('levels that still narrow the people from outside can be taken away there', () => {
  setUpPlatform()
  answerRequests({})
  const change = vi.fn()
  const box = document.createElement('div')
  const query = { onlyEmployees: 'false', byLevels: '4,7' }
  const app = createApp(UserFilters, { query, onChange: change })
  app.mount(box)
  box.querySelector<HTMLElement>('.filters > .link-button')!.click()
  app.unmount()
  expect(change).toHaveBeenCalledWith({ byLevels: '' })
})
