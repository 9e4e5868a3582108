import { nextTick, onBeforeUnmount, onMounted, shallowRef, type Ref } from 'vue'
import { later } from '@/core/later'
import { getControlName } from '@/core/shell/controlName'
import { Top } from '@/core/shell/top'
import { ofPerson, watchPerson } from '@/core/user/person'
import { Viewport } from '@/core/viewport'

interface Place {
  /** The record or list that is filtered. */
  of: string
  /** Which of the controls of that name has the focus. */
  name: string | null
  index: number
  /** What is typed there, if it is a picker whose list is open. */
  typed: string | null
  ticked: unknown
}
const last = ofPerson({ place: null as Place | null })

const getAlike = (frame: HTMLElement, name: string | null) =>
  [...frame.querySelectorAll<HTMLElement>('button, input, select')].filter((each) => getControlName(each) === name)

function readPlace(of: string, frame: HTMLElement | null, ticked: unknown): Place | null {
  const control = document.activeElement as HTMLElement | null
  if (!control || !frame?.contains(control)) return null
  const typed = control instanceof HTMLInputElement && control.ariaExpanded === 'true' ? control.value : null
  // On a phone, the keyboard of a field would cover what was found.
  const opensKeyboard = Viewport.is('xs') && control.matches('input:not([type=checkbox], [type=radio])')
  if (opensKeyboard && typed === null) return null
  const name = getControlName(control)
  return { of, name, index: getAlike(frame, name).indexOf(control), typed, ticked }
}

function restore(frame: HTMLElement | null, { name, index, typed }: Place) {
  const control = frame && getAlike(frame, name)[index]
  control?.focus({ preventScroll: true })
  if (typed === null || !(control instanceof HTMLInputElement)) return
  control.value = typed
  control.dispatchEvent(new Event('input', { bubbles: true }))
}

/**
 * Filters come anew with each choice, like the rest of their screen. Somebody goes on where they are by then: perhaps in
 * the next control, whose list is open, with something typed or ticked. `keep` is called at each choice.
 * `of` names what is filtered; `ticked` holds what is chosen in a list that is still open.
 */
export function useFilterPlace<Ticked>(of: string, frame: Readonly<Ref<HTMLElement | null>>) {
  const place = last.place?.of === of ? last.place : null
  last.place = null
  const ticked = shallowRef((place?.ticked ?? null) as Ticked | null)
  const isSamePerson = watchPerson()
  let hasChosen = false
  onMounted(async () => {
    await nextTick()
    if (place) restore(frame.value, place)
  })
  onBeforeUnmount(() => {
    if (hasChosen && isSamePerson()) last.place = readPlace(of, frame.value, ticked.value)
    ticked.value = null // the list closes with its field, and not by somebody's hand
  })
  return { ticked, keep: () => void (hasChosen = true) }
}

/** How far down the next screen begins. It is there at once. */
let scrolled = 0
/**
 * Whoever has scrolled on from the filters to what they leave stays there, or at its beginning if they were further on.
 * The returned function is called at each choice.
 */
export function useFilterScroll(frame: Readonly<Ref<HTMLElement | null>>) {
  const getArea = () => frame.value?.closest('.scrollable')
  let hasChosen = false
  onMounted(() => {
    const area = getArea()
    if (area && scrolled) Top.scrollFor(area, scrolled)
  })
  onBeforeUnmount(() => {
    const area = hasChosen && getArea()
    if (!area) return
    const end = frame.value!.getBoundingClientRect().bottom - area.getBoundingClientRect().top
    scrolled = area.scrollTop + Math.min(end, 0)
    later(() => (scrolled = 0), 500)
  })
  return () => void (hasChosen = true)
}
