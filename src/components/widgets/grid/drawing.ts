import { onScopeDispose, ref, watch, type Ref } from 'vue'
import { comesIntoView } from '@/components/ui/display/comesIntoView'
import { whenIdle } from '@/core/later'

const first = 6
const step = 3

/**
 * How many of the widgets are drawn: what fills the screen at once, the rest below it while the browser has time. Where
 * something marks their end, each one waits until that comes into view: what stands beside them comes first, and the
 * server is asked only for what somebody sees.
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
      drawn.value += end ? 1 : step
    }
    isBusy = false
  }
  watch(getCount, drawMore, { immediate: true })
  return drawn
}
