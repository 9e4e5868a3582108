import { onBeforeUnmount, onMounted, type Ref } from 'vue'
import { later, whenPainted } from '@/core/later'
import { watchPage } from '@/core/router/currentPage'
import { Top } from '@/core/shell/top'

/** The bars of a phone lie over the edges of what scrolls. */
const margin = 64
const acts = ['wheel', 'pointerdown', 'keydown']

type FindPart = (box: HTMLElement) => Element | null

interface Surroundings {
  /** Stands above the part, and stays in sight with it. */
  start?: Element
  /** Comes first where those two leave no room for it. */
  line?: Element
  /** Called before anything moves. */
  prepare?: () => void
}

/** Scrolls a part of `frame` into sight, or as much of it as fits, from its top. */
export function showPart(
  part: Element,
  frame = part.closest('.scrollable')!,
  { start = part, line, prepare }: Surroundings = {},
) {
  const area = frame.getBoundingClientRect()
  const { top } = start.getBoundingClientRect()
  const { bottom } = part.getBoundingClientRect()
  const above = top - area.top - margin
  const below = bottom - area.bottom + margin
  const hidden = line ? line.getBoundingClientRect().bottom - area.bottom : -Infinity
  const way = Math.max(below > 0 ? Math.min(below, above) : Math.min(above, 0), hidden)
  if (!way) return
  prepare?.()
  Top.scrollFor(frame, frame.scrollTop + way)
}

/**
 * Scrolls a part of `box` into sight, and keeps it there while what stands above still loads, until somebody does something
 * in the area that scrolls. Everything around that area stays where it is. `begin` does so anew.
 */
function holdInSight(box: HTMLElement, findPart: FindPart) {
  const frame = box.closest('.scrollable')
  let isOver = false

  function show() {
    const part = isOver || !frame?.contains(box) ? null : findPart(box) // its page may have gone
    if (part) showPart(part, frame!)
  }

  const layout = new ResizeObserver(show)
  layout.observe(box)
  const rest = () => (isOver = true)
  for (const act of acts) frame?.addEventListener(act, rest, { passive: true })
  return {
    begin() {
      isOver = false
      show()
    },
    end() {
      layout.disconnect()
      for (const act of acts) frame?.removeEventListener(act, rest)
    },
  }
}

/** What comes later than this is no part of the page that opens, and moves nothing. */
const longestOpening = 10_000

/** The same on the page that has just opened. */
export async function showOnPage(findPart: FindPart) {
  const isHere = watchPage() // the next one may show in the same element
  await whenPainted()
  const page = document.querySelector<HTMLElement>('#content > :last-child')
  if (!page) return
  const held = holdInSight(page, () => (isHere() ? findPart(page) : null))
  later(held.end, longestOpening)
  return held
}

/** The same for a component, as long as it shows. Returns what begins anew. */
export function keepInSight(box: Readonly<Ref<HTMLElement | null>>, findPart: FindPart) {
  let held: ReturnType<typeof holdInSight> | undefined
  onMounted(() => {
    held = holdInSight(box.value!, findPart)
    onBeforeUnmount(held.end)
  })
  return () => held?.begin()
}
