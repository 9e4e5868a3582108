import { onScopeDispose, reactive, watch } from 'vue'
import { Dispatcher } from '@/core/dispatcher'
import { quietly } from '@/core/http'
import type { NavbarContext } from '@/core/navbar/records'
import { isWithin, Route } from '@/core/router/router'
import { WindowTitle } from '@/core/shell/windowTitle'
import { t } from '@/core/translations/translate'
import { confirmSignOut } from '@/core/user/signOut'
import { User } from '@/core/user/user'
import { Viewport } from '@/core/viewport'
import { toMoment } from '@/filters/dates'
import type { ChatChannel, ChatMessage } from '@/services/chat/records'
import { Channels } from '@/services/chat/channels'
import { DirectoryConfigs } from '@/services/people/organisation/directoryConfigs'
import { Notifications } from '@/services/notifications/notifications'

/** For a time, or until the person changes it. */
const isMuted = ({ is_muted, mute_until_at }: ChatChannel) =>
  Boolean(is_muted && (!mute_until_at || toMoment(mute_until_at).isAfter(toMoment())))

interface BarOptions {
  channelsResolver?: Promise<ChatChannel[]>
  looksLikePhone: () => boolean
  isPreview: boolean
}

/** What every entry of a bar asks about the person, their conversations and the place they are in. */
class BarContext implements NavbarContext {
  channels: ChatChannel[] = []
  directoryLabel: string | null = null

  constructor(private options: BarOptions) {}

  get user() {
    return User.getUserObject()
  }

  get isPreview() {
    return this.options.isPreview
  }

  isPhone() {
    return this.options.looksLikePhone() || Viewport.is('xs')
  }

  isActive(globs: string[]) {
    return isWithin(...globs)
  }

  /** Counts conversations, not messages. */
  getTotalUnreadMessages() {
    return this.channels.filter((channel) => Number(channel.unread) > 0 && !isMuted(channel)).length
  }

  hasUnreadNotifications() {
    return (this.user?.unread_notifications ?? 0) > 0
  }

  getUnreadNotifications() {
    return this.user?.unread_notifications
  }

  clearNotifications() {
    if (!this.isPreview) Notifications.resetPanelNotificationsCount(this.user?.notificationsData[0])
  }

  logoutUser() {
    confirmSignOut()
  }

  showChannels(channels: ChatChannel[]) {
    this.channels = channels
    this.sortChannels()
  }

  receiveMessage({ channel: { id } = { id: 0 }, created_at, user }: ChatMessage) {
    const channel = this.channels.find((each) => each.id === id)
    if (!channel) return
    channel.last_message = { ...channel.last_message, created_at } as ChatMessage
    this.sortChannels()
    const isOpen = Route.name === 'auth.chat.channel' && Number(Route.params.id) === id
    if (!isOpen && !User.isMe(user.id)) channel.unread = Number(channel.unread ?? 0) + 1
  }

  markChannelRead({ channelId }: { channelId: number }) {
    const channel = this.channels.find(({ id }) => id === channelId)
    if (!channel) return
    channel.unread = 0
    Channels.resetCache()
  }

  async loadDirectoryLabel() {
    const [config] = await DirectoryConfigs.getDirectoryConfigForUser()
    this.directoryLabel = config?.name ?? t('TOP_USERS')
  }

  private sortChannels() {
    const getTime = ({ last_message }: ChatChannel) => (last_message ? toMoment(last_message.created_at).valueOf() : 0)
    this.channels.sort((one, other) => getTime(other) - getTime(one))
  }
}

/** The bar's context, kept up to date while the bar is there. */
export function useBarContext(options: BarOptions) {
  const bar = reactive(new BarContext(options)) as BarContext
  const { channelsResolver } = options
  const nothing = () => {}

  if (channelsResolver && User.isLoggedIn() && User.hasRole('HAS_CHANNELS')) {
    channelsResolver.then((channels) => bar.showChannels(channels), nothing)
    const stopListening = [
      Dispatcher.addListener<ChatMessage>('post_message', (message) => bar.receiveMessage(message)),
      Dispatcher.addListener<{ channelId: number }>(`user_${bar.user?.id}_read_channel`, (read) =>
        bar.markChannelRead(read),
      ),
    ]
    onScopeDispose(() => stopListening.forEach((stop) => stop()))
    watch(
      () => bar.getTotalUnreadMessages(),
      (count) => WindowTitle.setUnreadMessages(count),
    )
  }
  if (User.isLoggedIn() && User.hasRole('HAS_EMPLOYEE_DIRECTORY_V2')) quietly(bar.loadDirectoryLabel()).catch(nothing)
  return bar
}
