import { getCache } from '@/core/cache'
import { Http } from '@/core/http'
import { WindowTitle } from '@/core/shell/windowTitle'
import { User } from '@/core/user/user'
import type { Notification } from './records'

const cache = getCache('notifications')

/** What concerns the person, and how much of it they have seen. */
class NotificationsService {
  getAllByUser(limit = 40) {
    return Http.get<Notification[]>('/notifications/by/user', { cache, params: { page: 1, limit } })
  }

  markNotificationAsRead({ id }: Pick<Notification, 'id'>, key: string | null = null) {
    return Http.put('/notification', { id, key })
  }

  markAllNotificationsAsRead() {
    return Http.put('/notifications')
  }

  /** Somebody looks at the list: nothing is new any more, and the server learns which notification was the newest. */
  async resetPanelNotificationsCount(newest?: Pick<Notification, 'id'>) {
    const user = User.getUserObject()
    if (!user) return
    user.unread_notifications = 0
    WindowTitle.setUnreadNotifications(0)
    const seen = newest ?? (await this.getAllByUser(1))[0]
    if (!seen || seen.id === user.last_notification_id_viewed_from_panel) return
    user.last_notification_id_viewed_from_panel = seen.id
    await User.updateUser(user)
  }

  resetCache() {
    cache.removeAll()
  }
}

export const Notifications = new NotificationsService()
