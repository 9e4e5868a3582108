import { computed, ref, watch } from 'vue'
import { getCache } from '@/core/cache'
import { quietly } from '@/core/http'
import { Navbar } from '@/core/navbar/navbar'
import { go } from '@/core/router/router'
import { hasState } from '@/core/router/states'
import { User } from '@/core/user/user'
import { Notifications } from '@/services/notifications/notifications'
import type { Notification } from '@/services/notifications/records'
import { getTarget } from './targets'

/** The person's latest notifications. Whoever sees the list has seen them: the counter goes back to zero. */
export function useNotifications(limit: number) {
  const notifications = ref<Notification[]>()
  const hasFailed = ref(false)

  async function load() {
    hasFailed.value = false
    try {
      notifications.value = await quietly(Notifications.getAllByUser(limit))
    } catch {
      hasFailed.value = !notifications.value
      return
    }
    Notifications.resetPanelNotificationsCount(notifications.value[0])
  }

  const newestLive = computed(() => User.getUserObject()?.notificationsData[0]?.id)
  watch(newestLive, load, { immediate: true })

  function forget() {
    User.resetCache()
    getCache('notifications').removeAll()
  }

  function follow(notification: Notification) {
    if (!notification.read) {
      notification.read = true
      forget()
      // Whatever is asked for before the server knows would show it as unread for minutes.
      Notifications.markNotificationAsRead(notification).then(forget)
    }
    Navbar.isModalNotificationsDisplayed = false
    const target = getTarget(notification)
    if (target && hasState(target.state)) go(target.state, target.params)
  }

  async function markAllAsRead() {
    const shown = [...(notifications.value ?? []), ...(User.getUserObject()?.notificationsData ?? [])]
    await Notifications.markAllNotificationsAsRead()
    for (const notification of shown) notification.read = true
    forget()
  }

  return { notifications, hasFailed, load, follow, markAllAsRead }
}
