import { t } from '@/core/translations/translate'

interface Hold {
  field: HTMLTextAreaElement
  /** Where the focus was before. */
  origin: HTMLElement | null
}
let hold: Hold | null = null

/** Where the focus is, or was before the keys were held. */
export function getFocused() {
  const focused = document.activeElement as HTMLElement | null
  return hold && focused === hold.field ? hold.origin : focused
}

const takesText = (element: Element | null): element is HTMLElement =>
  element instanceof HTMLElement && (element.isContentEditable || element.matches('input, textarea'))

/** What was typed goes on to the field that has the focus now. Another window may have it for a while. */
function handOver() {
  if (!hold || document.activeElement === hold.field) return
  const { value } = hold.field
  hold.field.remove()
  hold = null
  const next = document.activeElement
  // The one way to write into every kind of field as its own keys do.
  if (value && takesText(next))
    document.execCommand('insertText', false, next instanceof HTMLInputElement ? value.replaceAll('\n', '') : value)
}

/** For a field that doesn't come: drops what was typed, and gives the focus back. */
export function releaseTyping() {
  if (!hold) return
  const { field, origin } = hold
  hold = null
  const isFocused = field === document.activeElement
  field.remove()
  if (isFocused) origin?.focus({ preventScroll: true })
}

/**
 * Takes the focus while the code of a field is on its way, so that the first letters reach that field and no other: it
 * gets them with the focus. Stands in the place of the field, or in the middle of the page. Escape gives the focus back.
 */
export function holdTyping(place: Element = document.body, onEscape = releaseTyping) {
  if (hold) return
  const field = document.createElement('textarea')
  hold = { field, origin: document.activeElement as HTMLElement | null }
  field.className = 'input typing-ahead'
  field.dataset.besideDialogs = ''
  field.rows = 1
  field.ariaLabel = field.placeholder = t('UI_LOADING')
  // A dialog may have nothing to write in: then a phone needs no keyboard.
  if (place === document.body) field.inputMode = 'none'
  field.addEventListener('blur', () => queueMicrotask(handOver))
  field.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape') return
    event.preventDefault()
    onEscape()
  })
  place.append(field)
  field.focus({ preventScroll: true })
}
