import type { ObjectDirective } from 'vue'
import { showMissing } from './firstFault'

const leads = new WeakMap<HTMLElement, () => unknown>()

function note(button: HTMLElement, { value }: { value: unknown }) {
  const lead = () => showMissing(button.closest('form, [role=dialog]'))
  if (value && typeof value !== 'function') {
    leads.delete(button)
    button.removeAttribute('aria-disabled')
  } else {
    leads.set(button, (value as typeof lead | null) || lead)
    button.setAttribute('aria-disabled', 'true')
  }
}

/** While its work is under way, a press does nothing. */
function onClick(event: MouseEvent) {
  const button = event.currentTarget as HTMLElement
  const isBusy = button.getAttribute('aria-busy') === 'true'
  const lead = leads.get(button)
  if (!isBusy && !lead) return
  event.preventDefault()
  event.stopImmediatePropagation()
  if (!isBusy) lead?.()
}

/**
 * `v-ready="isComplete"`: a button that can't work yet can be reached all the same, and leads to what is missing. So does
 * Enter in a field of its form. A form that knows the way itself gives a function: `v-ready="isComplete || showIt"`.
 */
export const vReady: ObjectDirective<HTMLElement, unknown> = {
  mounted(button, binding) {
    note(button, binding)
    button.addEventListener('click', onClick, true)
  },
  updated: note,
}
