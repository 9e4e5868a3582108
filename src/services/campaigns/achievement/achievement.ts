/*
 * Reads and stores badges, ranks and positions through `Http`, with shapes that describe most of
 * the answers. Several reads share the cache named "achievements"; the methods that post leave it
 * as it is, and `resetCache` empties it.
 */
import { list, maybe, shape, text } from '@/core/answerShapes'
import { getCache } from '@/core/cache'
import { apiPath, Http } from '@/core/http'
import type { Badge, UserRecord, UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import { colors } from '@/services/colors'
import {
  badgeCategoryShape,
  positionShape,
  rankingEntryShape,
  userBadgeShape,
  type BadgeCategory,
  type UserBadge,
} from './records'

const cache = getCache('achievements')
// Runs once, when the module is first loaded, so the service starts with nothing kept under this
// name.
cache.removeAll()

/** Badges, and who has earned the most points. */
class AchievementService {
  resetCache() {
    cache.removeAll()
  }

  getCategories() {
    return Http.get('/achievement/categories', { reads: list(badgeCategoryShape) })
  }

  getAllRoutes() {
    return Http.get<{ post: string[] }>('/all/routes', { cache, reads: shape({ post: list(text) }) })
  }

  /** The server expects the text "null" when no person is meant. */
  getAllAchievements(userId: number | null = null) {
    return Http.get('/achievements/list', { params: { userId: String(userId) }, reads: list(userBadgeShape) })
  }

  getGlobalRank() {
    return Http.get('/global/rank', { cache, reads: list(rankingEntryShape) })
  }

  getMyPosition() {
    return Http.get('/my/position', { cache, reads: positionShape })
  }

  getPosition({ id }: Pick<UserRef, 'id'>) {
    return Http.get(apiPath`/position/user/${id}`, { cache, reads: positionShape })
  }

  /** An answer without an id means that all badges are unlocked. */
  getRandomLockedAchievement() {
    // Callers have to expect null as well as an object without an id. The shared cache is used
    // here too, so a later call can return the same badge instead of a new pick.
    return Http.get<Partial<UserBadge> | null>('/random/achievement/locked', {
      cache,
      reads: maybe(userBadgeShape),
    })
  }

  postAchievement(badge: Partial<Omit<UserBadge, 'category'>> & { category?: number }) {
    // True only for a badge that has no id yet; for one with id 7 it is false.
    return Http.post<UserBadge>('/achievements', badge, { doubles: !badge.id })
  }

  /** Its badges are stored one by one. */
  postCategory({ achievements: _badges, ...category }: Partial<BadgeCategory>) {
    // The category is nested under its own key, whereas `postAchievement` sends the badge itself
    // as the body.
    return Http.post<BadgeCategory>('/achievements/categories', { category }, { doubles: !category.id })
  }

  postAssignAchievement({ id }: Pick<UserBadge, 'id'>, user: Pick<UserRef, 'id'>) {
    return Http.post('/assigns/achievements', { user_id: user.id, achievement_id: id }, { doubles: false })
  }

  getColors() {
    return colors
  }

  getShapes(): Badge['shape'][] {
    return ['octagram', 'hexagon']
  }

  getTargets() {
    // The id is the place in this list, and it has to match `target` of `UserBadge`: 0 everybody,
    // 1 the staff, 2 people from outside. Reordering the names would change what a stored target
    // means.
    return ['UI_ALL', 'UI_INTERNAL_LABEL', 'UI_EXTERNAL_LABEL'].map((name, id) => ({ id, name }))
  }

  /** Chooses the badge that is shown beside a person's picture everywhere. */
  async setUserAchievement(user: UserRecord, badge: UserBadge) {
    const achievement = { id: badge.user_achievement_id ?? undefined, achievement: badge }
    // Has to come before the assignment: if the update fails, the error reaches the caller and
    // `user` keeps its former badge.
    await User.updateUser({ achievement })
    user.user_achievement = achievement
  }
}

export const Achievement = new AchievementService()
