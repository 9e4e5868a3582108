import { expect, test, vi } from 'vitest'
import { Alert } from './alert'

test('a notice that is over before its turn has come never shows', () => {
  vi.useFakeTimers()
  Alert.showToast({ text: 'first' })
  Alert.showNext()
  Alert.showToast({ text: 'sending', duration: -1 })
  Alert.showToast({ text: 'done' })
  Alert.endLastingToast()
  vi.advanceTimersByTime(3300)
  expect(Alert.onScreen).toMatchObject({ text: 'done' })
  vi.useRealTimers()
})
