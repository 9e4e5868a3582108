import { onScopeDispose, watch } from 'vue'
import { later } from '@/core/later'
import { watchPerson } from '@/core/user/person'
import { hasAttention } from '@/core/windowFocus'
import type { Conversation } from '@/services/chat/conversation'

/** Waits a moment after a new message, so that several in a row are marked as read together. */
const pauseAfterNews = 5000
const pauseBeforeTelling = 200

/** A conversation is read once its messages have been on the screen of the window that the person works in. */
export function useReading(conversation: Conversation) {
  let cancel = () => {}
  const isSame = watchPerson()
  const isSeen = () => conversation.areMessagesLoaded && !conversation.failure && conversation.isAtEnd && hasAttention()

  /** The line above the first unread message stays: whoever has just come looks for it. */
  function markAsRead() {
    cancel()
    if (conversation.hasNews) later(() => isSame() && conversation.markAsRead(), pauseBeforeTelling)
  }

  watch(
    () => conversation.areMessagesLoaded && conversation.info !== null,
    (isThere) => isThere && hasAttention() && conversation.hasNews && conversation.markAsRead(),
    { immediate: true },
  )
  watch([() => conversation.arrivals, hasAttention, () => conversation.isAtEnd], () => {
    if (!isSeen()) return
    cancel()
    if (conversation.hasNews) cancel = later(() => isSeen() && markAsRead(), pauseAfterNews)
  })
  const onPageHide = () => isSeen() && conversation.hasNews && conversation.markAsRead()
  addEventListener('pagehide', onPageHide)
  onScopeDispose(() => {
    removeEventListener('pagehide', onPageHide)
    cancel()
    if (isSeen()) markAsRead()
  })
}
