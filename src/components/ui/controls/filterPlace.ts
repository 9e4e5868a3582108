import { nextTick, onBeforeUnmount, onMounted, shallowRef, type Ref } from 'vue'
import { getControlName } from '@/core/shell/controlName'
import { Top } from '@/core/shell/top'
import { ofPerson, watchPerson } from '@/core/user/person'
import { Viewport } from '@/core/viewport'

interface Control {
  name: string | null
  /** Which of those of that name. */
  index: number
  /** What is typed there, if it is a picker whose list is open. */
  typed: string | null
}
interface Place {
  /** The record or list that is filtered. */
  of: string
  /** Where the focus is. */
  control: Control | null
  /** How far down the screen somebody is. */
  position: number
  ticked: unknown
}
const last = ofPerson({ place: null as Place | null })

/** Whether somebody is still choosing there: the filters come anew, and stay open, also once nothing is chosen any more. */
export const isFiltering = (of: string) => last.place?.of === of

const getAlike = (frame: HTMLElement, name: string | null) =>
  [...frame.querySelectorAll<HTMLElement>('button, input, select')].filter((each) => getControlName(each) === name)

/** Whoever moves by keys and has left the filters has come from the one that they used last: the rest of the screen goes. */
function findControl(frame: HTMLElement, used: HTMLElement | null) {
  const { activeElement, documentElement } = document
  if (frame.contains(activeElement)) return activeElement as HTMLElement
  return documentElement.hasAttribute('data-keyed') ? used : null
}

function readControl(frame: HTMLElement, used: HTMLElement | null): Control | null {
  const control = findControl(frame, used)
  if (!control) return null
  const typed = control instanceof HTMLInputElement && control.ariaExpanded === 'true' ? control.value : null
  // On a phone, the keyboard of a field would cover what was found.
  const opensKeyboard = Viewport.is('xs') && control.matches('input:not([type=checkbox], [type=radio])')
  if (opensKeyboard && typed === null) return null
  const name = getControlName(control)
  return { name, index: getAlike(frame, name).indexOf(control), typed }
}

const getArea = (frame: HTMLElement) => frame.closest('.scrollable')
/** Whoever has scrolled on to what the filters leave stays there, or at its beginning if they were further on. */
function readPosition(frame: HTMLElement) {
  const area = getArea(frame)
  if (!area) return 0
  const end = frame.getBoundingClientRect().bottom - area.getBoundingClientRect().top
  return area.scrollTop + Math.min(end, 0)
}

function restore(frame: HTMLElement, { name, index, typed }: Control) {
  const control = getAlike(frame, name)[index]
  control?.focus({ preventScroll: true })
  if (typed === null || !(control instanceof HTMLInputElement)) return
  control.value = typed
  control.dispatchEvent(new Event('input', { bubbles: true }))
}

/**
 * Filters come anew with each choice, like the rest of their screen. Somebody goes on where they are by then: perhaps in
 * the next control, whose list is open, with something typed or ticked. `keep` is called at each choice.
 * `of` names what is filtered; `ticked` holds what is chosen in a list that is still open. With `staysAtTop`, the new screen
 * begins at its top.
 */
export function useFilterPlace<Ticked>(
  of: string,
  frame: Readonly<Ref<HTMLElement | null>>,
  { staysAtTop = false } = {},
) {
  const place = last.place?.of === of ? last.place : null
  last.place = null
  const ticked = shallowRef((place?.ticked ?? null) as Ticked | null)
  const isSamePerson = watchPerson()
  let hasChosen = false
  let used: HTMLElement | null = null
  onMounted(async () => {
    const element = frame.value
    element?.addEventListener('focusin', ({ target }) => (used = target as HTMLElement))
    if (!place || !element) return
    const area = getArea(element)
    if (area) Top.scrollFor(area, staysAtTop ? 0 : place.position)
    await nextTick()
    if (place.control) restore(element, place.control)
  })
  onBeforeUnmount(() => {
    const element = frame.value
    if (hasChosen && element && isSamePerson())
      last.place = { of, control: readControl(element, used), position: readPosition(element), ticked: ticked.value }
    ticked.value = null // the list closes with its field, and not by somebody's hand
  })
  return { ticked, keep: () => void (hasChosen = true) }
}
