import { toRaw, watch } from 'vue'
import { Alert } from '@/core/alert/alert'
import { runAll } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { getFailureWords } from '@/core/refusals'
import { reloadState, Route } from '@/core/router/router'
import { t, tHtml } from '@/core/translations/translate'
import { heirs } from '@/services/actions'
import { getPageTitle, openUnsent } from '@/services/drafts/unsentNotes'

/** Of the page: what the lists on the screen do. */
const lists = new Set<() => unknown>()

/** For a list: it loads again when a record is stored whose form was left. Returns its own undo. */
export function followLeft(load: () => unknown) {
  lists.add(load)
  return () => void lists.delete(load)
}

function renew(screen?: string) {
  if (lists.size) return runAll([...lists])
  const reload = () => void (screen && Route.name === screen && reloadState())
  // Nothing that is typed in a dialog is disturbed.
  if (Modal.hasModalOpened()) watch(() => Modal.hasModalOpened(), reload, { once: true })
  else reload()
}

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
  const note = { words: getTitle(record) ?? getPageTitle(), title: getPageTitle(), address: location.pathname }
  heirs.set(toRaw(record), (isDone, failure) => {
    // They read that they are signed out, and where to go on when they are back.
    if (failure?.status === 401) return notes.set(note.address, { ...note, key: note.address, at: Date.now() })
    if (failure) return say(tHtml('UI_LEFT_REFUSED', { reason: t(getFailureWords(failure)) }))
    if (!isDone) return Alert.dropToast(about) // they would rather go on writing
    say(tHtml('UI_LEFT_SAVED'))
    renew(screen)
  })
}
