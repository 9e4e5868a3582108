import type { ObjectDirective } from 'vue'
import { Broadcast } from '@/core/dispatcher'

const measured = new WeakMap<HTMLTextAreaElement, string>()

function fit(area: HTMLTextAreaElement) {
  const before = area.offsetHeight
  measured.set(area, area.value)
  // While the field is measured it has no height. The margin fills its place, so that a list above doesn't grow for a
  // moment and lose its scroll position.
  area.style.marginBottom = `${before}px`
  area.style.height = '0'
  const borders = area.offsetHeight - area.clientHeight
  // A hidden field has no height yet.
  area.style.height = area.scrollHeight ? `${area.scrollHeight + borders}px` : ''
  area.style.marginBottom = ''
  if (area.offsetHeight !== before) Broadcast.dispatch('textarea:resize')
}

/** Measures the field only if its text has changed since the last time. */
const fitOnce = (area: HTMLTextAreaElement) => void (area.value !== measured.get(area) && fit(area))
const onInput = ({ target }: Event) => fitOnce(target as HTMLTextAreaElement)
const onBlur = ({ target }: Event) => fit(target as HTMLTextAreaElement)

/** A text area as high as its text. */
export const vElastic: ObjectDirective<HTMLTextAreaElement> = {
  mounted(area) {
    area.addEventListener('input', onInput)
    area.addEventListener('blur', onBlur)
    // An empty field of a single row has the right height already, and measuring is slow.
    if (area.value || area.rows !== 1) fit(area)
    else measured.set(area, '')
  },
  // The text may also change without typing: a draft is restored, or a message was sent.
  updated: fitOnce,
  beforeUnmount(area) {
    area.removeEventListener('input', onInput)
    area.removeEventListener('blur', onBlur)
  },
}
