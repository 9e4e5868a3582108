import { nextTick } from 'vue'
import { plainKey } from '@/core/plainKey'

const steps: Record<string, (index: number, count: number) => number> = {
  ArrowDown: (index, count) => (index + 1) % count,
  ArrowUp: (index, count) => (index <= 0 ? count : index) - 1,
  Home: () => 0,
  End: (_index, count) => count - 1,
}
steps.ArrowRight = steps.ArrowDown
steps.ArrowLeft = steps.ArrowUp

/** Moves the focus through a menu that is open, or that the same key has just opened. */
export async function moveByArrows(event: KeyboardEvent, root: HTMLElement, selector = 'a, button:enabled') {
  const step = steps[plainKey(event)]
  if (!step) return
  event.preventDefault()
  event.stopPropagation()
  await nextTick()
  const elements = [...root.querySelectorAll<HTMLElement>(selector)]
  elements[step(elements.indexOf(document.activeElement as HTMLElement), elements.length)]?.focus()
}
