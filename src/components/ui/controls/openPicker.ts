/**
 * A filter that is chosen makes its screen anew, while somebody may be typing in the next picker already. This is what
 * they have typed there, and null unless its list is open.
 */
export const readOpen = (picker: Element | null) =>
  picker instanceof HTMLInputElement && picker.ariaExpanded === 'true' ? picker.value : null

/** Opens the list in the new screen, with that text. */
export function reopen(picker: Element | null | undefined, text: string | null) {
  if (text === null || !(picker instanceof HTMLInputElement)) return
  picker.value = text
  picker.dispatchEvent(new Event('input', { bubbles: true }))
}
