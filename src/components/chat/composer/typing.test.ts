/*
 * Drives `useTyping` with a reactive box in place of a composer and compares the socket events,
 * each with its channel.
 */
import { effectScope, nextTick, reactive } from 'vue'
import { expect, test, vi } from 'vitest'
import { Sockets } from '@/core/sockets'
import { useTyping } from './typing'

test('tells that somebody writes, and that they have stopped, also when the text leaves by itself or another conversation comes', async () => {
  const send = vi.spyOn(Sockets, 'send').mockResolvedValue()
  const box = reactive({ channelId: 7, text: '' as string | null })
  const { onInput } = effectScope().run(() =>
    useTyping(
      () => box.channelId,
      () => box.text,
    ),
  )!
  // The watcher runs only with the next flush, so each change has to wait for it.
  const type = async (text: string | null) => {
    box.text = text
    await nextTick()
  }
  // Two inputs, but one `start_typing`: the second finds `isTyping` already set.
  for (const text of ['O', 'Oui']) {
    await type(text)
    onInput()
  }
  await type(null) // sent once its file had come
  await type('E')
  onInput()
  // The new text isn't empty; the changed id alone ends the typing, and for channel 7, not 8.
  Object.assign(box, { channelId: 8, text: 'Un brouillon' })
  await nextTick()
  const told = send.mock.calls.map(([event, about]) => [event, (about as { channel: { id: number } }).channel.id])
  const expected = ['start_typing', 'end_typing', 'start_typing', 'end_typing'].map((event) => [event, 7])
  expect(told).toEqual(expected)
})
