import { Alert } from '@/core/alert/alert'
import { ask } from '@/core/alert/questions'
import { toMoment } from '@/core/moments'
import { t } from '@/core/translations/translate'

/** From the first moment of a chosen day to the last of another; nothing when somebody changes their mind. */
export async function askPeriod(title: string, text = t('UI_EXPORT_POSTS_TEXT')) {
  const period = await ask(
    Alert.showPromptPeriod({
      title,
      text,
      placeholder: t('UI_START_DATE'),
      placeholder_end: t('UI_END_DATE'),
      defaultValue: toMoment().subtract(1, 'month').toDate(),
      button: { label: t('POST_JOIN_DOC_VALIDATE'), classes: ['bold'] },
    }),
  )
  return (
    period && { start: toMoment(period.start * 1000).startOf('day'), end: toMoment(period.end * 1000).endOf('day') }
  )
}
