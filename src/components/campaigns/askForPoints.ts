import { Alert } from '@/core/alert/alert'
import { ask, tell } from '@/core/alert/questions'
import { getFailureText } from '@/core/refusals'
import { t } from '@/core/translations/translate'
import { watchPerson } from '@/core/user/person'
import { act, isActing } from '@/services/actions'

interface Question {
  title: string
  /** Whose points they are. */
  subject?: string
  text: string
}

/**
 * Asks for the points of a record until the server takes them or the question is closed. A refused number stays, with
 * the reason.
 */
export async function askForPoints(record: object, question: Question, send: (points: string) => Promise<unknown>) {
  if (isActing(record, 'reward')) return tell('UI_SAVING')
  const isSame = watchPerson()
  let refused: { defaultValue: string; error: string } | undefined
  for (;;) {
    const points = await ask(
      Alert.showPrompt({
        ...question,
        ...refused,
        isWholeNumber: true,
        placeholder: t('QV_CREATE_CAMPAIGN_REWARD_UNIQUE_PLACEHOLDER'),
        button: { label: t('EDIT_USER_REWARD'), classes: ['green', 'bold'] },
      }),
    )
    if (!points) return
    const isTaken = await act(record, 'reward', {
      send: () => send(points),
      failed(failure) {
        refused = { defaultValue: points, error: getFailureText(failure) }
        return ''
      },
    })
    if (isTaken || !isSame()) return
  }
}
