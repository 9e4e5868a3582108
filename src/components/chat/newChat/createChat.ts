import { reactive } from 'vue'
import { Panel } from '@/core/modal/panel'
import type { UserRecord } from '@/core/user/records'

/** Asks whom to talk to. */
class CreateChatService extends Panel<{ channelId: number }> {
  /** Never offered. */
  user: UserRecord | null = null
  /** Somebody has chosen or typed something. */
  isBegun = false

  constructor() {
    super('create_channel')
  }

  createPanel({ user = null }: { user?: UserRecord | null } = {}) {
    Object.assign(this, { user, isBegun: false })
    return this.ask()
  }
}

export const CreateChat = reactive(new CreateChatService()) as CreateChatService
