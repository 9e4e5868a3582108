import { expect, test, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { start } from './start'

vi.mock('./restore', () => ({ restoreUser: () => {} }))

test("the tab bears the customer's own title from the start", () => {
  Config.window_title = 'Intranet'
  start()
  expect(document.title).toBe('Intranet')
})
