import { nextTick, onMounted, useTemplateRef } from 'vue'

/** The name of what was pressed last, until the screen that it has remade takes the focus there again. */
let pressed: string | null = null

const getName = (element: Element | null) => element?.getAttribute('aria-label') || element?.textContent?.trim() || null

/** A filter makes the screen anew: whoever works by keyboard stays where they were. The frame needs `ref="frame"`. */
export function useKeptFocus() {
  const frame = useTemplateRef<HTMLElement>('frame')
  const keepFocus = () => (pressed = getName(document.activeElement))
  onMounted(async () => {
    const name = pressed
    pressed = null
    if (!name) return
    await nextTick()
    const controls = frame.value?.querySelectorAll<HTMLElement>('button, input, select') ?? []
    ;[...controls].find((control) => getName(control) === name)?.focus({ preventScroll: true })
  })
  return keepFocus
}
