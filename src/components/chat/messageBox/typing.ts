import { onScopeDispose, watch } from 'vue'
import { Sockets } from '@/core/sockets'
import { User } from '@/core/user/user'

/** Tells the others while somebody is writing. */
export function useTyping(channelId: number, getText: () => string | null) {
  let isTyping = false

  function tell(event: 'start_typing' | 'end_typing') {
    isTyping = event === 'start_typing'
    const { id, first_name } = User.getUserObject() ?? {}
    Sockets.send(event, { user: isTyping ? { id, first_name } : { id }, channel: { id: channelId } })
  }

  // The text also goes without a key: a press sends it.
  watch(getText, (text) => isTyping && !text && tell('end_typing'))

  // For the server, who has lost the line has stopped.
  const stopListening = Sockets.on('connect', () => isTyping && tell('start_typing'))

  // Browsers don't always tell that a field has lost the focus when it is removed.
  const leave = () => isTyping && tell('end_typing')
  addEventListener('pagehide', leave)
  onScopeDispose(() => {
    removeEventListener('pagehide', leave)
    stopListening()
    leave()
  })

  return {
    onInput: () => void (!isTyping && getText() && tell('start_typing')),
    onBlur: () => tell('end_typing'),
  }
}
