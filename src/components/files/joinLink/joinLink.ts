import { reactive } from 'vue'
import { Panel } from '@/core/modal/panel'

/** Asks for one web address. */
class JoinLinkService extends Panel<{ link: string }> {
  constructor() {
    super('join_link')
  }

  createPanel() {
    return this.ask()
  }
}

export const JoinLink = reactive(new JoinLinkService() as object) as JoinLinkService
