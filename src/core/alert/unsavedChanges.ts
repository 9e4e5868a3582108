import { t } from '@/core/translations/translate'
import { isConfirmed, warning } from './questions'
import type { ConfirmOptions } from './records'

/** Asks whether somebody wants to leave. "Close" and "Leave" would be hard to tell apart as the two answers. */
export const isLeft = (options: ConfirmOptions) =>
  isConfirmed({ button: warning('LEAVE'), cancelButtonLabel: t('UI_STAY'), ...options })

/** Asks whether unsaved changes may be lost. */
export const areChangesGivenUp = () => isLeft({ text: t('UI_LEAVE_CHANGES') })
