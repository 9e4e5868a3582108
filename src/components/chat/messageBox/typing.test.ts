/*
 * Runs `useTyping` in a scope of its own, with the socket's sending replaced, and compares the
 * order of the events sent.
 */
import { effectScope, nextTick, reactive } from 'vue'
import { expect, test, vi } from 'vitest'
import { Sockets } from '@/core/sockets'
import { useTyping } from './typing'

test('tells that somebody writes, and that they have stopped, also when the text or the box leaves by itself', async () => {
  const send = vi.spyOn(Sockets, 'send').mockResolvedValue()
  const on = vi.spyOn(Sockets, 'on')
  const box = reactive({ text: '' as string | null })
  const scope = effectScope()
  const { onInput } = scope.run(() => useTyping(7, () => box.text))!
  const type = async (text: string | null) => {
    box.text = text
    // Lets the watcher of the text run before `onInput` is called.
    await nextTick()
  }
  for (const text of ['O', 'Oui']) {
    // "Oui" adds no event, because "O" has already told of the typing.
    await type(text)
    onInput()
  }
  await type(null) // sent by its button
  await type('E')
  onInput()
  // Calls the "connect" handler, which tells again of typing under way.
  on.mock.calls[0][1]({}) // the line was lost for a moment
  scope.stop()
  const expected = ['start_typing', 'end_typing', 'start_typing', 'start_typing', 'end_typing']
  expect(send.mock.calls.map(([event]) => event)).toEqual(expected)
})
