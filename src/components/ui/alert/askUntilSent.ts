import { reactive, watch } from 'vue'
import { Alert } from '@/core/alert/alert'
import { giveBack } from '@/core/alert/giveBack'
import { ask } from '@/core/alert/questions'
import { getFailureText, getReason, isFinal, isThere } from '@/core/refusals'
import type { ErrorBody } from '@/core/http'
import type { TextAreaOptions } from '@/core/alert/records'
import { t } from '@/core/translations/translate'
import { watchPerson } from '@/core/user/person'
import { Drafts } from '@/services/drafts/drafts'

interface Attempt {
  /**
   * `failed` for `act`. The question that is asked anew says what has happened, in these words where the server has none.
   * After a refusal that stays, the answer is given back instead.
   */
  failed: (failure: ErrorBody, key?: string) => string
  /** Sending the answer again can't help, as the record shows by now. */
  giveUp: () => void
}

/** Returns whether the answer has arrived. */
type Send<Answer> = (answer: Answer, attempt: Attempt) => Promise<boolean>
type Ask<Answer> = (last: Answer | undefined, error: string | null) => Promise<Answer>

/**
 * Asks and sends the answer; after a failure it asks again, with the last one and the reason. Returns the answer once it
 * has arrived.
 */
export async function askUntilSent<Answer>(
  question: Ask<Answer>,
  send: Send<Answer>,
  toWords: (answer: Answer) => string = String,
) {
  let answer: Answer | undefined
  let error: string | null = null
  let refusal: ErrorBody | null = null
  let isOver = false
  const isSame = watchPerson()
  const giveUp = () => void (isOver = true)
  function failed(failure: ErrorBody, key?: string) {
    const reason = getReason(failure) ?? key
    error = reason ? t(reason) : getFailureText(failure)
    if (isFinal(failure) && !isThere(failure)) refusal = failure // another name may do
    return ''
  }
  while ((answer = await ask(question(answer, error))) !== undefined) {
    error = null
    if (await send(answer, { failed, giveUp })) return answer
    if (!isSame()) return
    if (refusal) return void (await giveBack(refusal, toWords(answer)))
    if (isOver) return
  }
}

/** The same for the texts of a dialog. Unsent ones are offered again the next time, also after the session has ended. */
export async function askForTexts(
  { name, key }: { name: string; key: number | string },
  dialog: Omit<TextAreaOptions, 'inputs'>,
  send: Send<string[]>,
) {
  const drafts = new Drafts<{ texts: string[] }>(name)
  await drafts.dropArrived(key)
  const begun = drafts.get(key)?.texts
  const textAreas = reactive(
    dialog.textAreas!.map((area, index) => ({ ...area, value: begun?.[index] ?? area.value ?? '' })),
  )
  const getTexts = () => textAreas.map(({ value }) => value)
  const isWritten = (text: string, index: number) => text !== (dialog.textAreas![index].value ?? '')
  const stop = watch(textAreas, () => drafts.set(key, { texts: getTexts() }))
  const sent = await askUntilSent(
    (_, error) => Alert.showTextArea({ ...dialog, error, textAreas }).then(getTexts),
    send,
    () => getTexts().filter(isWritten).join('\n\n'),
  )
  stop()
  if (sent) drafts.remove(key)
  return sent
}
