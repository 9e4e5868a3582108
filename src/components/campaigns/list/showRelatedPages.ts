import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { go } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'

/** The menu that leads from the campaigns to related pages. */
export const showRelatedPages = () =>
  Alert.showActionSheet({
    title: t('ACCESS_TO'),
    buttons: [
      { label: t('CAMPAIGNS_IN_PROGRESS'), callback: () => go('auth.campaigns.feed', { type: 'all' }) },
      ...(User.hasTrophies() && Config.QV_mode
        ? [{ label: t('TROPHIES'), callback: () => go('auth.ranking.badges') }]
        : []),
    ],
  })
