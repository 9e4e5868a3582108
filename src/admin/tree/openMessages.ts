import { isConfirmed, warning } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'
import type { Workspace } from '@/services/workspaces/records'

type Place = Partial<Pick<Workspace, 'name' | 'subscription_less'>>

/** Asks before all readers of a workspace can read what was written to some people: in another one, or with other settings. */
export const isOpeningMeant = (before: Place, after: Place) =>
  !before.subscription_less || after.subscription_less
    ? true
    : isConfirmed({
        title: t('UI_OPEN_MESSAGES'),
        text: t('UI_OPEN_MESSAGES_TEXT', { name: after.name }),
        button: warning('SEARCH_CONFIRM'),
      })
