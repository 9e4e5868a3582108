/*
 * Keeps the state of the phone's top bar: title, back target, search field, action buttons and
 * whether the bar is hidden. A screen fills it through the setters, and `removeAllButtons` clears
 * it for the next one. Apart from that, `init` ties it to the content area, whose scroll events
 * reach `onScroll` and are compared with the last known position. Everything goes through the one
 * reactive `Top`, so plain assignments in the methods redraw what shows them.
 */
import { reactive } from 'vue'
import { Config } from '@/core/config/config'
import { goBack, Route, type Params } from '@/core/router/router'
import { WindowTitle } from './windowTitle'

export interface BackButton {
  targetState: string
  targetParams: Params
}

interface SearchBar {
  /** The screen that the quick search leads to. Without one, the field searches the open screen. */
  searchState?: string
  searchParam?: string
  searchQuery?: string | null
  /** The placeholder of the search field. */
  label?: string
}

export interface TopButton {
  icon: string | null
  text: string | null
  callback: (() => void) | null
}

export interface BackButtonOptions {
  targetState?: string
  targetParams?: Params
  fallbackState?: string
  fallbackParams?: Params
}

/** The top bar of phones: each screen sets it up when it opens. */
class TopService {
  title = { text: '' }
  backButton: BackButton | null = null
  searchBar: SearchBar | null = null
  actionButtons: TopButton[] = []
  /** The bar slides away while one scrolls down. */
  isHidden = false
  scrollableElScrollTop = 0
  private lastDirection: 'up' | 'down' | null = null

  constructor() {
    this.title = this.getInitialTitle()
  }

  /** Follows the scrolling of the shell's content area. Returns its own undo. */
  init(content: HTMLElement | null) {
    this.lastDirection = null
    this.isHidden = false
    this.scrollableElScrollTop = content?.scrollTop ?? 0
    // The arrow function keeps the reactive `Top` as `this`, and the undo needs this same
    // reference to remove the listener.
    const onScroll = () => this.onScroll(content!.scrollTop)
    content?.addEventListener('scroll', onScroll, { passive: true })
    return () => content?.removeEventListener('scroll', onScroll)
  }

  getTitle() {
    return this.title
  }

  setTitle(text: string, alsoWindow = true) {
    // A new object replaces the old one, so a result of `getTitle()` kept from before doesn't
    // follow.
    this.title = { text }
    if (alsoWindow) WindowTitle.setSubtitle(text)
  }

  addSearchBar({ searchState, searchParam, searchQuery = null, label }: SearchBar) {
    this.searchBar = { searchState, searchParam, searchQuery, label }
    return this.searchBar
  }

  getSearchBar() {
    return this.searchBar
  }

  hasSearchBar() {
    return this.searchBar !== null
  }

  addBackButton(options: BackButtonOptions = {}) {
    // The target is settled now, not at the click: a later change of `Route.previous` doesn't move
    // it.
    this.backButton = this.chooseBackTarget(options)
    return this.backButton
  }

  hasBackButton() {
    return this.backButton !== null
  }

  backButtonClicked() {
    if (!this.backButton) return
    const { targetState, targetParams } = this.backButton
    goBack(targetState, targetParams)
  }

  /** The button added last comes first. */
  addActionButton({ icon = null, text = null, callback = null }: Partial<TopButton>) {
    this.actionButtons.unshift({ icon, text, callback })
    // Read back from the array, the button is its reactive version: changes to it show in the bar.
    return this.actionButtons[0]
  }

  getActionButtons() {
    return this.actionButtons
  }

  getActionButtonType(button: TopButton) {
    return button.icon ? 'icon' : 'text'
  }

  actionButtonClicked(button: TopButton) {
    button.callback?.()
  }

  /**
   * Clears the title and the search bar as well, but leaves the window title and the scroll state
   * alone.
   */
  removeAllButtons() {
    this.title = this.getInitialTitle()
    this.backButton = null
    this.searchBar = null
    this.actionButtons = []
  }

  onScroll(position: number) {
    const direction = position > this.scrollableElScrollTop ? 'down' : 'up'
    if (direction !== this.lastDirection) this.isHidden = direction === 'down'
    this.lastDirection = direction
    // Browsers with elastic scrolling report positions below 0; kept as they are, the spring back
    // to 0 would count as a way down.
    this.scrollableElScrollTop = Math.max(0, position)
  }

  /** Nobody scrolls by themselves: the bar stays. */
  scrollFor(area: Element, position: number) {
    area.scrollTop = position
    // Noted before the scroll event comes, so `onScroll` finds no step down. It is read back
    // because the browser limits it: 5000 becomes 1200 if the area ends there.
    if (area.id === 'content') this.scrollableElScrollTop = area.scrollTop
  }

  private getInitialTitle() {
    return { text: Config.title || 'Quorvel' }
  }

  private chooseBackTarget({
    targetState,
    targetParams,
    fallbackState,
    fallbackParams,
  }: BackButtonOptions): BackButton {
    if (targetState) return { targetState, targetParams: targetParams ?? {} }
    if (targetParams) return { targetState: Route.name, targetParams }
    const { name, params } = Route.previous
    // After a reload the screen before can be the open one, and going back would lead nowhere.
    if (name && name !== Route.name) return { targetState: name, targetParams: params }
    if (fallbackState) return { targetState: fallbackState, targetParams: fallbackParams ?? {} }
    return { targetState: Config.getHomeStateName(), targetParams: {} }
  }
}

export const Top = reactive(new TopService()) as TopService
