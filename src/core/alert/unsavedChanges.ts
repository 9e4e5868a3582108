import { Broadcast } from '@/core/dispatcher'
import { t } from '@/core/translations/translate'
import { isConfirmed, warning } from './questions'
import type { ConfirmOptions } from './records'

/** "Close" and "Leave" would be hard to tell apart as the two answers. */
export const toLeavingQuestion = (options: ConfirmOptions) => ({
  button: warning('LEAVE'),
  cancelButtonLabel: t('UI_STAY'),
  ...options,
})

/** Whether somebody leaves. Whoever stays goes on where they wrote last (`core/shell/writtenField`). */
export async function isLeft(options: ConfirmOptions) {
  const isAgreed = await isConfirmed(toLeavingQuestion(options))
  if (!isAgreed) Broadcast.dispatch('leaving:refused')
  return isAgreed
}

/** Asks whether unsaved changes may be lost. */
export const areChangesGivenUp = () => isLeft({ text: t('UI_LEAVE_CHANGES') })
