import { tell } from '@/core/alert/questions'

/** Dialogs that somebody has wanted to close while they were sent. */
const closing = new WeakSet<object>()

/**
 * Whether a dialog that somebody closes stays for now: what is in it is on its way. The answer closes it, or everything
 * is still there after a refusal. Who insists gets the usual question.
 */
export function waitsForAnswer(panel: object, isOnItsWay: boolean) {
  const waits = isOnItsWay && !closing.has(panel)
  if (waits) closing.add(panel)
  else closing.delete(panel)
  if (waits) tell('UI_SAVING')
  return waits
}
