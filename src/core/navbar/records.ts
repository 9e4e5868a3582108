import type { Params } from '../router/router'

/** What an entry's functions may ask the bar that shows it. */
export interface NavbarContext {
  isActive(globs: string[]): boolean
  getTotalUnreadMessages(): number
  hasUnreadNotifications(): boolean
  getUnreadNotifications(): number | undefined
  clearNotifications(): void
  logoutUser(): void
  directoryLabel: string | null
  channels: { id: number; unread?: number | string | null; is_muted?: boolean; mute_until_at?: string | null }[]
}

/** One item of a navigation bar. */
export interface NavbarEntry {
  name?: string
  params?: Params
  icon?: string
  getIcon?: (bar: NavbarContext, entry: NavbarEntry) => string | undefined
  label?: string
  getLabel?: (bar: NavbarContext, entry: NavbarEntry) => string | null | undefined
  image?: string
  classes?: string | string[]
  styles?: Record<string, string>
  /** The partial shown inside the entry while it is open. */
  template?: string
  callback?: (bar: NavbarContext, entry: NavbarEntry) => void
  hasBadge?: (bar: NavbarContext, entry: NavbarEntry) => boolean
  getBadge?: (bar: NavbarContext, entry: NavbarEntry) => number | string | null | undefined
  isActive?: (bar: NavbarContext, entry: NavbarEntry) => boolean
  isVisible?: (bar: NavbarContext, entry: NavbarEntry) => boolean
  children?: NavbarEntry[]
  isClicked?: boolean
  springboard?: boolean
  visibility?: 'all' | 'web' | 'mobile'
}

/** How an entry that leads to a state looks and behaves; declared beside the state. */
export interface NavbarDescriptor {
  getLabel?: (bar: NavbarContext) => string | null | undefined
  getAdminLabel?: (bar?: NavbarContext) => string
  getUserLabel?: (bar: NavbarContext) => string
  getCallback?: (bar: NavbarContext, entry: NavbarEntry) => void
  getClasses?: () => string
  getTemplate?: () => string
  hasBadge?: (bar: NavbarContext, entry: NavbarEntry) => boolean
  getBadge?: (bar: NavbarContext, entry: NavbarEntry) => number | string | null | undefined
  isActive: (bar: NavbarContext, entry: NavbarEntry) => boolean
  isVisible: (bar: NavbarContext, entry: NavbarEntry) => boolean
}
