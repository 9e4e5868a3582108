import { nextTick, reactive } from 'vue'
import { state as deviceState } from '@/core/device/state'
import { firstScreen } from '@/core/firstScreen'
import { later, wait, whenPainted } from '@/core/later'
import { areOthersMissing, loadOtherAreas } from '@/core/otherAreas'
import type { ComponentLoader } from '@/core/router/views'
import { tellMissing } from '@/core/page/release'
import { onPersonChange } from '@/core/user/person'
import { holdTyping, releaseTyping } from './typingAhead'

export interface ModalOptions {
  /** From 600 px up without backdrop, header and background. */
  isSidebar?: boolean
  isFullscreen?: boolean
  isDesktopHeight80?: boolean
  /** As high as its content, also on a phone. False for a content that brings its own scrolling list. */
  isShort?: boolean
  canScroll?: boolean
  clickOutsideToDismiss?: boolean
  hasPaddedContent?: boolean
  hasFlexContent?: boolean
  showPrevButton?: boolean
  /** False for screens that bring their own way out. */
  hasHeader?: boolean
  zIndex?: number
  customClasses?: string | string[] | null
  /** The arrow that leads back, and the browser's back button. Without one, that does the same as the cross. */
  prevCallback?: () => void
  /** Asked before the dialog is closed by Escape, its cross or a click beside it. */
  mayClose?: () => boolean | Promise<boolean>
  closeCallback?: () => void
}

export interface ModalRecord extends Required<ModalOptions> {
  name: string
  computedZIndex: number
  isOpen: boolean
  /** It is done, and takes no press any more until it has gone. */
  isClosing: boolean
  /** Opened without a backdrop; doesn't count as an open dialog. */
  invisible: boolean
  /** Rises with every opening, so that the one opened last is known. */
  openedAs: number
}

export const toModalRecord = (name: string, options: ModalOptions = {}): ModalRecord => ({
  isSidebar: false,
  isFullscreen: false,
  isDesktopHeight80: false,
  isShort: true,
  canScroll: true,
  clickOutsideToDismiss: true,
  hasFlexContent: false,
  showPrevButton: false,
  hasHeader: true,
  customClasses: null,
  prevCallback: () => void (options.hasHeader !== false && Modal.dismiss(name)),
  mayClose: () => true,
  closeCallback: () => {},
  ...options,
  zIndex: options.zIndex ?? 300,
  hasPaddedContent: Boolean(options.hasPaddedContent || options.isSidebar || options.hasFlexContent),
  name,
  computedZIndex: options.zIndex ?? 300,
  isOpen: false,
  isClosing: false,
  invisible: false,
  openedAs: 0,
})

/** A dialog that every screen can open. The root mounts it on its first opening, or soon after the start. */
export interface Dialog {
  modalName: string
  component: ComponentLoader
  isOffered?: () => boolean
  /** It only says that something is done. Where its code can't be loaded, this text does, or nothing. */
  instead?: string
  mountsEarly?: boolean
}

const fromTop = (one: ModalRecord, other: ModalRecord) =>
  other.computedZIndex - one.computedZIndex || other.openedAs - one.openedAs

/** Every dialog, side bar and viewer of the page by its name. */
class ModalService {
  modals: Record<string, ModalRecord> = {}
  dialogs: (Dialog & { isMounted: boolean })[] = []
  private openings = 0
  /** Asked for before they are mounted; true for those that open invisible. */
  private waiting: Record<string, boolean> = {}
  private listeners: Record<string, () => void> = {}
  /** The name of the dialog whose close callback is running. */
  private closing: string | null = null

  offer(dialogs: Dialog[]) {
    this.dialogs.push(...dialogs.map((dialog) => ({ ...dialog, isMounted: false })))
    firstScreen.then(() => {
      for (const dialog of this.dialogs) dialog.isMounted ||= dialog.mountsEarly ?? false
    })
  }

  register(record: ModalRecord) {
    this.modals[record.name] = { ...record, isOpen: false }
    const invisible = this.waiting[record.name]
    delete this.waiting[record.name]
    if (invisible === undefined)
      this.tellClosed(record.name) // another screen had a dialog of this name
    else this.open(record.name, invisible)
    return this.modals[record.name]
  }

  get(name: string): ModalRecord | undefined {
    return this.modals[name]
  }

  isOpen(name: string) {
    return this.modals[name]?.isOpen ?? false
  }

  /** Invisible dialogs don't count; a video that fills the screen does. */
  hasModalOpened() {
    return deviceState.isFullScreen || this.getOpen().some((modal) => !modal.invisible)
  }

  open(name: string, invisible = false) {
    const modal = this.modals[name]
    if (!modal) return this.mount(name, invisible)
    const computedZIndex = this.getComputedZIndex(modal.zIndex)
    const openedAs = ++this.openings
    Object.assign(modal, { invisible, computedZIndex, isOpen: true, isClosing: false, openedAs })
    later(() => releaseTyping(name)) // unless the dialog has taken the focus by then: it may have been open already
  }

  /** 10 above the highest open one, unless the level stands above it or below 300. */
  getComputedZIndex(level: number) {
    const highest = Math.max(...this.getOpen().map((modal) => modal.computedZIndex))
    return highest < level || level < 300 ? level : highest + 10
  }

  toggle(name: string, invisible = false) {
    if (this.isOpen(name)) this.close(name)
    else this.open(name, invisible)
  }

  /** Takes effect on the next tick, after the close callback. */
  close(name: string) {
    if (name in this.waiting) {
      delete this.waiting[name]
      releaseTyping(name)
      this.tellClosed(name)
    }
    // A close callback may call this again: that second call would later close the dialog's next opening.
    if (!this.isOpen(name) || this.closing === name) return
    this.modals[name].isClosing = true
    later(() => {
      const modal = this.modals[name]
      if (!modal?.isOpen) return
      this.closing = name
      try {
        modal.closeCallback()
      } finally {
        this.closing = null
        modal.isOpen = false
        this.tellClosed(name)
      }
    })
  }

  /** Closes the dialog on Escape, its cross or a click beside it, unless it objects or asks first. */
  async dismiss(name: string) {
    const answer = this.modals[name]?.mayClose()
    const mayClose = answer === true || Boolean(await answer)
    if (mayClose) this.close(name)
    return mayClose
  }

  /**
   * The same for all that cover the page, from the top one on. Those without a cross, and panels that belong to the page,
   * stay. Returns false when somebody stays with what they have begun.
   */
  async dismissAll() {
    const open = this.getOpen()
      .filter(({ clickOutsideToDismiss, hasHeader, invisible }) => clickOutsideToDismiss || (hasHeader && !invisible))
      .sort(fromTop)
    for (const { name } of open) if (!(await this.dismiss(name))) return false
    if (!open.length) return true
    await wait(0)
    await whenPainted() // their forms have kept a draft and gone: nobody is asked about them again
    return true
  }

  closeAll() {
    this.waiting = {}
    for (const modal of this.getOpen()) Object.assign(modal, { isOpen: false, isClosing: true })
    for (const name of Object.keys(this.listeners)) this.tellClosed(name)
  }

  /** Dialogs go with the page of the person who has opened them: the next one finds nothing of what was in them. */
  beginAnew() {
    for (const dialog of this.dialogs) dialog.isMounted = dialog.mountsEarly ?? false
    nextTick(() => this.closeAll()) // their forms keep a draft as they go
  }

  /** Calls back when an open dialog closes, however that happens, and at once if it hasn't opened. */
  onceClosed(name: string, hear: () => void) {
    this.listeners[name] = hear
    if (!this.isOpen(name) && !(name in this.waiting)) this.tellClosed(name)
  }

  private tellClosed(name: string) {
    const hear = this.listeners[name]
    delete this.listeners[name]
    hear?.()
  }

  /** Closes the modal that lies on top, if it may be dismissed. */
  closeLastModal() {
    if (!this.hasModalOpened()) return
    const top = this.getTop()
    if (top?.clickOutsideToDismiss) this.dismiss(top.name)
  }

  getTop(isMeant: (modal: ModalRecord) => boolean = () => true): ModalRecord | undefined {
    return this.getOpen().filter(isMeant).sort(fromTop)[0]
  }

  /** Another component takes the place of an open dialog: to whoever has opened it, it stays open. */
  replace(name: string) {
    delete this.modals[name]
    this.open(name)
  }

  destroy(name: string) {
    delete this.modals[name]
    this.tellClosed(name)
  }

  private mount(name: string, invisible: boolean) {
    const dialog = this.dialogs.find(({ modalName }) => modalName === name)
    if (dialog ? dialog.isOffered?.() === false : !areOthersMissing()) return
    this.waiting[name] = invisible
    if (!invisible) holdTyping(name, () => this.close(name), true)
    if (dialog) return void (dialog.isMounted = true)
    const giveUp = () => {
      this.close(name)
      tellMissing()
    }
    loadOtherAreas().then(() => name in this.waiting && this.mount(name, invisible), giveUp)
  }

  private getOpen() {
    return Object.values(this.modals).filter((modal) => modal.isOpen)
  }
}

export const Modal = reactive(new ModalService()) as ModalService
onPersonChange(() => Modal.beginAnew())
