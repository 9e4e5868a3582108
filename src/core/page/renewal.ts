import { watch } from 'vue'
import { runAll } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { reloadState, Route } from '@/core/router/router'

/** Of the page: what the lists on the screen do. */
const lists = new Set<() => unknown>()

/** For a list: it loads again when something is stored that its form no longer tells it. Returns its own undo. */
export function followLate(load: () => unknown) {
  lists.add(load)
  return () => void lists.delete(load)
}

/**
 * Its writer is asked to look on the page whether it is there. Where they write on the page itself, it stays as it is: they
 * would lose their words.
 */
export const renewUnsure = (screen: string) => void ((lists.size || Modal.hasModalOpened()) && renewScreen(screen))

/** Shows what may have been stored: on the screen that lists it, if somebody is still there. */
export function renewScreen(screen?: string) {
  if (lists.size) return runAll([...lists])
  const reload = () => void (screen && Route.name === screen && reloadState())
  // Nothing that is typed in a dialog is disturbed.
  if (Modal.hasModalOpened()) watch(() => Modal.hasModalOpened(), reload, { once: true })
  else reload()
}
