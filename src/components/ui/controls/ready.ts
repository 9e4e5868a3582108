import type { ObjectDirective } from 'vue'
import { pressOnceKnown } from './field'

/** What `useFaults` returns. */
interface Readiness {
  isReady: boolean
  check: (form: ParentNode | null) => unknown
  begin: (form: ParentNode | null) => unknown
}

const findForm = (button: HTMLElement) => button.closest('form, [role=dialog], [data-form]')
const note = (button: HTMLElement, { value }: { value: Readiness }) =>
  (button.ariaDisabled = value.isReady ? null : 'true')

/**
 * `v-ready="faults"`: while the form lacks something (`components/ui/form/useFaults`), its button is grey. It can be
 * reached all the same, and leads to what is missing. So does Enter in a field of its form.
 */
export const vReady: ObjectDirective<HTMLElement, Readiness> = {
  // The page follows what the form lacks, though only the button reads it.
  deep: true,
  mounted(button, binding) {
    note(button, binding)
    binding.value.begin(findForm(button))
    const lead = (event: Event) => {
      // While its work is under way, a press does nothing.
      const isBusy = button.ariaBusy === 'true'
      const form = findForm(button)
      if (!isBusy && !pressOnceKnown(button, form) && binding.value.check(form)) return
      event.preventDefault()
      event.stopImmediatePropagation()
    }
    button.addEventListener('click', lead, true)
  },
  updated: note,
}
