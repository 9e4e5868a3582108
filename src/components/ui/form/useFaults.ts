import { computed, nextTick, ref } from 'vue'
import { showFirstFault } from '@/components/ui/controls/firstFault'
import { findFaults, type Faults } from './faults'
import type { FormField } from './fields'

/**
 * The faults of a form: none until somebody wants to save, then always the present ones. `check` returns whether the
 * record may be saved; if not, it leads to the first fault.
 */
export function useFaults(getFields: () => FormField[], getModel: () => object | null | undefined) {
  const isChecked = ref(false)
  const faults = computed<Faults>(() => {
    const model = getModel()
    return isChecked.value && model ? findFaults(getFields(), model) : {}
  })

  async function check(form: ParentNode | null) {
    isChecked.value = true
    if (!Object.keys(faults.value).length) return true
    await nextTick() // the tab that holds it opens
    await showFirstFault(form)
    return false
  }

  return { faults, check, reset: () => (isChecked.value = false) }
}
