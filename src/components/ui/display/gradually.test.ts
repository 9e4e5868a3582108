/*
 * Follows `drawGradually` from its first portion to the end of a long list, and past it.
 */
import { ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { drawGradually } from './gradually'

it('draws the first fields of a long form at once, the others soon, and then each that comes to apply', async () => {
  const fields = ref(Array.from({ length: 40 }, (_, index) => index))
  const drawn = drawGradually(() => fields.value)
  expect(drawn.value).toEqual(fields.value.slice(0, drawn.value.length))
  expect(drawn.value.length).toBeLessThan(40)
  await vi.waitFor(() => expect(drawn.value).toEqual(fields.value))
  fields.value = [...fields.value, ...fields.value]
  // The count is Infinity by now, so doubled entries show without another paint.
  expect(drawn.value).toHaveLength(80)
})
