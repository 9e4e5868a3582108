import { onBeforeUnmount, onMounted, type Ref } from 'vue'

const gap = 4
const margin = 8

/** The part of the screen that an on-screen keyboard leaves. */
function getVisibleArea() {
  const { offsetTop: top = 0, height = innerHeight } = window.visualViewport ?? {}
  return { top: top + margin, bottom: top + height - margin }
}

/** Under its anchor, or above it where there is more room. */
function place(anchor: HTMLElement, popup: HTMLElement) {
  const { top, bottom, left, width } = anchor.getBoundingClientRect()
  const area = getVisibleArea()
  const below = area.bottom - bottom - gap
  const above = top - area.top - gap
  popup.style.maxHeight = ''
  popup.style.minWidth = `${width}px`
  const { offsetHeight: wanted, offsetWidth } = popup
  const isBelow = wanted <= below || below >= above
  const height = Math.min(wanted, Math.max(isBelow ? below : above, 80))
  popup.style.maxHeight = `${height}px`
  popup.style.top = `${isBelow ? bottom + gap : top - gap - height}px`
  popup.style.left = `${Math.max(margin, Math.min(left, innerWidth - margin - offsetWidth))}px`
}

/** Keeps an element with `popover="manual"` beside its anchor and above everything, dialogs included. */
export function usePopup(getAnchor: () => HTMLElement, popup: Readonly<Ref<HTMLElement | null>>) {
  const listening = new AbortController()
  const { signal } = listening
  const update = () => popup.value && place(getAnchor(), popup.value)
  const resize = new ResizeObserver(update)

  onMounted(() => {
    const element = popup.value!
    element.showPopover?.()
    update()
    resize.observe(getAnchor())
    resize.observe(element)
    addEventListener('scroll', ({ target }) => element.contains(target as Node) || update(), { signal, capture: true })
    addEventListener('resize', update, { signal })
    window.visualViewport?.addEventListener('resize', update, { signal })
  })
  onBeforeUnmount(() => {
    listening.abort()
    resize.disconnect()
  })
}
