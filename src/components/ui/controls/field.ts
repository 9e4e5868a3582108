import { announce } from '@/core/alert/announce'
import { later } from '@/core/later'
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

/** The control that somebody has left last. */
let left: EventTarget | null = null
addEventListener('focusout', ({ target }) => (left = target))

/** Whoever has gone on from a field hears what is wrong with it. Somebody in the field hears it there. */
export const tellFault = (field: Element, { label, error }: FieldProps) =>
  later(() => {
    const isLeft = field.contains(left as Node | null) && !field.contains(document.activeElement)
    if (isLeft && error) announce(punctuate(label, ':', error))
  })

/** Leads to a date that somebody has typed and its field can't read. Returns whether there is any. */
export function showUnread(form: ParentNode | null = document) {
  const field = form?.querySelector<HTMLElement>('[data-unread]')
  field?.focus()
  return Boolean(field)
}
