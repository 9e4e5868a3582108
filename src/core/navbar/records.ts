import type { Params } from '@/core/router/router'
import type { UserRecord } from '@/core/user/records'

/** What the functions of an entry can ask about the bar that shows it. */
export interface NavbarContext {
  user: UserRecord | null
  /** Also true while somebody composes a phone's bar on a wide screen. */
  isPhone(): boolean
  /** Somebody is composing the bar: its menus open, but no entry leads away or is marked as seen. */
  isPreview: boolean
  /** Whether the current state lies within one of the globs. */
  isActive(globs: string[]): boolean
  getTotalUnreadMessages(): number
  hasUnreadNotifications(): boolean
  getUnreadNotifications(): number | undefined
  clearNotifications(): void
  logoutUser(): void
  /** Null until the platform has said how it names its directory. */
  directoryLabel: string | null
  /** The conversation with the latest message. */
  latestChannel: { id: number } | undefined
}

/** Badges of one kind change their colour together, wherever they are shown. */
export type DotKind = 'mission' | 'realization' | 'essentials'
export type DotColor = 'transparent' | 'grey' | 'tomato'

/** One item of a navigation bar. */
export interface NavbarEntry {
  /** The state that it leads to. The entry is hidden until that state is registered. */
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
  /** Called instead of going to the state. */
  callback?: (bar: NavbarContext, entry: NavbarEntry) => void
  hasBadge?: (bar: NavbarContext, entry: NavbarEntry) => boolean
  getBadge?: (bar: NavbarContext, entry: NavbarEntry) => number | string | null | undefined
  /** Colours of the badges without a number, by their kind. */
  dots?: Partial<Record<DotKind, DotColor | null>>
  isActive?: (bar: NavbarContext, entry: NavbarEntry) => boolean
  isVisible?: (bar: NavbarContext, entry: NavbarEntry) => boolean
  children?: NavbarEntry[]
  isClicked?: boolean
  springboard?: boolean
  visibility?: 'all' | 'web' | 'mobile'
}

/** How an entry that leads to a state looks and behaves. */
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
