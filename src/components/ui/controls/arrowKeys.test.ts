/*
 * Checks moves from the first of three buttons: ArrowLeft wraps round to the last, while Alt or
 * Control leaves the focus where it is.
 */
import { expect, it } from 'vitest'
import { moveByArrows } from './arrowKeys'

it.each([
  [{ key: 'ArrowLeft' }, 'three'],
  [{ key: 'ArrowLeft', altKey: true }, 'one'],
  [{ key: 'End', ctrlKey: true }, 'one'],
])('%o leads to %s, and is the browser’s with another key held', async (init, expected) => {
  document.body.innerHTML = '<button>one</button><button>two</button><button>three</button>'
  document.querySelector('button')!.focus()
  // Unless the event is cancelable, `defaultPrevented` stays false whatever the code does.
  const event = new KeyboardEvent('keydown', { ...init, cancelable: true })
  await moveByArrows(event, document.body)
  expect(document.activeElement!.textContent).toBe(expected)
  expect(event.defaultPrevented).toBe(expected !== 'one')
})
