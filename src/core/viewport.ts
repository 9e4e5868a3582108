import { ref, type Ref } from 'vue'

const queries: Record<string, string> = {
  xs: '(max-width: 599px)',
  'gt-xs': '(min-width: 600px)',
  sm: '(min-width: 600px) and (max-width: 959px)',
  'gt-sm': '(min-width: 960px)',
  md: '(min-width: 960px) and (max-width: 1279px)',
  'gt-md': '(min-width: 1280px)',
  lg: '(min-width: 1280px) and (max-width: 1919px)',
  'gt-lg': '(min-width: 1920px)',
  xl: '(min-width: 1920px)',
}

class ViewportService {
  private matches = new Map<string, Ref<boolean>>()

  /** Whether the screen matches a named width, or any media query. Each is evaluated once, then watched. */
  is(name: string) {
    const query = queries[name] ?? name
    let matches = this.matches.get(query)
    if (!matches) {
      const list = matchMedia(query)
      matches = ref(list.matches)
      this.matches.set(query, matches)
      const current = matches
      list.addEventListener('change', (event) => (current.value = event.matches))
    }
    return matches.value
  }
}

export const Viewport = new ViewportService()

/** How a page moves by itself: at once for who has asked for less motion. */
export const getScrolling = (): ScrollBehavior =>
  Viewport.is('(prefers-reduced-motion: reduce)') ? 'instant' : 'smooth'

/** Unless somebody moves by keyboard, what takes the focus by itself gets no ring. Whoever types a text doesn't move. */
const noteKey = ({ key }: KeyboardEvent) => {
  if (/^(Tab|Arrow)/.test(key)) document.documentElement.setAttribute('data-keyed', '')
}
addEventListener('keydown', noteKey)
addEventListener('keyup', noteKey) // who comes from the browser's own buttons
addEventListener('pointerdown', () => document.documentElement.removeAttribute('data-keyed'))

/**
 * Whoever moves by keyboard sees all of where they are, also the words of a box to tick. Browsers leave alone what lies
 * partly beyond a side.
 */
addEventListener('keyup', ({ key, target }) => {
  if (key !== 'Tab' || !(target instanceof Element)) return
  const shown = target.closest('label') ?? target
  shown.scrollIntoView?.({ block: 'nearest', inline: 'nearest' })
})
