import { reactive } from 'vue'
import { Modal } from '@/core/modal/modal'
import type { UserRef } from '@/core/user/records'
import { act } from '@/services/actions'
import { Achievement } from '@/services/campaigns/achievement/achievement'
import type { UserBadge } from '@/services/campaigns/achievement/records'

/** Gives a badge to somebody who hasn't earned it by the rules. */
class AwardService {
  readonly modalName = 'assign_achievement'
  badge: UserBadge | null = null
  user: UserRef | null = null

  open(badge: UserBadge) {
    Object.assign(this, { badge, user: null })
    Modal.open(this.modalName)
  }

  async assignToUser() {
    const { badge, user } = this
    if (!badge || !user) return
    await act(badge, 'award', {
      send: () => Achievement.postAssignAchievement(badge, user),
      settle: () => Modal.close(this.modalName),
    })
  }
}

export const Award = reactive(new AwardService())
