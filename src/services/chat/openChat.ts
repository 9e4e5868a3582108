import { tell, tellFailure } from '@/core/alert/questions'
import { quietly, type ErrorBody } from '@/core/http'
import { go } from '@/core/router/router'
import { Channels } from './channels'

/** Opens the conversation with somebody, and creates it if there is none. */
export async function openChat(person: { id: number }) {
  try {
    const { id } = await quietly(Channels.addChannel({ users: [person] }))
    void go('auth.chat.channel', { id })
  } catch (failure) {
    if ((failure as ErrorBody).status === 409) tell('UI_NO_CHAT_WITH_ONESELF')
    else tellFailure(failure as ErrorBody, 'UI_ERROR')
  }
}
