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

  function onInput() {
    if (isTyping !== Boolean(getText())) tell(isTyping ? 'end_typing' : 'start_typing')
  }

  return { onInput, onBlur: () => tell('end_typing'), onSent: () => isTyping && tell('end_typing') }
}
