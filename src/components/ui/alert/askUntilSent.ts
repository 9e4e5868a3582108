import { reactive, watch } from 'vue'
import { Alert } from '@/core/alert/alert'
import { ask } from '@/core/alert/questions'
import type { TextAreaOptions } from '@/core/alert/records'
import { User } from '@/core/user/user'
import { Drafts } from '@/services/drafts/drafts'

/** Returns whether the answer has arrived. It calls `giveUp` when sending it again can't help. */
type Send<Answer> = (answer: Answer, giveUp: () => void) => Promise<boolean>

/** Asks and sends the answer; after a failure it asks again, with the last one. Returns the answer once it has arrived. */
export async function askUntilSent<Answer>(question: (last?: Answer) => Promise<Answer>, send: Send<Answer>) {
  let answer: Answer | undefined
  let isOver = false
  while (!isOver && (answer = await ask(question(answer))) !== undefined) {
    if (await send(answer, () => (isOver = true))) return answer
    if (!User.user) return
  }
}

/**
 * The same for the texts of a dialog. Unsent ones are offered again the next time, also after the session has ended.
 * `send` may change the dialog's text, to say what has failed.
 */
export async function askForTexts(
  { name, key }: { name: string; key: number | string },
  dialog: Omit<TextAreaOptions, 'inputs'>,
  send: Send<string[]>,
) {
  const drafts = new Drafts<{ texts: string[] }>(name)
  const begun = drafts.get(key)?.texts
  const textAreas = reactive(
    dialog.textAreas!.map((area, index) => ({ ...area, value: begun?.[index] ?? area.value ?? '' })),
  )
  const getTexts = () => textAreas.map(({ value }) => value)
  const stop = watch(textAreas, () => drafts.set(key, { texts: getTexts() }))
  const sent = await askUntilSent(() => Alert.showTextArea({ ...dialog, textAreas }).then(getTexts), send)
  stop()
  if (sent) drafts.remove(key)
  return sent
}
