import { Alert } from '@/core/alert/alert'
import { warning } from '@/core/alert/questions'
import { escapeHtml } from '@/core/translations/expressions'
import { nameSome } from '@/core/translations/nameSome'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import { ifReadable } from '@/services/actions'
import { lookFirst } from '@/services/lookFirst'

/**
 * What a change shows to people for whom it wasn't written. Whoever saves something that widens a circle finds it in the
 * records as they are by now, and asks: in a dialog by its `shows` (`components/ui/editing/editPanel`), elsewhere by
 * `confirmReaders`, or with what is asked anyway by `describeFirst`. What data feeds show is found by `./feeds`.
 */
export interface Shown {
  /** What people call these things, by the key of their kind: `{ TREE_WORKSPACES: ['Direction'] }`. */
  things: Record<string, string[]>
  /** Who comes to read them: people, or what a group of them is called. */
  readers: string[]
}
/** What several changes show together. */
export function joinThings(...all: Shown['things'][]) {
  const names = new Map<string, Set<string>>()
  for (const [kind, found] of all.flatMap(Object.entries<string[]>))
    names.set(kind, new Set([...(names.get(kind) ?? []), ...found]))
  return Object.fromEntries([...names].map(([kind, found]) => [kind, [...found]]))
}

export const everybody = () => t('QV_CREATE_CAMPAIGN_TARGET_ALL')

/** HTML for a question that is asked in any case; nothing where nothing opens. */
export function describe({ things, readers }: Shown) {
  const found = Object.entries(things).filter(([, names]) => names.length)
  if (!found.length || !readers.length) return ''
  const lines = [['UI_NEW_READERS', readers] as const, ...found].map(
    ([label, names]) => `<li>${escapeHtml(punctuate(t(label), ':', nameSome(names)))}</li>`,
  )
  return `<ul>${lines.join('')}</ul><p>${escapeHtml(t('UI_OLDER_ONES_OPEN'))}</p>`
}

/**
 * Asks before others can read what was written until now, within `act`: it rejects when that isn't meant, and the action
 * ends. Where nothing opens, or the server doesn't say what does, there is no question.
 */
export async function confirmReaders(found?: Promise<Shown | null> | Shown | null) {
  const shown = await ifReadable(Promise.resolve(found))
  const text = shown && describe(shown)
  if (!text) return
  const title = t('UI_OPEN_OLDER_ONES')
  await Alert.showConfirm({ title, text, classes: ['large'], button: warning('SEARCH_CONFIRM') })
}

/** HTML for a question that is asked in any case, before it is; null as in `lookFirst`. */
export const describeFirst = (record: object, find: () => Promise<Shown | null>) =>
  lookFirst(record, async () => {
    const shown = await ifReadable(find())
    return shown ? describe(shown) : ''
  })
