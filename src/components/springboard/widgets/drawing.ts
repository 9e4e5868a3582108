import { onScopeDispose, ref, watch } from 'vue'
import { whenIdle } from '@/core/later'

const first = 6
const step = 3

/** How many of the widgets are drawn: what fills the screen at once, the rest below it while the browser has time. */
export function useDrawing(getCount: () => number) {
  const drawn = ref(first)
  let isGone = false
  let isBusy = false
  onScopeDispose(() => (isGone = true))

  async function drawMore() {
    if (isBusy) return
    isBusy = true
    while (!isGone && drawn.value < getCount()) {
      await whenIdle(100)
      drawn.value += step
    }
    isBusy = false
  }
  watch(getCount, drawMore, { immediate: true })
  return drawn
}
