import { t } from '@/core/translations/translate'
import { isConfirmed, warning } from './questions'
import type { ConfirmOptions } from './records'

/** Whether somebody wants to leave. "Close" and "Leave" would be hard to tell apart as the two answers. */
export const toLeavingQuestion = (options: ConfirmOptions) => ({
  button: warning('LEAVE'),
  cancelButtonLabel: t('UI_STAY'),
  ...options,
})
export const isLeft = (options: ConfirmOptions) => isConfirmed(toLeavingQuestion(options))

/** Asks whether unsaved changes may be lost. */
export const areChangesGivenUp = () => isLeft({ text: t('UI_LEAVE_CHANGES') })
