/*
 * Builds two Vue directives on one loader: each draws a reduced address first, then the full one
 * once a detached image has loaded it. They differ only in the draw function, which sets `src` or
 * the background image.
 */
import type { ObjectDirective } from 'vue'

type Draw<Shown extends HTMLElement> = (element: Shown, address: string) => void

/** Shows the small image at once, and the full one as soon as it is loaded. */
function showInSteps<Shown extends HTMLElement>(draw: Draw<Shown>): ObjectDirective<Shown, string | null | undefined> {
  const wanted = new WeakMap<Shown, string>()

  function show(element: Shown, address: string) {
    const small = address.replace('isFull=true', 'isFull=false')
    wanted.set(element, address)
    draw(element, small)
    if (small === address) return
    const full = new Image()
    // The element may have been given another address meanwhile; comparing with its latest one
    // keeps a slow older load from overwriting it.
    full.onload = () => wanted.get(element) === address && draw(element, address)
    full.src = address
  }

  return {
    beforeMount: (element, { value }) => void (value && show(element, value)),
    updated: (element, { value, oldValue }) => void (value && value !== oldValue && show(element, value)),
  }
}

export const vSrcImageLoading = showInSteps<HTMLImageElement>((image, address) => (image.src = address))
export const vBgImageLoading = showInSteps<HTMLElement>(
  (element, address) => (element.style.backgroundImage = `url(${JSON.stringify(address)})`),
)
