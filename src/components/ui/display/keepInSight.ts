import { onBeforeUnmount, onMounted, type Ref } from 'vue'

/** The bars of a phone lie over the edges of what scrolls. */
const margin = 64
const acts = ['wheel', 'pointerdown', 'keydown']

/**
 * Scrolls a part of `box` into sight, and keeps it there while what stands above still loads, until somebody does something
 * in the area that scrolls. Everything around that area stays where it is. Returns what begins anew.
 */
export function keepInSight(box: Readonly<Ref<HTMLElement | null>>, findPart: (box: HTMLElement) => Element | null) {
  let isOver = false

  function show() {
    const frame = box.value?.closest('.scrollable')
    const part = isOver || !frame ? null : findPart(box.value!)
    if (!part) return
    const area = frame!.getBoundingClientRect()
    const { top, bottom } = part.getBoundingClientRect()
    const above = top - area.top - margin
    const below = bottom - area.bottom + margin
    if (above < 0 || below > 0) frame!.scrollTop += below > 0 ? Math.min(below, above) : above
  }

  const layout = new ResizeObserver(show)
  const stop = () => (isOver = true)
  onMounted(() => {
    layout.observe(box.value!)
    const frame = box.value!.closest('.scrollable')
    for (const act of acts) frame?.addEventListener(act, stop, { passive: true })
    onBeforeUnmount(() => {
      layout.disconnect()
      for (const act of acts) frame?.removeEventListener(act, stop)
    })
  })

  return () => {
    isOver = false
    show()
  }
}
