import { reactive } from 'vue'
import { getCache } from '@/core/cache'
import { Http } from '@/core/http'
import { WindowTitle } from '@/core/shell/windowTitle'
import { LastingStore } from '@/core/storage'
import { User } from '@/core/user/user'
import type { Notification, StackedNotification } from './records'

const cache = getCache('notifications')
cache.removeAll()

/** What the person's other windows hear of. */
const changesKey = 'notifications.changes'

/** What concerns the person, and how much of it they have seen. */
class NotificationsService {
  /** Rises when another window has seen or read something. */
  otherChanges = 0

  getAllByUser(limit = 40) {
    return Http.get<Notification[]>('/notifications/by/user', { cache, params: { page: 1, limit } })
  }

  /** Those of one group. */
  getAllByUserByKey(key: string, limit = 40) {
    const address = `/notifications/by/user/${encodeURIComponent(key)}`
    return Http.get<Notification[]>(address, { cache, params: { page: 1, limit } })
  }

  getAllStackedByUser(limit = 40) {
    return Http.get<StackedNotification[]>('/notifications/stacked/by/user', { cache, params: { page: 1, limit } })
  }

  async markNotificationAsRead({ id }: Pick<Notification, 'id'>, key: string | null = null) {
    const answer = await Http.put('/notification', { id, key })
    this.tellWindows()
    return answer
  }

  async markAllNotificationsAsRead() {
    const answer = await Http.put('/notifications')
    this.tellWindows()
    return answer
  }

  /** Somebody looks at the list: nothing is new any more, and the server learns which notification was the newest. */
  async resetPanelNotificationsCount(newest?: Partial<Pick<Notification, 'id'>>) {
    const user = User.getUserObject()
    if (!user) return
    const hadNews = user.unread_notifications > 0
    user.unread_notifications = 0
    WindowTitle.setUnreadNotifications(0)
    const seen = newest?.id ? newest : (await this.getAllByUser(1))[0]
    if (seen?.id && Number(seen.id) !== Number(user.last_notification_id_viewed_from_panel)) {
      user.last_notification_id_viewed_from_panel = seen.id
      await User.updateUser({ last_notification_id_viewed_from_panel: seen.id })
    }
    if (hadNews) this.tellWindows()
  }

  resetCache() {
    cache.removeAll()
  }

  /** Called once the server has stored the change, since the other windows then ask it. */
  private tellWindows() {
    LastingStore.set(changesKey, { userId: User.getUserObject()?.id, at: Date.now() })
  }
}

export const Notifications = reactive(new NotificationsService()) as NotificationsService

LastingStore.onChange(changesKey, () => {
  const user = User.getUserObject()
  if (!user || LastingStore.get<{ userId: number }>(changesKey)?.userId !== user.id) return
  user.unread_notifications = 0
  Notifications.resetCache()
  User.resetCache()
  Notifications.otherChanges++
})
