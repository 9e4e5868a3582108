/*
 * Checks that a press on a slider without a value chooses the middle, where browsers put it: 3
 * between 1 and 5. Only `pointerup` is sent, because the input's own value doesn't change.
 */
import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import SliderField from './SliderField.vue'

test('a press where the browser draws an empty slider chooses that value', () => {
  const choose = vi.fn()
  const place = document.createElement('div')
  const app = createApp(SliderField, {
    label: 'Posts',
    min: 1,
    max: 5,
    modelValue: null,
    'onUpdate:modelValue': choose,
  })
  app.mount(place)
  place.querySelector('input')!.dispatchEvent(new Event('pointerup'))
  app.unmount()
  expect(choose).toHaveBeenCalledWith(3)
})
