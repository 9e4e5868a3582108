import { ask, tell, warning } from '@/core/alert/questions'
import type { Request } from '@/core/request'
import { figureFormat } from '@/core/translations/figures'
import { t } from '@/core/translations/translate'
import { dropDecided } from '@/presentation/decided'
import { act, withdraw, type Action } from '@/services/actions'
import { seeIn } from '@/services/listedRecords'
import { lookFirst } from '@/services/lookFirst'
import type { Entry, List } from './list'

/** Opens the form on a listed record, or on a new one. The row changes when the server has agreed. */
export async function editRow<Row extends Entry>(list: List<Row>, row?: Row) {
  const { panel, blank, reloads } = list.declaration.edit!
  const saved = await ask(panel.edit(row ?? blank?.(list) ?? ({} as Row)))
  if (!saved) return
  const before = [...list.rows]
  // A server that doesn't tell the id of a new record lists it.
  if (reloads || saved.id == null) await list.load()
  else list.put(saved)
  if (!row) list.bringIntoView(saved, before)
}

interface RemovalQuestion {
  title?: string
  text?: string
  button?: string
  cancel?: string
  /** The name of the record. */
  subject?: string | null
  /** How much goes along, by its name: `{ UI_FOLDER: 3 }`. */
  losses?: Record<string, number>
}

/** One question before every deletion. */
export function toRemovalQuestion({ title, text, button, cancel, subject, losses = {} }: RemovalQuestion = {}) {
  const content = Object.entries(losses).flatMap(([name, count]) => (count ? `${figureFormat(count)} ${t(name)}` : []))
  const question = t(text ?? 'ADMIN_MENU_HELPDESK_COMMON_ARTICLE_DELETE_TEXT_LABEL')
  return {
    title: t(title ?? 'ADMIN_MENU_HELPDESK_COMMON_ARTICLE_DELETE_TITLE_LABEL'),
    subject,
    text: content.length ? `${question} ${t('UI_ALSO_DELETES_X', { content: content.join(', ') })}` : question,
    button: warning(button ?? 'ADMIN_MENU_HELPDESK_COMMON_DELETE_BUTTON_LABEL'),
    ...(cancel && { cancelButtonLabel: t(cancel) }),
  }
}

/** A request, or a list that such a one has brought. */
interface Loaded {
  isPending?: boolean
  send?: () => unknown
}
/** Takes a deleted entry from a loaded list. An answer that is still on its way may know it yet. */
export const dropFrom = <Listed extends Entry>(
  list: Loaded & { value: Listed[] | null | undefined },
  gone: Listed,
  request: Loaded = list,
) =>
  dropDecided(gone, () => {
    list.value = list.value?.filter(({ id }) => id !== gone.id)
    if (request.isPending) request.send!()
  })

interface Removal<Listed> extends RemovalQuestion, Pick<Action, 'send' | 'done' | 'failed'> {
  /** What one goes by, if not `toListedState`. */
  toState?: (entry: Listed) => unknown
}
/** Deletes an entry of a loaded list, after a question. */
export const removeFrom = <Listed extends Entry>(
  list: Request<Listed[]>,
  entry: Listed,
  { send, done, failed, toState, ...question }: Removal<Listed>,
) =>
  act(entry, 'removal', {
    question: toRemovalQuestion(question),
    seen: seeIn(entry, () => list.load(), toState),
    send: (state) => withdraw(send(state)),
    settle: () => dropFrom(list, entry),
    done,
    failed,
    refused: () => list.send(),
  })

export async function removeRow<Row extends Entry>(list: List<Row>, row: Row) {
  const { send, toState, done, failed, text, ...question } = list.declaration.remove!
  const seen = seeIn(row, () => list.loadNow(), toState)
  const words = typeof text === 'function' ? await lookFirst(row, async () => text(row)) : text
  if (words === null) return
  const settle = () => {
    list.drop(row)
    if (done) tell(done)
  }
  await act(row, 'removal', {
    question: toRemovalQuestion({ ...question, text: words, subject: list.nameOf(row) }),
    seen,
    send: (state) => withdraw(send(row, state)),
    settle,
    failed,
    refused: () => list.load(),
  })
}
