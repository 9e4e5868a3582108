import { onMounted, onUpdated, type ShallowRef } from 'vue'
import { showCurrent } from '@/components/ui/controls/showCurrent'

/** On a phone not all links of a bar fit: the current one is in sight. The bar must be positioned. */
export function revealCurrent(bar: Readonly<ShallowRef<HTMLElement | null>>) {
  const reveal = () => showCurrent(bar.value)
  onMounted(reveal)
  onUpdated(reveal)
}
