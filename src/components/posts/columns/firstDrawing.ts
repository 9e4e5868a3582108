import { ref } from 'vue'
import { firstScreen } from '@/core/firstScreen'
import { whenIdle } from '@/core/later'

/** Of the page. The posts come first; what stands beside them has its place kept. */
export const isFirstScreenDrawn = ref(false)
firstScreen.then(() => whenIdle(500)).then(() => (isFirstScreenDrawn.value = true))
