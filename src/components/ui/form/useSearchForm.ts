import { onMounted, onScopeDispose, reactive, useTemplateRef, watch, type Reactive } from 'vue'
import { later } from '@/core/later'
import { Viewport } from '@/core/viewport'

interface Left {
  name: string
  form: object
  /** The address that it belongs to. */
  place: string
  /** Where the cursor was, if the field had the focus. */
  cursor: number | null
}
/** Spaces around the words make no other search. */
const write = (form: object) =>
  JSON.stringify(form, (_name, value: unknown) => (typeof value === 'string' ? value.trim() : value))

/** Of the page: what a screen leaves to the one that takes its place right after it. */
let left: Left | null = null

/**
 * The form of a search that stands in the address: `read` says how. Back, forward and links fill it. What is typed on
 * after `press`, while the results open, stays, also when they make the screen anew: the field has `ref="words"` then,
 * and keeps the focus.
 */
export function useSearchForm<Form extends object>(name: string, read: () => Form) {
  const field = useTemplateRef<HTMLInputElement>('words')
  const toPlace = () => write(read())
  let place = toPlace()
  const before = left?.name === name && left.place === place ? left : null
  const form = reactive(before ? (before.form as Form) : read())

  watch(toPlace, (current) => {
    if (current !== place) Object.assign(form, read())
    place = current
  })
  onMounted(() => {
    if (before?.cursor == null) return
    field.value?.focus({ preventScroll: true })
    field.value?.setSelectionRange(before.cursor, before.cursor)
  })
  onScopeDispose(() => {
    const hasFocus = field.value && field.value === document.activeElement
    // On a phone, its keyboard would cover what was found.
    const isNeeded = hasFocus && (!Viewport.is('xs') || write(form) !== place)
    left = { name, form, place, cursor: isNeeded ? field.value!.selectionStart : null }
    later(() => (left = null))
  })

  /** Returns the form as it is sent: it is typed on in meanwhile. */
  function press(): Form {
    place = write(form)
    return JSON.parse(place) as Form
  }
  return { form: form as Reactive<Form>, press }
}
