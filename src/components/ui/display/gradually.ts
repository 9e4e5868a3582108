import { computed, ref } from 'vue'
import { whenPainted } from '@/core/later'

/** How many fields or rows fill a screen. */
const step = 12

/**
 * The first entries of a long form or list are drawn at once, and the others a few at a time, so that each press is answered
 * meanwhile. What only those need who come near it is for `GradualList`.
 */
export function drawGradually<Entry>(getEntries: () => Entry[]) {
  const count = ref(step)
  async function drawOthers() {
    for (; count.value < getEntries().length; count.value += step) await whenPainted()
    count.value = Infinity
  }
  void drawOthers()
  return computed(() => getEntries().slice(0, count.value))
}
