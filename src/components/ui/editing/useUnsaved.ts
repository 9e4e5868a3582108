import { onBeforeUnmount, onScopeDispose, watch } from 'vue'
import { later } from '@/core/later'
import { askBeforeLeaving } from '@/core/start/leaving'

interface Editor {
  isChanged: () => boolean
  /** The changes arrive without the page. */
  isSaving?: () => boolean
  keepDraft: () => void
  leave: () => void
}

const pause = 400

/** Keeps a draft of what somebody changes in a form, and asks before they leave it. */
export function useUnsaved(editor: Editor, getModel: () => unknown, isOpen = () => true) {
  const keep = () => void (isOpen() && editor.keepDraft())
  let forgetPause = () => {}
  watch(
    getModel,
    () => {
      forgetPause()
      forgetPause = later(keep, pause)
    },
    { deep: true },
  )
  onBeforeUnmount(() => forgetPause())
  onScopeDispose(
    askBeforeLeaving({
      isThere: () => isOpen() && editor.isChanged(),
      question: 'UI_LEAVE_CHANGES',
      isOnItsWay: () => editor.isSaving?.() ?? false,
      keep,
      forget: () => editor.leave(),
    }),
  )
}
