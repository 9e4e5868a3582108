import { list } from '@/core/answerShapes'
import { reactive } from 'vue'
import { getCache } from '@/core/cache'
import { noteChanges } from '@/core/changes'
import { apiPath, Http, type RequestOptions } from '@/core/http'
import { WindowTitle } from '@/core/shell/windowTitle'
import { NotedStore } from '@/core/storage'
import { ofPerson } from '@/core/user/person'
import { User } from '@/core/user/user'
import { notificationShape, stackedNotificationShape, type Notification } from './records'

const cache = getCache('notifications')
cache.removeAll()
const write = { changes: ['notifications', 'user'] } satisfies RequestOptions

/** What the person has read here. A list that was asked for before the server knew of it calls it unread. */
const read = ofPerson(new Set<number | undefined>())
function keepRead(notices: Notification[]) {
  for (const notice of notices) notice.read ||= read.has(notice.id)
  return notices
}

/** Changing this key informs the person's other windows. */
const changesKey = 'notifications.changes'

/** The person's notifications, and how many of them are new. */
class NotificationsService {
  /** Increases when another window has read notifications. */
  otherChanges = 0

  getAllByUser(limit = 40) {
    const options = { cache, params: { page: 1, limit }, reads: list(notificationShape) }
    return Http.get('/notifications/by/user', options).then(keepRead)
  }

  /** Those of one group. */
  getAllByUserByKey(key: string, limit = 40) {
    const address = apiPath`/notifications/by/user/${key}`
    return Http.get(address, { cache, params: { page: 1, limit }, reads: list(notificationShape) }).then(keepRead)
  }

  async getAllStackedByUser(limit = 40) {
    const options = { cache, params: { page: 1, limit }, reads: list(stackedNotificationShape) }
    const rows = await Http.get('/notifications/stacked/by/user', options)
    keepRead(rows.flatMap(({ type, data }) => (type === 'default' ? [data] : [])))
    return rows
  }

  async markNotificationAsRead({ id }: Pick<Notification, 'id'>, key: string | null = null) {
    read.add(id)
    const answer = await Http.put('/notification', { id, key }, { ...write, mayRepeat: true })
    this.tellWindows()
    return answer
  }

  async markAllNotificationsAsRead() {
    const answer = await Http.put('/notifications', undefined, { ...write, mayRepeat: true })
    this.tellWindows()
    return answer
  }

  /**
   * Called when the list is opened: resets the number of new notifications, and tells the server which one was the
   * newest. What somebody sees who assists the person is still news to them.
   */
  async resetPanelNotificationsCount(newest?: Partial<Pick<Notification, 'id'>>) {
    const user = User.getUserObject()
    if (!user || User.isSwitched()) return
    const hadNews = user.unread_notifications > 0
    user.unread_notifications = 0
    WindowTitle.setUnreadNotifications(0)
    const seen = newest?.id ? newest : (await this.getAllByUser(1))[0]
    if (seen?.id && Number(seen.id) !== Number(user.last_notification_id_viewed_from_panel)) {
      user.last_notification_id_viewed_from_panel = seen.id
      await User.updateUser({ last_notification_id_viewed_from_panel: seen.id }, { mayRepeat: true })
    }
    if (hadNews) this.tellWindows()
  }

  resetCache() {
    cache.removeAll()
  }

  /** Call it after the server has stored the change: the other windows then load it again. */
  private tellWindows() {
    NotedStore.set(changesKey, { userId: User.getUserObject()?.id, at: Date.now() })
  }

  sendNotification(notification: object) {
    return Http.post('/users/send/notifications', { notification }, { doubles: 'UI_MAY_BE_NOTIFIED' })
  }
}

export const Notifications = reactive(new NotificationsService()) as NotificationsService

NotedStore.onChange(changesKey, () => {
  const user = User.getUserObject()
  if (!user || NotedStore.get<{ userId: number }>(changesKey)?.userId !== user.id) return
  user.unread_notifications = 0
  noteChanges(write.changes)
  Notifications.otherChanges++
})
