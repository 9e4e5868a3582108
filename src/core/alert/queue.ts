import { later } from '@/core/later'
import type { AlertEntry, AlertEntryOf } from './records'

const fadeDuration = 300

type Toast = AlertEntryOf<'toast'>
type Dialog = Exclude<AlertEntry, Toast>
const isDialog = (entry: AlertEntry): entry is Dialog => entry.type !== 'toast'
/** What people read of it: a question that stands there needs no second one of the same words. */
const toWords = (entry: AlertEntry | null) => JSON.stringify(entry)
/** What runs when it goes without an answer. Only some dialogs tell. */
const getDismissal = (entry: Dialog) => {
  if (entry.type === 'actionsheet') return entry.cancel
  return 'cancelBackdrop' in entry ? entry.cancelBackdrop : undefined
}
const isLasting = (entry: AlertEntry) => entry.type === 'toast' && entry.duration === -1

/**
 * Alerts on the screen and those still to be shown. One shows at a time, and the next once it has faded out. A toast
 * that lasts delays no other alert, and a toast that is already there delays no dialog.
 */
export class AlertQueue {
  alerts: AlertEntry[] = []
  isPlaying = true
  dialog: Dialog | null = null
  toast: Toast | null = null
  lastingToasts: Toast[] = []
  private stopFading: (() => void) | null = null
  private stopToast: (() => void) | null = null
  private isToastPassed = false
  /** What was asked for before the open dialog: it shows beside it. */
  private overtaken: AlertEntry[] = []

  pause() {
    this.isPlaying = false
  }

  play() {
    this.isPlaying = true
  }

  enqueue(entry: AlertEntry) {
    // Whoever double-clicks may have pressed the button twice before the question was there.
    const isAsked =
      isDialog(entry) &&
      [this.dialog, ...this.alerts.filter(isDialog)].some((other) => toWords(other) === toWords(entry))
    if (isAsked) return getDismissal(entry)?.()
    // Whoever does the same to one entry after the other would read of it long after they have gone on to something else.
    if (entry.type === 'toast' && !entry.title && !isLasting(entry) && this.isTold(entry.text)) {
      // Of what has just happened again, people can read for as long as of the first time, unless others wait.
      if (this.toast && !this.alerts.length) this.keepToast(this.toast)
      return
    }
    this.alerts.push(entry)
    if ((this.toast || this.stopFading) && isDialog(entry)) this.isToastPassed = true
  }

  /** Whether a toast with this text is on the screen or about to be. */
  isTold(text: string | null) {
    return [this.toast, ...this.alerts].some((entry) => entry?.type === 'toast' && entry.text === text)
  }

  private findNext() {
    if (this.dialog) return this.toast ? -1 : this.alerts.findIndex((entry) => this.overtaken.includes(entry))
    if (this.toast) return this.isToastPassed ? this.alerts.findIndex(isDialog) : -1
    return this.isToastPassed ? Math.max(0, this.alerts.findIndex(isDialog)) : 0
  }

  showNext() {
    if (!this.isPlaying || this.stopFading) return
    const index = this.findNext()
    const [entry] = index < 0 ? [] : this.alerts.splice(index, 1)
    if (!entry) return
    if (isDialog(entry)) {
      this.dialog = entry
      this.overtaken = this.alerts.slice(0, index)
      this.isToastPassed = this.alerts.some(isDialog)
      this.showNext()
    } else if (entry.duration === -1) {
      this.lastingToasts = [...this.lastingToasts, entry]
      this.showNext()
    } else {
      this.toast = entry
      this.isToastPassed = false
      this.keepToast(entry)
    }
  }

  /** Takes the dialog off the screen and then runs its answer. A second press does nothing. */
  end(answer?: () => void) {
    if (!this.dialog) return
    this.dialog = null
    this.fade()
    answer?.()
  }

  /** Like a press on its cancel button. */
  cancel() {
    this.end(this.dialog?.cancel)
  }

  /**
   * Called for a click beside the dialog, Escape or the back button. A dialog with typed text stays open. Only action
   * sheets, and dialogs with a `cancelBackdrop`, inform their caller. Returns whether a dialog was open.
   */
  dismiss() {
    const entry = this.dialog
    if (!entry) return false
    const isKept = 'isKept' in entry ? entry.isKept() : entry.type === 'prompt' && !entry.clickOutsideToDismiss
    if (isKept) return true
    this.end(getDismissal(entry))
    return true
  }

  /** Questions go with the person who was asked. Nobody hears an answer: what would follow isn't the next one's. */
  dropDialogs() {
    this.alerts = this.alerts.filter((entry) => !isDialog(entry))
    this.end()
  }

  /** Removes the lasting toast from the screen, or from the queue if it has not been shown yet. */
  endLastingToast() {
    if (this.lastingToasts.length) this.lastingToasts = this.lastingToasts.slice(1)
    else {
      const next = this.alerts.findIndex(isLasting)
      if (next >= 0) this.alerts.splice(next, 1)
    }
  }

  /** Removes what was told of an action before: there is a newer answer to it. */
  dropToast(about: unknown[]) {
    const isOlder = (entry: AlertEntry | null) =>
      entry?.type === 'toast' && Boolean(entry.about?.every((part, index) => part === about[index]))
    this.alerts = this.alerts.filter((entry) => !isOlder(entry))
    if (isOlder(this.toast)) this.endToast()
  }

  /** What somebody was told of their work is over with their session, and keeps nothing else waiting. */
  dropToasts() {
    this.alerts = this.alerts.filter((entry) => isDialog(entry) || isLasting(entry))
    if (this.toast) this.endToast()
  }

  private keepToast(toast: Toast) {
    this.stopToast?.()
    this.stopToast = later(() => this.toast === toast && this.endToast(), toast.duration)
  }

  private endToast() {
    this.toast = null
    this.fade()
  }

  private fade() {
    this.stopFading?.()
    this.stopFading = later(() => {
      this.stopFading = null
      this.showNext()
    }, fadeDuration)
  }
}
