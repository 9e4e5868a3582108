import { watch, type ShallowRef } from 'vue'

const reachable =
  'a[href], button:enabled, input:enabled:not([type="radio"]:not(:checked)), select:enabled, textarea:enabled, summary, ' +
  'iframe, [contenteditable="true"], [tabindex]:not([tabindex="-1"])'

/** The dialogs that hold the focus, the top one last. */
const holders: HTMLElement[] = []

function keepInside(event: KeyboardEvent) {
  const box = holders.at(-1)
  if (event.key !== 'Tab' || event.defaultPrevented || !box) return
  const focused = document.activeElement
  const isLost = !focused || focused === document.body
  // A list or calendar that the dialog has opened beside itself looks after its own keys.
  if (!isLost && !box.contains(focused)) return
  const stops = [...box.querySelectorAll<HTMLElement>(reachable)].filter((each) => each.getClientRects().length)
  const [edge, opposite] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]]
  if (!isLost && focused !== edge && !(focused === box && (event.shiftKey || !edge))) return
  event.preventDefault()
  ;(opposite ?? box).focus()
}

/** Takes the focus into a dialog while it is drawn, keeps Tab inside, and gives the focus back where it was. */
export function useDialogFocus(box: Readonly<ShallowRef<HTMLElement | null>>, holdsFocus: () => boolean = () => true) {
  watch(
    () => (holdsFocus() ? box.value : null),
    (element, _, onCleanup) => {
      if (!element) return
      const before = document.activeElement as HTMLElement | null
      if (!holders.length) addEventListener('keydown', keepInside)
      holders.push(element)
      const first = element.querySelector<HTMLElement>('[autofocus]') ?? element
      first.focus({ preventScroll: true })

      onCleanup(() => {
        holders.splice(holders.indexOf(element), 1)
        if (!holders.length) removeEventListener('keydown', keepInside)
        const focused = document.activeElement
        if (focused && focused !== document.body && !element.contains(focused)) return
        const next = before?.isConnected && before !== document.body ? before : holders.at(-1)
        next?.focus({ preventScroll: true })
      })
    },
    { flush: 'post' },
  )
}
