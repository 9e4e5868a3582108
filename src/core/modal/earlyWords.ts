import { endHold, hold, releaseTyping } from './typingAhead'

/**
 * The words wait, and the keyboard can go on from `start`: with Escape, or with Tab once all of the dialog is there. A key that
 * may have been meant for no field goes with Escape.
 */
export function letKeysGoOn(start: HTMLElement, isComing: () => boolean) {
  const goOn = () => start.focus()
  Object.assign(hold!, { onEscape: hold!.isGuess ? () => releaseTyping() : goOn, onTab: () => isComing() || goOn() })
}

/**
 * The dialog is there, but not yet its field. What has been typed waits for that, also while somebody chooses the way there.
 * Otherwise the dialog can be read from `start` on.
 */
export function awaitField(name: string | undefined, dialog: HTMLElement, start: HTMLElement, isComing: () => boolean) {
  if (!hold || hold.goal !== name) return
  if (!hold.field.value) return releaseTyping()
  Object.assign(hold, { goal: dialog, origin: start })
  letKeysGoOn(start, isComing)
  stopGuessing(dialog, isComing)
}

/** Whoever has pressed "write" has a text in mind, whatever the form asks for first. */
export const isTextMeant = (goal?: HTMLElement | string) => hold !== null && hold.goal === goal && !hold.isGuess

/** All of the dialog is there, and it has no field: nobody is kept from reading it. */
export function stopGuessing(dialog: HTMLElement, isComing: () => boolean) {
  if (hold?.isGuess && hold.goal === dialog && !isComing()) releaseTyping()
}

/** The only way to write into every kind of field as real keys would. */
function write(field: HTMLElement, text: string) {
  const [first, ...others] = field.matches('textarea') ? [text] : text.split('\n')
  if (first) document.execCommand('insertText', false, first)
  for (const line of others) {
    if (field.isContentEditable) document.execCommand('insertParagraph')
    if (line) document.execCommand('insertText', false, line)
  }
}

const focusEvents = ['blur', 'focusout', 'focus', 'focusin']

function handOver(field: HTMLElement) {
  const { value } = hold!.field
  field.focus({ preventScroll: true })
  if (document.activeElement !== field) return void (hold!.covered = field)
  hold!.field.remove()
  endHold()
  write(field, value)
}

/** Somebody is in another field by now. That one doesn't hear of what happens here, and so keeps its list open. */
function handOverUnheard(field: HTMLElement, focused: HTMLElement) {
  const silence = (event: Event) => event.target === focused && event.stopImmediatePropagation()
  for (const name of focusEvents) addEventListener(name, silence, true)
  handOver(field)
  focused.focus({ preventScroll: true })
  for (const name of focusEvents) removeEventListener(name, silence, true)
}

/**
 * The field has come: it gets the words, and the focus unless somebody has gone on to another one. Returns whether it was
 * awaited.
 */
export function passTyping(goal: string | Element | undefined, field: HTMLElement) {
  if (!hold || hold.goal !== goal) return false
  const focused = document.activeElement as HTMLElement | null
  const isElsewhere =
    focused !== field && focused !== hold.field && focused?.matches('input, textarea, [contenteditable]')
  if (isElsewhere) handOverUnheard(field, focused!)
  else handOver(field)
  return true
}

/** The field can't be loaded. The words wait until somebody tries again: Tab leads on to the button for that. */
export function freeTab(goal: Element) {
  if (hold?.goal !== goal) return
  const free = (event: KeyboardEvent) => event.key === 'Tab' && event.stopImmediatePropagation()
  hold.field.addEventListener('keydown', free, true)
}

/** What the words are for goes with this dialog, or has gone with its page. */
export function dropTyping(dialog: HTMLElement) {
  const goal = hold?.goal
  if (goal instanceof Element && (dialog.contains(goal) || !goal.isConnected)) releaseTyping(goal)
}

/** A dialog has closed: whoever has opened a field from there goes on in it. Returns whether there is one. */
export function goOnTyping() {
  if (!hold?.isBegun) return false
  if (hold.covered) passTyping(hold.goal, hold.covered)
  else hold.field.focus({ preventScroll: true })
  return true
}
