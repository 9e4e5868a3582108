import { t } from '@/core/translations/translate'

interface Hold {
  field: HTMLTextAreaElement
  /** The element that had the focus before. */
  origin: HTMLElement | null
}
let hold: Hold | null = null

/** The focused element, or the one that had the focus before typing was held. */
export function getFocused() {
  const focused = document.activeElement as HTMLElement | null
  return hold && focused === hold.field ? hold.origin : focused
}

const takesText = (element: Element | null): element is HTMLElement =>
  element instanceof HTMLElement && (element.isContentEditable || element.matches('input, textarea'))

/** Passes the typed text on to the field that now has the focus, unless another window has it. */
function handOver() {
  if (!hold || document.activeElement === hold.field) return
  const { value } = hold.field
  hold.field.remove()
  hold = null
  const next = document.activeElement
  // The only way to write into every kind of field as real keys would.
  if (value && takesText(next))
    document.execCommand('insertText', false, next instanceof HTMLInputElement ? value.replaceAll('\n', '') : value)
}

/** Drops the typed text and gives the focus back, when the expected field doesn't come. */
export function releaseTyping() {
  if (!hold) return
  const { field, origin } = hold
  hold = null
  const isFocused = field === document.activeElement
  field.remove()
  if (isFocused) origin?.focus({ preventScroll: true })
}

/**
 * Takes the focus while the code of a field loads, and passes the typed text on to that field once it has the focus.
 * The helper field stands at `place`, or in the middle of the page. Escape gives the focus back.
 */
export function holdTyping(place: Element = document.body, onEscape = releaseTyping) {
  if (hold) return
  const field = document.createElement('textarea')
  hold = { field, origin: document.activeElement as HTMLElement | null }
  field.className = 'input typing-ahead'
  field.dataset.besideDialogs = ''
  field.rows = 1
  field.ariaLabel = field.placeholder = t('UI_LOADING')
  // The dialog may have no field: the phone's keyboard stays closed until it has.
  if (place === document.body) field.inputMode = 'none'
  field.addEventListener('blur', () => queueMicrotask(handOver))
  field.addEventListener('keydown', (event) => {
    // Whoever is ahead of the field with the next key, too, would leave the text and their place behind.
    if (['Escape', 'Tab'].includes(event.key)) event.preventDefault()
    if (event.key === 'Escape') onEscape()
  })
  place.append(field)
  field.focus({ preventScroll: true })
}
