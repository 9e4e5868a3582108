import { t } from '@/core/translations/translate'

/**
 * Words belong to the field that they were meant for, which is known when somebody presses its button: the first one of the
 * dialog with this name, or the one within this element. Until it is there, a helper field takes them.
 */
type Goal = string | Element
interface Hold {
  field: HTMLTextAreaElement
  goal: Goal
  /** What had the focus before. */
  origin: HTMLElement | null
  onEscape: () => void
  /** Nobody has said that a field comes: most dialogs have one. */
  isGuess: boolean
  /** Goes on without the field, where that is possible already. */
  onTab?: () => void
  /** The field has come, but a dialog still lies over it. */
  covered?: HTMLElement
  /** The helper field takes the keys by now. */
  isBegun: boolean
}
/** What is held now. `./earlyWords` hands it on. */
export let hold: Hold | null = null
export const endHold = () => (hold = null)

/** The focused element, or the one that had the focus before typing was held. */
export function getFocused() {
  const focused = document.activeElement as HTMLElement | null
  return hold && focused === hold.field ? hold.origin : focused
}

export const isHeldFor = (goal: Goal) => hold?.goal === goal

/** Drops the typed text and gives the focus back, when the expected field doesn't come. */
export function releaseTyping(goal = hold?.goal) {
  if (!hold || hold.goal !== goal) return
  const { field, origin } = hold
  hold = null
  const isFocused = field === document.activeElement
  field.remove()
  if (isFocused) origin?.focus({ preventScroll: true })
}

/** Whoever is ahead of the field with Tab, too, would leave the text and their place behind. */
function onKey(event: KeyboardEvent) {
  if (['Escape', 'Tab'].includes(event.key)) event.preventDefault()
  if (event.key === 'Escape') hold?.onEscape()
  if (event.key === 'Tab') hold?.onTab?.()
}

/** From now on, the helper field takes the keys, also the one that is being pressed. */
export function beginTyping() {
  if (!hold) return
  Object.assign(hold, { origin: document.activeElement, isBegun: true })
  hold.field.focus({ preventScroll: true })
}

const modifiers = ['Shift', 'Control', 'Alt', 'AltGraph', 'Meta', 'CapsLock']
addEventListener(
  'keydown',
  (event) => {
    if (!hold || hold.isBegun || modifiers.includes(event.key)) return
    const focused = document.activeElement
    if (focused !== hold.origin && focused?.matches('input, textarea, [contenteditable]')) return
    beginTyping()
    onKey(event)
  },
  true,
)

/**
 * Takes what is typed until `passTyping` (`./earlyWords`) names the field. Escape gives the focus back. While a dialog loads,
 * the focus stays where it is until somebody types: a screen reader would tell of the helper field, and not of the dialog.
 */
export function holdTyping(goal: Goal, onEscape = () => releaseTyping(), isGuess = false) {
  const isWithin = hold?.goal instanceof Element && goal instanceof Element && hold.goal.contains(goal)
  if (hold && (hold.goal === goal || isWithin)) return void Object.assign(hold, { goal, onEscape })
  releaseTyping()
  const field = document.createElement('textarea')
  hold = { field, goal, origin: document.activeElement as HTMLElement | null, onEscape, isGuess, isBegun: false }
  field.className = 'input typing-ahead'
  field.dataset.besideDialogs = ''
  field.rows = 1
  field.ariaLabel = field.placeholder = t('UI_LOADING')
  const isInPlace = goal instanceof Element && !goal.matches('[role=dialog]')
  // The dialog may have no field: the phone's keyboard stays closed until it has.
  if (!isInPlace) field.inputMode = 'none'
  else field.dataset.unread = '' // no form leaves without these words
  field.addEventListener('keydown', onKey)
  ;(isInPlace ? goal : document.body).append(field)
  if (isInPlace) beginTyping()
}
