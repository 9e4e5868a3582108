import { onMounted, onUpdated, type ShallowRef } from 'vue'

/** On a phone not all links of a bar fit: the current one is in sight. The bar must be positioned. */
export function revealCurrent(bar: Readonly<ShallowRef<HTMLElement | null>>) {
  function reveal() {
    const current = bar.value?.querySelector<HTMLElement>('[aria-current]')
    if (current) bar.value!.scrollLeft = current.offsetLeft + current.offsetWidth - bar.value!.clientWidth
  }
  onMounted(reveal)
  onUpdated(reveal)
}
