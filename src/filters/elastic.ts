import type { ObjectDirective } from 'vue'
import { Broadcast } from '@/core/dispatcher'

const measured = new WeakMap<HTMLTextAreaElement, string>()

function fit(area: HTMLTextAreaElement) {
  const before = area.offsetHeight
  measured.set(area, area.value)
  area.style.height = '0'
  const borders = area.offsetHeight - area.clientHeight
  // One that isn't shown has no height yet.
  area.style.height = area.scrollHeight ? `${area.scrollHeight + borders}px` : ''
  if (area.offsetHeight !== before) Broadcast.dispatch('textarea:resize')
}

const onInput = ({ target }: Event) => fit(target as HTMLTextAreaElement)

/** A text area as high as its text. */
export const vElastic: ObjectDirective<HTMLTextAreaElement> = {
  mounted(area) {
    area.addEventListener('input', onInput)
    area.addEventListener('blur', onInput)
    fit(area)
  },
  // The text may also come from the model: a draft, or nothing once it was sent.
  updated: (area) => area.value !== measured.get(area) && fit(area),
  beforeUnmount(area) {
    area.removeEventListener('input', onInput)
    area.removeEventListener('blur', onInput)
  },
}
