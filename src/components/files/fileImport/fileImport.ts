import { JoinDocument } from '@/components/files/joinDocument/joinDocument'
import { Alert } from '@/core/alert/alert'
import { ask, isConfirmed, tell, tellFailure, warning } from '@/core/alert/questions'
import type { Words } from '@/core/alert/records'
import { quietly, type ErrorBody } from '@/core/http'
import { escapeHtml } from '@/core/translations/expressions'
import { t } from '@/core/translations/translate'
import type { UploadedFile } from '@/services/files/uploads/records'
import { ImportFaults, readFaults, type ImportFault } from './faults'

/** An import that counts first, and changes something only once somebody has seen the counts. */
export interface Import<Counts> {
  /** With `dryRun`, the server counts what would happen; without, it does it. */
  send: (dryRun: boolean) => Promise<Counts>
  title: string
  /** The file has no line to import, so that there is nothing to confirm. */
  isEmpty?: (counts: Counts) => boolean
  /** What would happen, line by line. */
  describe: (counts: Counts) => string[]
  running?: string
  done: Words | ((counts: Counts) => Words)
  /** How long these words stay, in ms. */
  duration?: number
}

/** "refused": the file has faults; "again": and they want to choose the corrected one at once. */
type Outcome = 'done' | 'again' | 'refused' | 'stopped'

export async function runImport<Counts>({
  send,
  title,
  isEmpty,
  describe,
  running,
  done,
  duration,
}: Import<Counts>): Promise<Outcome> {
  try {
    let confirmed: string | undefined
    // A colleague may have changed something during the question, which then is another one.
    for (;;) {
      const counts = await quietly(send(true))
      Alert.hideToast()
      if (isEmpty?.(counts)) return await askAgain([{ id: 0, text: t('UI_NO_LINE_TO_IMPORT') }])
      const text = describe(counts).map(escapeHtml).join('<br>')
      if (text === confirmed) break
      const isChanged = confirmed !== undefined
      const isWanted = await isConfirmed({
        title: t(title),
        text: isChanged ? `${t('UI_CHANGED_MEANWHILE')}<br>${text}` : text,
        button: warning('SEARCH_CONFIRM'),
        cancelButtonLabel: t('TAG_DELETE_CONFIRM_CANCEL'),
      })
      if (!isWanted) return 'stopped'
      confirmed = text
      if (running) tell(running, 2500)
    }
    const answer = await quietly(send(false))
    Alert.hideToast()
    tell(typeof done === 'function' ? done(answer) : done, duration)
    return 'done'
  } catch (failure) {
    if (failure instanceof Error) throw failure
    return explain(failure as ErrorBody)
  }
}

const askAgain = async (faults: ImportFault[]): Promise<Outcome> =>
  (await ask(ImportFaults.createPanel(faults).then(() => 'again' as const))) ?? 'refused'

async function explain(failure: ErrorBody): Promise<Outcome> {
  Alert.hideToast()
  const faults = readFaults(failure)
  if (faults.length) return askAgain(faults)
  tellFailure(failure, 'ERROR_UNEXPECTED_CAUGHT')
  return 'stopped'
}

/** Asks for a file and imports it; when it has faults, once more for the corrected one. */
export async function importFile<Counts>({
  question,
  send,
  ...steps
}: Omit<Import<Counts>, 'send'> & {
  /** Before the file is sent. */
  question: string
  send: (file: UploadedFile, dryRun: boolean) => Promise<Counts>
}): Promise<Outcome> {
  const choice = { invisible: true, confirmDialog: true, confirmDialogTitle: t(question) }
  const chosen = await ask(JoinDocument.createPanel(choice))
  if (!chosen) return 'stopped'
  const [file] = chosen.files
  const outcome = await runImport({ ...steps, send: (dryRun) => send(file, dryRun) })
  return outcome === 'again' ? importFile({ question, send, ...steps }) : outcome
}
