import { reactive, shallowRef, watch } from 'vue'
import { quietly } from '@/core/http'
import type { NavbarContext } from '@/core/navbar/records'
import { isWithin, Route } from '@/core/router/router'
import { afterFirstScreen } from '@/core/page/release'
import { WindowTitle } from '@/core/shell/windowTitle'
import { t } from '@/core/translations/translate'
import { confirmSignOut } from '@/core/user/signOut'
import { User } from '@/core/user/user'
import { Viewport } from '@/core/viewport'
import { DirectoryConfigs } from '@/services/people/organisation/directoryConfigs'

/** It also hears what the person's other windows have read. */
const withNotifications = afterFirstScreen(() => import('@/services/notifications/notifications'))

/** Of the page: its first screen is drawn without them. */
const channels = shallowRef<(typeof import('@/services/chat/channels'))['Channels']>()

export async function loadChannels() {
  const { Channels } = await import('@/services/chat/channels')
  channels.value = Channels
  return Channels.getChannels()
}

interface BarOptions {
  /** Of a preview: each shows one of the two forms, whatever the window's width. */
  looksLikePhone: () => boolean
  isPreview: boolean
}

/** What every entry of a bar asks about the person, their conversations and the place they are in. */
class BarContext implements NavbarContext {
  directoryLabel: string | null = null

  constructor(private options: BarOptions) {}

  private get channels() {
    return this.options.isPreview ? undefined : channels.value
  }

  get latestChannel() {
    return this.channels?.getLatest()
  }

  get user() {
    return User.getUserObject()
  }

  get isPreview() {
    return this.options.isPreview
  }

  isPhone() {
    return this.isPreview ? this.options.looksLikePhone() : Viewport.is('xs')
  }

  isActive(globs: string[]) {
    return isWithin(...globs)
  }

  /** Counts conversations, not messages. */
  getTotalUnreadMessages() {
    return this.channels?.getTotalUnreadMessages() ?? 0
  }

  hasUnreadNotifications() {
    return (this.user?.unread_notifications ?? 0) > 0
  }

  getUnreadNotifications() {
    return this.user?.unread_notifications
  }

  clearNotifications() {
    if (this.isPreview) return
    const newest = this.user?.notificationsData[0]
    withNotifications(({ Notifications }) => Notifications.resetPanelNotificationsCount(newest))
  }

  logoutUser() {
    confirmSignOut()
  }

  async loadDirectoryLabel() {
    const [config] = await DirectoryConfigs.getDirectoryConfigForUser()
    this.directoryLabel = config?.name ?? t('TOP_USERS')
  }
}

/** The bar's context, kept up to date while the bar is there. */
export function useBarContext(options: BarOptions) {
  const bar = reactive(new BarContext(options)) as BarContext
  const nothing = () => {}

  if (!options.isPreview)
    watch(
      [() => bar.getTotalUnreadMessages(), () => Route.previous],
      ([count]) => WindowTitle.setUnreadMessages(count),
      { immediate: true },
    )
  watch(
    () => Route.previous,
    () => {
      if (User.isLoggedIn() && User.hasRole('HAS_EMPLOYEE_DIRECTORY_V2'))
        quietly(bar.loadDirectoryLabel()).catch(nothing)
    },
    { immediate: true },
  )
  return bar
}
