import { ask } from '@/core/alert/questions'
import { Panel } from '@/core/modal/panel'
import type { UserRef } from '@/core/user/records'
import { act } from '@/services/actions'
import { Achievement } from '@/services/campaigns/achievement/achievement'
import type { UserBadge } from '@/services/campaigns/achievement/records'

/** Gives a badge to somebody who hasn't earned it by the rules. */
class AwardService extends Panel {
  badge: UserBadge | null = null
  user: UserRef | null = null
  /** By badge: who has just got it. Its row says so. */
  readonly given = new Map<number, UserRef>()

  show(badge: UserBadge) {
    Object.assign(this, { badge, user: null })
    return ask(this.ask())
  }

  async assignToUser() {
    const { badge, user, given } = this
    if (!badge || !user) return
    const dialog = this.hold()
    given.clear()
    await act(user, 'award', {
      send: () => Achievement.postAssignAchievement(badge, user),
      settle: () => {
        given.set(badge.id, user)
        dialog.cancel()
      },
    })
  }
}

export const Award = new AwardService('assign_achievement')
