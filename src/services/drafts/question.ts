import { ask, isFirstChosen, warning } from '@/core/alert/questions'
import { toMoment } from '@/core/moments'
import { t } from '@/core/translations/translate'

/** Asks whether to continue with a draft of that date: true or false, or nothing if the person closes the question. */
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
