import { nextTick, onMounted, useTemplateRef } from 'vue'
import { getControlName } from '@/core/shell/controlName'
import { onPersonChange } from '@/core/user/person'
import { Viewport } from '@/core/viewport'

/** The name of the control used last, until it has the focus again in the screen that its use has created anew. */
let used: string | null = null
onPersonChange(() => (used = null))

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
  onMounted(async () => {
    const name = used
    used = null
    frame.value?.closest('.scrollable')?.scrollTo(0, 0)
    if (!name) return
    await nextTick()
    const controls = [...(frame.value?.querySelectorAll<HTMLElement>('button, input, select') ?? [])]
    controls.find((control) => getControlName(control) === name)?.focus({ preventScroll: true })
  })
  return keepFocus
}
