import { reactive, watch } from 'vue'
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
  }

  setUnreadNotifications(count: number) {
    this.unread_notifications = count
  }

  setUnreadMessages(count: number) {
    this.unread_messages = count
  }

  getTitle() {
    const page = Number(Route.params.page)
    const unread = this.unread_notifications + this.unread_messages
    const parts = [this.subtitle, page > 1 && `${t('UI_PAGE_LABEL')} ${page}`, Config.window_title || Config.title]
    return `${unread > 0 ? `(${unread}) ` : ''}${parts.filter(Boolean).join(separator)}`
  }

  reset() {
    this.unread_notifications = 0
    this.unread_messages = 0
    this.subtitle = null
  }
}

export const WindowTitle = reactive(new WindowTitleService())

// A page that sets its title in an effect doesn't follow it: what opens above the page sets one, too.
watch(
  () => WindowTitle.getTitle(),
  (title) => (document.title = title),
  { flush: 'sync' },
)
