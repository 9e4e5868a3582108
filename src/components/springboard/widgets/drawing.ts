import { onScopeDispose, ref, watch, type Ref } from 'vue'
import { whenIdle } from '@/core/later'

const first = 6
const step = 3

const comesIntoView = (element: Element) =>
  new Promise<void>((resolve) => {
    const observer = new IntersectionObserver((entries) => {
      if (!entries.some(({ isIntersecting }) => isIntersecting)) return
      observer.disconnect()
      resolve()
    })
    observer.observe(element)
  })

/**
 * How many of the widgets are drawn: what fills the screen at once, the rest below it while the browser has time. Where
 * something marks their end, each step waits until that comes into view: what stands beside them comes first.
 */
export function useDrawing(getCount: () => number, end?: Readonly<Ref<Element | null>>) {
  const drawn = ref(end ? 0 : first)
  let isGone = false
  let isBusy = false
  onScopeDispose(() => (isGone = true))

  async function drawMore() {
    if (isBusy) return
    isBusy = true
    while (!isGone && drawn.value < getCount()) {
      await whenIdle(100)
      if (end?.value) await comesIntoView(end.value)
      drawn.value += step
    }
    isBusy = false
  }
  watch(getCount, drawMore, { immediate: true })
  return drawn
}
