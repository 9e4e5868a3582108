import { tell } from '@/core/alert/questions'
import { isActing } from '@/services/actions'
import { handOver } from './left'

/** Records whose dialog somebody has wanted to close while they were sent. */
const closing = new WeakSet<object>()

/**
 * Whether a dialog that somebody closes may go although it is on its way. At first it stays: the answer closes it, or
 * everything is still there after a refusal. Who insists leaves it, and is told how it ends. Nothing when nothing is being
 * sent.
 */
export function mayGo(record: object, action: string, screen?: string) {
  if (!isActing(record, action)) return void closing.delete(record)
  const isInsisting = closing.delete(record)
  if (isInsisting) handOver(record, action, screen)
  else {
    closing.add(record)
    tell('UI_SAVING')
  }
  return isInsisting
}
