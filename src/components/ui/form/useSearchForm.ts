import { onMounted, onScopeDispose, reactive, useTemplateRef, watch, type Reactive } from 'vue'
import { later } from '@/core/later'
import { Viewport } from '@/core/viewport'

interface Left {
  name: string
  form: object
  /** What the address says of it. */
  address: string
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
  const writeAddress = () => write(read())
  let address = writeAddress()
  const before = left?.name === name && left.address === address ? left : null
  const form = reactive(before ? (before.form as Form) : read())

  watch(writeAddress, (current) => {
    if (current !== address) Object.assign(form, read())
    address = current
  })
  onMounted(() => {
    if (before?.cursor == null) return
    field.value?.focus({ preventScroll: true })
    field.value?.setSelectionRange(before.cursor, before.cursor)
  })
  onScopeDispose(() => {
    const hasFocus = field.value && field.value === document.activeElement
    // On a phone, its keyboard would cover what was found.
    const isNeeded = hasFocus && (!Viewport.is('xs') || write(form) !== address)
    left = { name, form, address, cursor: isNeeded ? field.value!.selectionStart : null }
    later(() => (left = null))
  })

  /** Returns the form as it is sent: it is typed on in meanwhile. */
  function press(): Form {
    address = write(form)
    return JSON.parse(address) as Form
  }
  return { form: form as Reactive<Form>, press, field }
}
