/*
 * Checks which questions go out while a letter comes every 200 ms, which is less than the pause of
 * 250.
 */
import { expect, it, vi } from 'vitest'
import { askWhileTyping } from './askWhileTyping'

it('asks with the first key, for the last one once somebody pauses, and at once with Enter', async () => {
  vi.useFakeTimers()
  let text = ''
  const ask = vi.fn(async (wanted: string) => wanted)
  const asking = askWhileTyping(() => text, ask)
  async function type(word: string) {
    for (const letter of word) {
      text += letter
      asking.start()
      await vi.advanceTimersByTimeAsync(200)
    }
  }
  const asked = () => ask.mock.calls.flat()
  await type('rousse')
  expect(asked()).toEqual(['r'])
  await vi.advanceTimersByTimeAsync(300)
  expect(asked()).toEqual(['r', 'rousse'])
  // The pause is over, so 'l' asks at once like a first key, while the space and 'c' wait.
  await type('l c')
  // The second call finds the same text under way and shares its answer; the timer then has
  // nothing left to ask.
  expect(await Promise.all([asking.askNow(), asking.askNow()])).toEqual(['roussel c', 'roussel c'])
  await vi.advanceTimersByTimeAsync(300)
  expect(asked()).toEqual(['r', 'rousse', 'roussel', 'roussel c'])
})
