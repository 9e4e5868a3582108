import { toRaw } from 'vue'
import { Alert } from '@/core/alert/alert'
import { renewScreen } from '@/core/page/renewal'
import { getFailureWords } from '@/core/refusals'
import { t, tHtml } from '@/core/translations/translate'
import { heirs, pressedAt } from '@/services/actions'
import { openUnsent } from '@/services/drafts/unsentNotes'

function getTitle(record: object) {
  const { title, name, label } = record as Record<string, unknown>
  return [title, name, label].find((text): text is string => Boolean(text) && typeof text === 'string')
}

/**
 * The form of a record is left while `act` sends it: its writer reads that it goes on, and then how it ends, wherever they
 * are. `screen` is the state that lists such records, where that doesn't follow by itself.
 */
export function handOver(record: object, action: string, screen?: string) {
  const about = [toRaw(record), action]
  const say = (text: string) => Alert.showToast({ title: getTitle(record), text, about })
  say(tHtml('UI_GOES_ON'))
  const notes = openUnsent()
  const { title, address } = pressedAt.get(toRaw(record))!
  const words = getTitle(record) ?? title
  const key = `${address} ${words}`
  heirs.set(toRaw(record), (isDone, failure) => {
    // They read that they are signed out, and where to go on when they are back.
    if (failure?.status === 401) return notes.set(key, { at: Date.now(), key, words, title, address })
    if (failure) return say(tHtml('UI_LEFT_REFUSED', { reason: t(getFailureWords(failure)) }))
    if (!isDone) return Alert.dropToast(about) // they would rather go on writing
    say(tHtml('UI_LEFT_SAVED'))
    renewScreen(screen)
  })
}
