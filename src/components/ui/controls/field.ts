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

/** Leads to a date that somebody has typed and its field can't read. Returns whether there is any. */
export function showUnread(form: ParentNode | null = document) {
  const field = form?.querySelector<HTMLElement>('[data-unread]')
  field?.focus()
  return Boolean(field)
}
