import { Panel } from '@/core/modal/panel'

/** Asks for one web address. */
class JoinLinkService extends Panel<{ link: string }> {
  createPanel() {
    return this.ask()
  }
}

export const JoinLink = new JoinLinkService('join_link')
