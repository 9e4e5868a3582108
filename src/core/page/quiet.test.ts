/*
 * Moves a faked clock and the focus to check both conditions of isWriting: recent input, and a
 * focused field.
 */
import { expect, test, vi } from 'vitest'
import { isWriting } from './quiet'

test('somebody writes until they leave the field, or have typed nothing for long', () => {
  vi.useFakeTimers()
  const field = document.body.appendChild(document.createElement('textarea'))
  const type = () => field.dispatchEvent(new Event('input', { bubbles: true }))
  field.focus()
  expect(isWriting()).toBe(false)
  type()
  expect(isWriting()).toBe(true)
  vi.advanceTimersByTime(31_000)
  expect(isWriting()).toBe(false)
  type()
  const editor = document.createElement('textarea')
  // The focus is lost here but the time of typing stays, so the new field counts without any
  // input.
  field.replaceWith(editor)
  editor.focus()
  expect(isWriting()).toBe(true)
  editor.blur()
  expect(isWriting()).toBe(false)
  vi.useRealTimers()
})
