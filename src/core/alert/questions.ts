/**
 * Ask or tell something: `Alert.showToast`, `showConfirm` and others (`./alert`), or what is shorter here. Whoever
 * changes their mind rejects, which `ask` turns into no answer.
 *
 * - Ask again until the answer has been sent, and keep what was typed: `components/ui/alert/askUntilSent`.
 * - What was written can't be sent any more: `giveBack` (`./giveBack`).
 * - Before an action on a record: the `question` of `act` (`services/actions`). For a deletion, `toRemovalQuestion`
 *   (`components/ui/list/editing`) makes it, whose `losses` tell what goes along.
 * - Say to those who don't see the page change: `v-announced` on a text that appears (`presentation/announced`), or
 *   `announce` (`./announce`).
 */
import type { ErrorBody } from '@/core/http'
import { getReason } from '@/core/refusals'
import type { Values } from '@/core/translations/expressions'
import { hasText, t, tHtml } from '@/core/translations/translate'
import { Alert, isCancelled } from './alert'
import type { ConfirmOptions, Words } from './records'

/** What a dialog answers, or nothing when the reader closes it. */
export async function ask<Answer>(answer: Promise<Answer>) {
  try {
    return await answer
  } catch (error) {
    if (!isCancelled(error)) throw error
  }
}

/** Whether the reader says yes. */
export const isConfirmed = async (options: ConfirmOptions) =>
  Boolean(await ask(Alert.showConfirm(options).then(() => true)))

/**
 * Asks to choose between two actions: whether the first one is chosen. Closing the dialog rejects, as in every dialog.
 */
export const isFirstChosen = (options: ConfirmOptions) =>
  Alert.showConfirm({ ...options, hasCross: true }).then(
    () => true,
    (error: Error) => {
      if (error.message === 'cancel') return false
      throw error
    },
  )

/** The label of a button that does no harm. */
export const choice = (key: string) => ({ label: t(key), classes: ['bold'] })

/** A red one, for what can't be undone. */
export const warning = (key: string) => ({ label: t(key), classes: ['red', 'bold'] })

/** Texts that platforms may reword. */
const isOfCatalogue = (key: string) => hasText(key) && !/^(UI|REFUSED)_/.test(key)

/** Only notices of the catalogue have a `duration`: any other sentence, also the server's, stays until it is read. */
export function tell(words: Words, duration = 1500, about?: unknown[]) {
  const [key, values] = [words].flat() as [string, Values?]
  Alert.showToast({ text: tHtml(key, values), duration: isOfCatalogue(key) ? duration : undefined, about })
}

/** After a failure: why it stays, or, when trying again can help, the words of this key. A lost session has its own. */
export function tellFailure(failure: ErrorBody, key: string, duration?: number) {
  if (failure.status !== 401) tell(getReason(failure) ?? key, duration)
}
