import { shallowRef } from 'vue'
import { keepParameters, withoutTags } from '@/core/html'
import { loadPart } from '@/core/parts'
import { isOrderly } from './orderly'

/** What sets a text in order is large. It is loaded with the first text that needs it; that text is then drawn again. */
const rest = shallowRef<Awaited<ReturnType<typeof loadRest>>>()
const loadRest = () => import('./rest')

/** To be awaited by whoever stores what they read. */
export async function loadOrder() {
  rest.value = await loadPart(loadRest)
}

/** Undefined until it is needed. Whether it is there is part of the key for cached results. */
export const getRest = () => rest.value

/**
 * For all HTML that is going to be parsed: as a browser can take it, and with all that it holds (`order`). Until the
 * rest is loaded, a text that needs it shows its words.
 */
export function untangle(stored: string) {
  const html = keepParameters(stored)
  if (isOrderly(html)) return html
  if (rest.value) return rest.value.order(html)
  loadOrder().catch(() => {})
  return withoutTags(html, ' ').replaceAll('<', '&lt;')
}
