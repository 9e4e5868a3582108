import { Alert } from '@/core/alert/alert'
import { choice, isFirstChosen } from '@/core/alert/questions'
import { Http, quietly, type ErrorBody } from '@/core/http'
import { runAll } from '@/core/later'
import { LastingStore } from '@/core/storage'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { lifetime } from './lifetime'

/** What was sent without an answer. */
export interface Unanswered {
  /** Of the write. */
  id: string
  mark: string
  at: number
}

interface NewRecord<Answer> {
  /** Of its draft in the browser: "editor.drafts 4". */
  draft: string
  /** Differs once somebody has changed what they write. */
  mark: string
  /** With the id of an earlier version, it replaces that one. */
  send: (storedId?: number) => Promise<Answer>
  /** The id in an answer, where a stored record can be replaced. */
  toId?: (answer: Answer) => number | undefined
  /** Looks for the record itself, for servers that don't keep their answers. */
  find?: (sent: Unanswered) => Promise<Answer | null | undefined>
}

const name = 'unanswered'
let kept: Record<string, Unanswered> = {}
const toKey = (draft: string) => `${User.user?.id} ${draft}`
const read = () => LastingStore.get<typeof kept>(name) ?? kept

function note(draft: string, sent?: Unanswered) {
  const key = toKey(draft)
  const others = Object.entries(read()).filter(([each, { at }]) => each !== key && at > Date.now() - lifetime)
  kept = Object.fromEntries(sent ? [...others, [key, sent]] : others)
  LastingStore.set(name, kept)
}

/** For a `find` that asks the server: while the line is cut, nobody can tell. */
export const unlessCut =
  <Value>(value: Value) =>
  (failure: ErrorBody) => {
    if (failure.status) return value
    throw failure
  }

async function findArrived<Answer>(sent: Unanswered, find?: NewRecord<Answer>['find']) {
  let cut: ErrorBody | undefined
  const answer = await Http.findAnswer<Answer>(sent.id).catch((failure) => void (cut = failure))
  const arrived = answer ? answer.data : await find?.(sent)
  if (arrived || !cut) return arrived
  runAll([() => Http.onFailure(cut!)])
  throw cut
}

/** Somebody has thrown the draft away: what they write next is something else. */
export const forgetSent = (draft: string) => void (read()[toKey(draft)] && note(draft))

/** Whether what a draft holds has arrived, although its answer never came. A draft that has arrived is no draft. */
export async function hasArrived(draft: string, find?: NewRecord<unknown>['find']) {
  const sent = read()[toKey(draft)]
  const answer = sent && (await quietly(findArrived(sent, find)).catch(() => null))
  if (answer) note(draft)
  return Boolean(answer)
}

/** An earlier version is there: whether the new one takes its place or comes beside it. Rejects when it is neither. */
async function askToReplace(storedId?: number) {
  const title = t('UI_FIRST_ARRIVED')
  const another = 'UI_SEND_ANOTHER'
  if (!storedId) return void (await Alert.showConfirm({ title, text: t('UI_SEND_CHANGED'), button: choice(another) }))
  const options = { title, text: t('UI_REPLACE_FIRST'), button: choice('UI_REPLACE'), cancelButtonLabel: t(another) }
  return (await isFirstChosen(options)) ? storedId : undefined
}

/**
 * Sends something new. An answer that was lost leaves it open whether it has arrived: this finds out before the next try,
 * so that the same thing isn't made twice, and sends nothing while nobody can tell. If it was changed since, the writer
 * chooses what becomes of both versions.
 */
export async function sendNew<Answer>({ draft, mark, send, toId, find }: NewRecord<Answer>): Promise<Answer> {
  const earlier = read()[toKey(draft)]
  const arrived = earlier && (await findArrived(earlier, find))
  const isSame = earlier?.mark === mark
  const storedId = arrived && !isSame ? await askToReplace(toId?.(arrived)) : undefined
  if (earlier) note(draft)
  if (arrived && isSame) return arrived
  try {
    return await send(storedId)
  } catch (failure) {
    const { write } = failure as ErrorBody
    if (write) note(draft, { id: write, mark, at: Date.now() })
    throw failure
  }
}
