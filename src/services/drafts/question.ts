import { ask, isFirstChosen, warning } from '@/core/alert/questions'
import { toMoment } from '@/core/moments'
import { t } from '@/core/translations/translate'

/** Whether somebody goes on with what they had begun at that date, or throws it away; nothing when they don't say. */
export async function askForDraft(begunAt: string) {
  const date = toMoment(begunAt)
  const choice = isFirstChosen({
    title: t('EDITOR_DRAFTS_RETRIEVE_TITLE'),
    text: t('EDITOR_DRAFTS_RETRIEVE_TEXT', { date: date.format('DD/MM/YY'), time: date.format('HH:mm') }),
    button: { label: t('EDITOR_DRAFTS_RETRIEVE_CONFIRM'), classes: ['bold'] },
    cancelButtonLabel: t('EDITOR_DRAFTS_RETRIEVE_CANCEL'),
    cancelButtonClasses: warning('').classes.slice(0, 1),
  })
  const isTaken = await ask(choice)
  return isTaken === undefined ? undefined : isTaken ? 'taken' : 'refused'
}
