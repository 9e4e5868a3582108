import { expect, test, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { Translate } from '@/core/translations/translate'
import { start } from './start'

vi.mock('./restore', () => ({ restoreUser: () => {} }))

test("the tab bears the customer's own title from the start", () => {
  Config.window_title = 'Intranet'
  vi.spyOn(Translate, 'useOrFrench').mockResolvedValue() // they would still be loading when the test has ended
  start()
  expect(document.title).toBe('Intranet')
})
