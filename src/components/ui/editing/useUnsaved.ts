import { onBeforeUnmount, onScopeDispose, watch } from 'vue'
import { later } from '@/core/later'
import { Route } from '@/core/router/router'
import { askBeforeLeaving } from '@/core/page/leaving'
import { User } from '@/core/user/user'
import { isActing } from '@/services/actions'
import { handOver } from './left'

interface Editor {
  isChanged: () => boolean
  /** Where a form saves several records one by one: those with changes. */
  getChanged?: () => object[]
  /** Returns false where some of it stays out. */
  keepDraft: () => unknown
  /** Somebody gives their changes up, or their session has ended. What is on its way is kept until it is answered. */
  leave: () => void
  /** Takes a dialog off the page. */
  close?: () => void
}

const pause = 400

/**
 * Keeps a draft of what somebody changes in a form, and asks before they leave it. What is sent with
 * `act(record, 'save', …)` goes on without the form: nobody is asked, and its end is told wherever they are.
 */
export function useUnsaved(editor: Editor, getModel: () => unknown, isOpen?: () => boolean) {
  const isThere = () => isOpen?.() ?? true
  const keep = () => isThere() && editor.keepDraft()
  const getSent = () => editor.getChanged?.() ?? [getModel() as object]
  const isOnItsWay = () => {
    const sent = getSent()
    return sent.length > 0 && sent.every((record) => record && isActing(record, 'save'))
  }
  let forgetPause = () => {}
  watch(
    getModel,
    () => {
      forgetPause()
      forgetPause = later(keep, pause)
    },
    { deep: true },
  )
  /** The screen on which a dialog was opened: it lists the record. */
  let screen: string | undefined
  if (isOpen) watch(isOpen, (is) => is && (screen = Route.name), { immediate: true })

  function leave(isAgreed: boolean) {
    if (!isThere()) return
    const isSent = User.isLoggedIn() && isOnItsWay() // a session that ends is told by itself
    if (isSent) for (const record of getSent()) handOver(record, 'save', screen)
    // It may have been refused on the way to the next screen.
    else if (isAgreed || !editor.isChanged()) return editor.leave()
    keep()
    editor.close?.()
  }
  onBeforeUnmount(() => forgetPause())
  onScopeDispose(
    askBeforeLeaving({
      isThere: () => isThere() && editor.isChanged(),
      question: 'UI_LEAVE_CHANGES',
      isOnItsWay,
      keep,
      forget: leave,
    }),
  )
}
