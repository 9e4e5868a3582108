import { tell, tellFailure } from '@/core/alert/questions'
import { quietly, type ErrorBody } from '@/core/http'
import { go } from '@/core/router/router'
import { Channels } from './channels'

interface Refusal {
  channel?: { id: number } | null
}

/** Opens the conversation with somebody, and creates it if there is none. */
export async function openChat(person: { id: number }) {
  const open = ({ id }: { id: number }) => void go('auth.chat.channel', { id })
  try {
    const channel = await quietly(Channels.addChannel({ users: [person] }))
    open(channel)
  } catch (failure) {
    const { status, data } = failure as ErrorBody
    const known = status === 409 ? (data as Refusal | null)?.channel : null
    if (known) return open(known)
    if (status === 409) tell('UI_NO_CHAT_WITH_ONESELF')
    else tellFailure(failure as ErrorBody, 'UI_ERROR')
  }
}
