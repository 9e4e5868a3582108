import { watch } from 'vue'
import { Sockets } from '@/core/sockets'
import { User } from '@/core/user/user'

/** Tells the others while somebody is writing. */
export function useTyping(getChannelId: () => number, getText: () => string | null) {
  let isTyping = false

  function tell(event: 'start_typing' | 'end_typing', channelId = getChannelId()) {
    isTyping = event === 'start_typing'
    const { id, first_name } = User.getUserObject() ?? {}
    Sockets.send(event, { user: isTyping ? { id, first_name } : { id }, channel: { id: channelId } })
  }

  // Sent or deleted: a message that waited for its files leaves by itself. Or another conversation takes the place.
  watch([getChannelId, getText], ([id, text], [before]) => {
    if (isTyping && (id !== before || !text)) tell('end_typing', before)
  })

  return {
    onInput: () => void (!isTyping && getText() && tell('start_typing')),
    onBlur: () => tell('end_typing'),
  }
}
