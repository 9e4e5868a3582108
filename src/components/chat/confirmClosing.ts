import { isConfirmed, warning } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'

/** For dialogs: nobody throws away what they have begun by a slip. */
export const mayClose = (isBegun: boolean) =>
  !isBegun ||
  isConfirmed({ text: t('UI_CLOSE_UNFINISHED'), button: warning('UI_CLOSE'), cancelButtonLabel: t('DIALOG_CANCEL') })
