import { Alert } from '@/core/alert/alert'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'

/** Says which field still needs its value. */
export const tellRequired = (label: string) =>
  Alert.showToast({ text: punctuate(t(label), ':', t('WORKSPACE_CUSTOM_FORM_FIELD_REQUIRED')), duration: 2500 })
