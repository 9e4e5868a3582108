import { nextTick } from 'vue'

const fault = '[aria-invalid=true], [data-refusal]'
const stops = ':is(input, select, textarea, button, [contenteditable=true], [tabindex]):not(:disabled, legend)'

/** Whether one can see it and reach it; what lies beneath a dialog is inert. */
const isReachable = (element: HTMLElement) => !element.closest('[inert]') && element.getClientRects().length > 0

/** A field that stands for itself or, in a group of choices, the first one that takes the cursor. */
const findStop = (element: HTMLElement) =>
  element.matches(stops) ? element : [...element.querySelectorAll<HTMLElement>(stops)].find(isReachable)

/**
 * Brings the first field at fault into view and gives it the cursor; the field says what is wrong through its `error`.
 * What is no field has `data-refusal`: a text, or what stands around a choice (`components/ui/form/AskedFor`), whose
 * words are an alert, since the cursor in a part of it says nothing of the whole. Without a
 * form it looks through the top dialog, or the page where none is open. Returns whether there is any fault.
 */
export async function showFirstFault(form?: ParentNode | null) {
  // What was just refused isn't drawn yet.
  await nextTick()
  const itself = form instanceof HTMLElement && form.matches(fault) ? [form] : []
  const faults = [...(form ?? document).querySelectorAll<HTMLElement>(fault), ...itself]
  const first = faults.find(isReachable)
  if (!first) return false
  const element = first.closest<HTMLElement>('.field') ?? first
  findStop(first)?.focus({ preventScroll: true })
  element.scrollIntoView({ block: element.offsetHeight < innerHeight / 2 ? 'center' : 'start' })
  return true
}
