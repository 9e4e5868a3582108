import { computed, inject, nextTick, provide, reactive, ref, watch, type InjectionKey } from 'vue'
import { showFirstFault } from '@/components/ui/controls/firstFault'
import { tell } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'
import type { Faults } from './faults'

/** By the name of a field: the key or the text that says what is missing or wrong, or nothing. */
export type Found = Record<string, string | false | null | undefined>

export interface FormFaults {
  /** Nothing is missing. */
  isReady: boolean
  /** What stands beside the fields: nothing until somebody has tried to go on. */
  shown: Faults
  /** Whether the form may be sent. If not, it says what is missing, and leads to the first field concerned. */
  check: (form?: ParentNode | null) => boolean
  reset: () => void
  /** Its button is there. A dialog draws its form anew at each opening, and nobody has tried to go on in that one. */
  begin: (form: ParentNode | null) => void
}

const key: InjectionKey<FormFaults> = Symbol('faults')

/**
 * What a form lacks, said once: `useFaults(() => ({ name: !name.trim() && 'UI_FILL_IN' }))`. `v-ready="faults"` makes its
 * button grey while that says anything, and `:error="faults.shown.name"` tells it beside the field, whose `required` shows
 * it from the start. What no field shows, such as a file that is still on its way, is told above the page.
 */
export function useFaults(find: () => Found, onLack?: () => void): FormFaults {
  const isAsked = ref(false)
  const found = computed(() => Object.entries(find()).filter(([, words]) => words) as [string, string][])
  const isReady = computed(() => !found.value.length)
  const shown = computed<Faults>(() =>
    Object.fromEntries(isAsked.value ? found.value.map(([name, words]) => [name, t(words)]) : []),
  )
  const reset = () => (isAsked.value = false)
  // A form that is empty again after it was sent is a new one.
  watch(isReady, (is) => is && reset())

  async function lead(form?: ParentNode | null) {
    // Anew at each press, so that the folded part or the tab that holds the field opens again.
    isAsked.value = false
    await nextTick()
    isAsked.value = true
    await nextTick()
    if (!(await showFirstFault(form)) && !isReady.value) tell(found.value[0][1])
  }
  let tried: ParentNode | null | undefined
  const begin = (form: ParentNode | null) => void (tried && tried !== form && reset())
  function check(form?: ParentNode | null) {
    if (isReady.value) return true
    tried = form
    onLack?.()
    void lead(form)
    return false
  }

  const faults = reactive({ isReady, shown, check, reset, begin })
  provide(key, faults)
  return faults
}

/** For fields of the form that stand in a component of their own. */
export const useFormFaults = () => inject(key)!
