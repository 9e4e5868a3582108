import type { ObjectDirective } from 'vue'
import { Broadcast } from '@/core/dispatcher'

const measured = new WeakMap<HTMLTextAreaElement, string>()

function fit(area: HTMLTextAreaElement) {
  const before = area.offsetHeight
  measured.set(area, area.value)
  // The margin keeps the room free while the field is measured without height: a list above would otherwise grow for a
  // moment, and lose its place.
  area.style.marginBottom = `${before}px`
  area.style.height = '0'
  const borders = area.offsetHeight - area.clientHeight
  // One that isn't shown has no height yet.
  area.style.height = area.scrollHeight ? `${area.scrollHeight + borders}px` : ''
  area.style.marginBottom = ''
  if (area.offsetHeight !== before) Broadcast.dispatch('textarea:resize')
}

/** Where the text comes from a model, it is measured by now. */
const fitOnce = (area: HTMLTextAreaElement) => void (area.value !== measured.get(area) && fit(area))
const onInput = ({ target }: Event) => fitOnce(target as HTMLTextAreaElement)
const onBlur = ({ target }: Event) => fit(target as HTMLTextAreaElement)

/** A text area as high as its text. */
export const vElastic: ObjectDirective<HTMLTextAreaElement> = {
  mounted(area) {
    area.addEventListener('input', onInput)
    area.addEventListener('blur', onBlur)
    // An empty one of a single row has its height already, and measuring lays out the page.
    if (area.value || area.rows !== 1) fit(area)
    else measured.set(area, '')
  },
  // The text may also come from the model: a draft, or nothing once it was sent.
  updated: fitOnce,
  beforeUnmount(area) {
    area.removeEventListener('input', onInput)
    area.removeEventListener('blur', onBlur)
  },
}
