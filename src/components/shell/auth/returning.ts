import { getEntryId, getShownEntryId, isReload, isReturn } from '@/core/router/history'
import { isSilent } from '@/core/router/moves'
import { router } from '@/core/router/router'
import { getControlName } from '@/core/shell/controlName'

/** How a page was left. */
interface Left {
  /** How far each of its areas was scrolled. */
  scrolled: number[]
  focused: { tag: string; name: string } | null
}

const capacity = 30
const pages = new Map<string, Left>()
/** The page that one is coming back to. */
let goal: Left | null = null
let stop = () => {}

const getContent = () => document.querySelector('#content')
const getAreas = (content: Element) => [content, ...content.querySelectorAll('.scrollable')]

function note(content: Element) {
  const { activeElement } = document
  const name = activeElement !== content && content.contains(activeElement) ? getControlName(activeElement) : null
  const id = getShownEntryId()
  pages.delete(id)
  pages.set(id, {
    scrolled: getAreas(content).map(({ scrollTop }) => scrollTop),
    focused: name ? { tag: activeElement!.tagName, name } : null,
  })
  if (pages.size > capacity) pages.delete(pages.keys().next().value!)
}

// The page that is left still shows: the next one comes at priority 0.
router.transitionService.onSuccess(
  {},
  (transition) => {
    const content = getContent()
    if (!content || isSilent(transition)) return
    stop()
    note(content)
    goal = isReturn(transition) || isReload(transition) ? (pages.get(getEntryId()) ?? null) : null
  },
  { priority: 9500 },
)

const inputs = ['wheel', 'pointerdown', 'keydown', 'touchstart']

/**
 * Whoever comes back finds the page where it was, and the keyboard where they left it. It waits for what loads, until
 * they do something themselves.
 */
export function returnToPlace(content: HTMLElement | null) {
  if (!content || !goal) return
  const { scrolled, focused } = goal
  // Some screens find their place by themselves.
  const left = new Set(getAreas(content).flatMap((area, index) => (area.scrollTop ? index : [])))
  let isFocused = !focused
  goal = null

  function look() {
    const areas = getAreas(content!)
    for (const [index, place] of scrolled.entries()) {
      const area = areas[index]
      if (!place || !area || left.has(index)) continue
      area.scrollTop = place
      if (area.scrollTop >= place - 1) left.add(index)
    }
    if (!isFocused && [document.body, content].includes(document.activeElement as HTMLElement)) {
      const controls = content!.querySelectorAll<HTMLElement>(focused!.tag)
      const control = [...controls].find((each) => getControlName(each) === focused!.name)
      control?.focus({ preventScroll: true })
      isFocused = Boolean(control)
    }
    if (isFocused && scrolled.every((place, index) => !place || left.has(index))) stop()
  }

  const observer = new MutationObserver(look)
  stop = () => {
    observer.disconnect()
    for (const name of inputs) removeEventListener(name, stop, true)
  }
  for (const name of inputs) addEventListener(name, stop, { capture: true, passive: true })
  observer.observe(content, { childList: true, subtree: true })
  look()
}
