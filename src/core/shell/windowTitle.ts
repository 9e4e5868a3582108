import { reactive } from 'vue'
import { Config } from '@/core/config/config'
import { Route } from '@/core/router/router'
import { t } from '@/core/translations/translate'

const separator = ' · '

/** The browser tab's title, with the unread counts before it. Its subtitle names the open screen. */
class WindowTitleService {
  unread_notifications = 0
  unread_messages = 0
  subtitle: string | null = null

  setSubtitle(subtitle: string | null) {
    this.subtitle = subtitle
    this.update()
  }

  setUnreadNotifications(count: number) {
    this.unread_notifications = count
    this.update()
  }

  setUnreadMessages(count: number) {
    this.unread_messages = count
    this.update()
  }

  getTitle() {
    const page = Number(Route.params.page)
    const unread = this.unread_notifications + this.unread_messages
    const parts = [this.subtitle, page > 1 && `${t('UI_PAGE_LABEL')} ${page}`, Config.window_title || Config.title]
    return `${unread > 0 ? `(${unread}) ` : ''}${parts.filter(Boolean).join(separator)}`
  }

  update() {
    document.title = this.getTitle()
  }

  reset() {
    this.unread_notifications = 0
    this.unread_messages = 0
    this.subtitle = null
    this.update()
  }
}

export const WindowTitle = reactive(new WindowTitleService())
