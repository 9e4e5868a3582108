/**
 * Controls of forms, which `/gallery.html` shows in their states: `Picker` for records, `TreePicker` for those within
 * others, `SelectField` and `Choices` for a few values, `SortableList` for an order.
 *
 * - A button that can't work yet: `v-ready` (`./ready`) leads to what is missing, which the form says once
 *   (`components/ui/form/useFaults`), and waits for names that are still looked up. `:disabled` is for what will never work
 *   here.
 * - Something native whose change may be refused: `v-stored` (`./stored`).
 * - A form without a `submit` of its own asks `showUnread` whether somebody has typed what its field can't read. So does
 *   whatever folds a part of a form away: there nobody would see why it isn't sent.
 * - After a refusal, `showFirstFault()` (`./firstFault`) leads to the first field with an `error`, or to a text with
 *   `data-refusal`.
 * - Between `useId()` and a number stands `_`: Vue's own ids end in `-` and a number.
 * - What opens beside a control has the class `popup`, and `usePopup` (`./popup`) keeps it in place.
 * - One of many buttons with the same label names its record: `subject` on `IconButton`, and on the question that
 *   follows.
 */
import { onBeforeUnmount, onMounted, type ShallowRef } from 'vue'
import { announce } from '@/core/alert/announce'
import { later, wait } from '@/core/later'
import { punctuate } from '@/core/translations/punctuation'

/** What every form control takes beside its value. */
export interface FieldProps {
  /** Names the control, also where it is hidden. */
  label: string
  isLabelHidden?: boolean
  hint?: string
  /** What is wrong with the value; shown instead of the hint. */
  error?: string
  required?: boolean
}

/** Of the page: the control that somebody has left last. */
let left: EventTarget | null = null
addEventListener('focusout', ({ target }) => (left = target))

/** Whoever has gone on from a field hears what is wrong with it. Somebody in the field hears it there. */
export const tellFault = (field: Element, { label, error }: FieldProps) =>
  later(() => {
    const isLeft = field.contains(left as Node | null) && !field.contains(document.activeElement)
    if (isLeft && error) announce(punctuate(label, ':', error))
  })

/** Whether its form will send what the field holds. A filter acts at once, and a sample is there to be tried. */
export const isSent = (field?: Element | null) =>
  Boolean(field?.closest('form, [data-form]')) && !field!.closest('[data-sample], [data-at-once]')

/**
 * A press that sends a form waits for the names in it that are still looked up (`Picker`). Returns whether there are any.
 */
export function pressOnceKnown(button: HTMLElement | null, form: ParentNode | null) {
  const isAwaited = () => Boolean(form?.querySelector('[data-awaited]'))
  if (!button || !isAwaited()) return false
  const isThere = () => button.matches('body :not([inert] *)') // somebody may close its dialog
  async function press() {
    button!.ariaBusy = 'true'
    while (isThere() && isAwaited()) await wait(50)
    button!.ariaBusy = null
    if (isThere()) button!.click()
  }
  if (button.ariaBusy !== 'true') void press()
  return true
}

/** Nothing is sent while a field holds what it can't read: its form leads there. */
export function holdUnread(input: Readonly<ShallowRef<HTMLElement | null>>, isUnread: () => boolean) {
  const holdBack = (event: SubmitEvent) => {
    if (!isUnread() || !isSent(input.value)) return
    event.preventDefault()
    event.stopImmediatePropagation()
    if (!pressOnceKnown(event.submitter, form)) input.value?.focus()
  }
  let form: HTMLFormElement | null = null
  onMounted(() => {
    form = input.value!.closest('form')
    form?.addEventListener('submit', holdBack, true)
  })
  onBeforeUnmount(() => form?.removeEventListener('submit', holdBack, true))
}

/**
 * Leads to what somebody has typed and its field can't read, such as a date. Returns whether there is any. What lies beneath
 * a dialog, as the filters of a table do, holds back nothing in it.
 */
export function showUnread(form: ParentNode | null = document) {
  const fields = [...(form?.querySelectorAll<HTMLElement>('[data-unread]:not(:placeholder-shown)') ?? [])]
  const field = fields.find((each) => !each.closest('[inert]'))
  field?.focus()
  return Boolean(field)
}
