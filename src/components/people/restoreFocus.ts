import { nextTick, onMounted, useTemplateRef } from 'vue'

/** The name of what was used last, until the screen that it has remade takes the focus there again. */
let used: string | null = null

const getName = (element: Element | null) =>
  element?.getAttribute('aria-label') ||
  (element as HTMLInputElement | null)?.labels?.[0]?.textContent?.trim() ||
  element?.textContent?.trim() ||
  null

/**
 * A filter makes the list anew: it begins at its top, and whoever works by keyboard stays where they were. The frame
 * needs `ref="frame"`.
 */
export function useKeptFocus() {
  const frame = useTemplateRef<HTMLElement>('frame')
  const keepFocus = () => (used = getName(document.activeElement))
  onMounted(async () => {
    const name = used
    used = null
    frame.value?.closest('.scrollable')?.scrollTo(0, 0)
    if (!name) return
    await nextTick()
    const controls = [...(frame.value?.querySelectorAll<HTMLElement>('button, input, select') ?? [])]
    controls.find((control) => getName(control) === name)?.focus({ preventScroll: true })
  })
  return keepFocus
}
