import { isConfirmed, warning } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'

/** Asks before a dialog with unsent input is closed. */
export const mayClose = (isBegun: boolean) =>
  !isBegun ||
  isConfirmed({ text: t('UI_CLOSE_UNFINISHED'), button: warning('UI_CLOSE'), cancelButtonLabel: t('DIALOG_CANCEL') })
