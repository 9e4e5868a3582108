import { Alert } from '@/core/alert/alert'
import { ask, choice, isFirstChosen, warning } from '@/core/alert/questions'
import { toMoment } from '@/core/moments'
import { t, tHtml } from '@/core/translations/translate'
import { isLost } from './sendNew'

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

/**
 * The same for a post that is no draft: it has been sent, and leaves once there is a line. Of one that may have arrived,
 * nobody can promise that.
 */
export const askForWaiting = (draft: string, words: string) =>
  new Promise<'taken' | 'refused' | undefined>((resolve) => {
    Alert.showActionSheet({
      ...(isLost(draft)
        ? { title: words, text: tHtml('UI_GOES_ON') }
        : { title: t('UI_POST_WAITS_TITLE'), text: tHtml('UI_POST_WAITS_TEXT', { words }) }),
      buttons: [
        { ...choice('UI_POST_WRITE_ANOTHER'), callback: () => resolve(undefined) },
        { label: t('UI_POST_CHANGE'), callback: () => resolve('taken') },
        { ...warning('UI_POST_WITHDRAW'), hint: t('UI_POST_WITHDRAW_HINT'), callback: () => resolve('refused') },
      ],
      cancel: () => resolve(undefined),
    })
  })
