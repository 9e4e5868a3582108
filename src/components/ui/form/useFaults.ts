import { computed, nextTick, ref, type ComputedRef } from 'vue'
import { findFaults, type Faults } from './faults'
import type { FormField } from './fields'

/**
 * The faults of a form: none until somebody wants to save, then always the present ones. `check` returns whether the
 * record may be saved; if not, it leads to the first fault.
 */
export function useFaults(getFields: () => FormField[], getModel: () => object | null | undefined) {
  const isChecked = ref(false)
  const faults: ComputedRef<Faults> = computed(() => {
    const model = getModel()
    return isChecked.value && model ? findFaults(getFields(), model) : {}
  })

  async function check(form: HTMLElement | null) {
    isChecked.value = true
    if (!Object.keys(faults.value).length) return true
    await nextTick()
    await nextTick() // a tab with the fault opens first
    const first = form?.querySelector<HTMLElement>('[aria-invalid="true"]')
    first?.scrollIntoView({ block: 'center' })
    first?.focus({ preventScroll: true })
    return false
  }

  return { faults, check, reset: () => (isChecked.value = false) }
}
