import { Alert } from '@/core/alert/alert'
import { quietly, type ErrorBody } from '@/core/http'
import { go } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { Channels } from './channels'

interface Refusal {
  channel?: { id: number } | null
}

/** Opens the conversation with somebody, and creates it if there is none. */
export async function openChat(person: { id: number }) {
  const open = ({ id }: { id: number }) => void go('auth.chat.channel', { id })
  try {
    const channel = await quietly(Channels.addChannel({ users: [person] }))
    Channels.resetCache()
    open(channel)
  } catch (failure) {
    const { status, data } = failure as ErrorBody
    const known = status === 409 ? (data as Refusal | null)?.channel : null
    if (known) return open(known)
    const text = t(status === 409 ? 'UI_NO_CHAT_WITH_ONESELF' : 'UI_ERROR')
    Alert.showToast({ text, duration: 1500 })
  }
}
