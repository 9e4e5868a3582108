/*
 * Collects people and a name for a new chat, creates it, and answers the caller of `createPanel`
 * with the channel's id. An entry joins `sent` before its request and leaves it on success or when
 * it is given up. After a failure it is therefore still there for the next `createPanel`.
 */
import { Panel } from '@/core/modal/panel'
import { getReason } from '@/core/refusals'
import { ofPerson } from '@/core/user/person'
import type { UserRecord } from '@/core/user/records'
import { act, isActing } from '@/services/actions'
import { Channels } from '@/services/chat/channels'
import type { UserSuggestion } from '@/services/chat/records'
import { mayClose } from '@/components/chat/confirmClosing'
import { mayGo } from '@/components/ui/editing/closing'

interface NewChat {
  users: UserSuggestion[]
  name: string
}

/** Whoever has left one of these while it was being created finds it in the form again if that has failed. */
const sent = ofPerson(new Set<NewChat>())

/** Asks whom to talk to. */
class CreateChatService extends Panel<{ channelId: number }> {
  /** Never offered. */
  user: UserRecord | null = null
  chat: NewChat = { users: [], name: '' }

  createPanel({ user = null }: { user?: UserRecord | null } = {}) {
    // Passes over entries whose request is still running, so that one chat isn't edited while it
    // is being created.
    const left = [...sent].find((chat) => !isActing(chat, 'create'))
    Object.assign(this, { user, chat: left ?? { users: [], name: '' } })
    return this.ask()
  }

  async mayClose() {
    const { chat } = this
    // Undefined means that `mayGo` has not decided, and only then is the person asked.
    const isLeft = mayGo(chat, 'create')
    if (isLeft !== undefined) return isLeft
    const isGivenUp = await mayClose(Boolean(chat.users.length || chat.name))
    if (isGivenUp) sent.delete(chat)
    return isGivenUp
  }

  async create() {
    const { chat } = this
    const dialog = this.hold()
    const users = chat.users.map(({ id }) => ({ id }))
    // A name counts from two chosen people on; with one, whatever was typed is left out.
    const name = users.length > 1 ? chat.name.trim() : undefined
    sent.add(chat)
    await act(chat, 'create', {
      send: () => Channels.addChannel({ name, users }),
      settle: ({ id }) => {
        sent.delete(chat)
        dialog.send({ channelId: id })
      },
      failed: (failure) => (failure.status === 409 ? 'UI_NO_CHAT_WITH_ONESELF' : (getReason(failure) ?? 'UI_ERROR')),
    })
  }
}

export const CreateChat = new CreateChatService('create_channel')
