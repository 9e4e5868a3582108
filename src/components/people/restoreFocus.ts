import { onMounted, useTemplateRef } from 'vue'
import { useFilterPlace } from '@/components/ui/controls/filterPlace'

/**
 * Each filter creates the screen again. This scrolls the list to its top, and gives the focus back to the control that
 * was used. The frame needs `ref="frame"`.
 */
export function useRestoredFocus() {
  const frame = useTemplateRef<HTMLElement>('frame')
  onMounted(() => frame.value?.closest('.scrollable')?.scrollTo(0, 0))
  return useFilterPlace('people', frame).keep
}
