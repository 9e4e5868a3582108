import { computed, ref } from 'vue'
import { whenPainted } from '@/core/later'

/** How many fields fill a screen. */
const step = 16

/** The first fields of a long form are drawn at once, and the others a few at a time, so that keys are answered meanwhile. */
export function drawGradually<Field>(getFields: () => Field[]) {
  const count = ref(step)
  async function drawOthers() {
    for (; count.value < getFields().length; count.value += step) await whenPainted()
    count.value = Infinity
  }
  void drawOthers()
  return computed(() => getFields().slice(0, count.value))
}
