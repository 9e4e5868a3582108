import { Panel } from '@/core/modal/panel'
import type { Badge } from '@/core/user/records'

/** A badge as its notification tells of it. */
interface UnlockedBadge extends Partial<Badge> {
  title?: string
  subtitle?: string
}

/** Celebrates a badge that somebody has just earned. */
class DisplayAchievementService extends Panel {
  achievement: UnlockedBadge | null = null

  async createPanel({ achievement = null }: { achievement?: UnlockedBadge | null }) {
    if (!achievement) throw new Error('No achievement')
    this.achievement = achievement
    return this.ask()
  }
}

export const DisplayAchievement = new DisplayAchievementService('display_achievement')
