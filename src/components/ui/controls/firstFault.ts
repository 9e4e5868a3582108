import { nextTick } from 'vue'

const fault = '[aria-invalid=true], [data-refusal], input:invalid'
/** Groups of choices and lists of files can't have the first one. */
const required = '[aria-required=true], [data-required=true]'
const stops = 'input, select, textarea, button, [contenteditable=true], [tabindex]'
const choices = 'input:is([type=checkbox], [type=radio])'

/** Whether one can see it and reach it; what lies beneath a dialog is inert. */
const isReachable = (element: HTMLElement) => !element.closest('[inert]') && element.getClientRects().length > 0

/** A field that stands for itself or, in a group of choices, the first one that takes the cursor. */
const findStop = (element: HTMLElement) =>
  [element, ...element.querySelectorAll<HTMLElement>(stops)].find(
    (each) => each.matches(stops) && !each.matches(':disabled, [type=hidden]') && isReachable(each),
  )

/** Asked for, and not there; a text with formats has no value of its own. */
function isMissing(field: HTMLElement) {
  // The choice of nothing has a text, which would count as its value.
  if (field instanceof HTMLSelectElement) return !field.selectedOptions[0]?.getAttribute('value')
  if (field.matches(choices)) return !field.matches(':checked')
  if (field.matches('[data-required]')) return !field.querySelector(':checked, li')
  return !(('value' in field ? field.value : field.textContent) as string).trim()
}

/**
 * Brings the first field at fault into view and gives it the cursor; the field says what is wrong through its `error`. A
 * refusal that no field stands for is a text with `data-refusal`. A form that only says that something is missing leads to
 * the first required field without an answer. Without a form it looks through the top dialog, or
 * the page where none is open. Returns whether there is any fault.
 */
export async function showFirstFault(form: ParentNode | null = document) {
  // What was just refused isn't drawn yet.
  await nextTick()
  const find = (selector: string) =>
    [...(form ?? document).querySelectorAll<HTMLElement>(selector)].filter((each) => isReachable(each))
  const first = find(fault)[0] ?? find(required).find(isMissing)
  if (!first) return false
  const place = first.closest<HTMLElement>('.field') ?? first
  findStop(first)?.focus({ preventScroll: true })
  place.scrollIntoView({ block: place.offsetHeight < innerHeight / 2 ? 'center' : 'start' })
  return true
}

/**
 * Leads to what a form still lacks before it can be sent: to the first fault, or else the first field without an answer,
 * or the button that chooses a file.
 */
export async function showMissing(form: ParentNode | null = document) {
  if (!form || (await showFirstFault(form))) return
  const all = [...form.querySelectorAll<HTMLElement>(stops)].filter((each) => findStop(each) && !each.matches(choices))
  const place = all.find((each) => !each.matches('button') && isMissing(each)) ?? all[0]
  place?.focus()
}
