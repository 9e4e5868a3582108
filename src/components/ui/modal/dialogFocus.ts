import { watch, type ShallowRef } from 'vue'

const reachable =
  'a[href], button:enabled, input:enabled:not([type="radio"]:not(:checked)), select:enabled, textarea:enabled, summary, ' +
  'iframe, [contenteditable="true"], [tabindex], emoji-picker'

/** The dialogs that hold the focus, the top one last. */
const holders: HTMLElement[] = []

/** Where Tab stops, also within elements that keep their content to themselves. */
const getStops = (root: ParentNode): HTMLElement[] =>
  [...root.querySelectorAll<HTMLElement>(reachable)]
    .flatMap((each) => (each.shadowRoot ? getStops(each.shadowRoot) : each))
    .filter((each) => each.tabIndex >= 0 && each.getClientRects().length)

function keepInside(event: KeyboardEvent) {
  const box = holders.at(-1)
  if (event.key !== 'Tab' || event.defaultPrevented || !box) return
  const focused = document.activeElement
  const isLost = !focused || focused === document.body
  // A list that the dialog has opened beside itself looks after its own keys.
  if (!isLost && !box.contains(focused)) return
  const stops = getStops(box)
  const [edge, opposite] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]]
  const isAtEdge = (focused?.shadowRoot?.activeElement ?? focused) === edge
  const isBeforeAll = focused === box && (event.shiftKey || !edge)
  if (!isLost && !isAtEdge && !isBeforeAll) return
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
      // What scrolls does so by keyboard at once.
      const find = (selector: string) => element.querySelector<HTMLElement>(selector)
      const first = find('[autofocus]') ?? find('.scrollable[tabindex]') ?? element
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
