import { nextTick, onBeforeUnmount, onMounted, useTemplateRef } from 'vue'
import { getControlName } from '@/core/shell/controlName'
import { onPersonChange } from '@/core/user/person'
import { Viewport } from '@/core/viewport'
import { readOpen, reopen } from '@/components/ui/controls/openPicker'

/** The name of the control used last, until it has the focus again in the screen that its use has created anew. */
let used: string | null = null
/** What is typed in it, if it is a picker whose list is open by then. */
let typed: string | null = null
onPersonChange(() => (used = typed = null))

/**
 * Each filter creates the screen again. This scrolls the list to its top, and gives the focus back to the control that
 * was used. The frame needs `ref="frame"`.
 */
export function useRestoredFocus() {
  const frame = useTemplateRef<HTMLElement>('frame')
  function keepFocus() {
    const { activeElement } = document
    // On a phone, the keyboard of a field would cover what was found.
    const isField = Viewport.is('xs') && activeElement?.matches('input:not([type=checkbox], [type=radio])')
    used = isField ? null : getControlName(activeElement)
  }
  // Whoever has gone on to the next filter meanwhile stays there, with what they have typed.
  onBeforeUnmount(() => {
    const { activeElement } = document
    if (!used || !frame.value?.contains(activeElement)) return
    used = getControlName(activeElement)
    typed = readOpen(activeElement)
  })
  onMounted(async () => {
    const [name, text] = [used, typed]
    used = typed = null
    frame.value?.closest('.scrollable')?.scrollTo(0, 0)
    if (!name) return
    await nextTick()
    const controls = [...(frame.value?.querySelectorAll<HTMLElement>('button, input, select') ?? [])]
    const control = controls.find((each) => getControlName(each) === name)
    control?.focus({ preventScroll: true })
    reopen(control, text)
  })
  return keepFocus
}
