import { getCurrentInstance, onBeforeUnmount, ref } from 'vue'

/**
 * Whether the page is being printed, for lists that draw only what is in view. They change within the event: Firefox takes
 * the page as it is right after it.
 */
export function usePrinting() {
  const isPrinting = ref(false)
  const component = getCurrentInstance()!
  const changes = [['beforeprint', true] as const, ['afterprint', false] as const].map(([event, isBegun]) => {
    const change = () => {
      isPrinting.value = isBegun
      component.update()
    }
    addEventListener(event, change)
    return () => removeEventListener(event, change)
  })
  onBeforeUnmount(() => changes.forEach((stop) => stop()))
  return isPrinting
}
