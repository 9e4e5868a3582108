import { reactive } from 'vue'
import { Panel } from '@/core/modal/panel'
import type { UserRecord } from '@/core/user/records'

/** Asks whom to talk to. */
class CreateChatService extends Panel<{ channelId: number }> {
  /** Never offered. */
  user: UserRecord | null = null

  constructor() {
    super('create_channel')
  }

  createPanel({ user = null }: { user?: UserRecord | null } = {}) {
    this.user = user
    return this.ask()
  }
}

export const CreateChat = reactive(new CreateChatService()) as CreateChatService
