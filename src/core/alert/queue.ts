import { later } from '@/core/later'
import type { AlertEntry } from './records'

const fadeDuration = 300

const isLasting = (entry: AlertEntry | null) => entry?.type === 'toast' && entry.duration === -1

/** What waits to be shown and what is on screen: one at a time, the next when the former has faded out. */
export class AlertQueue {
  alerts: AlertEntry[] = []
  isPlaying = true
  onScreen: AlertEntry | null = null
  /** From an alert's first moment until it has left the page. */
  private isBusy = false

  pause() {
    this.isPlaying = false
  }

  play() {
    this.isPlaying = true
  }

  showNext() {
    if (!this.isPlaying || this.isBusy) return
    const entry = this.alerts.shift()
    if (!entry) return
    this.isBusy = true
    this.onScreen = entry
    if (entry.type === 'toast' && entry.duration !== -1) later(() => this.end(), entry.duration)
  }

  /** Takes the alert off the screen and then runs its answer, once however often it is pressed. */
  end(answer?: () => void) {
    if (!this.onScreen) return
    this.onScreen = null
    later(() => {
      this.isBusy = false
      this.showNext()
    }, fadeDuration)
    answer?.()
  }

  /** As the cancel button of the dialog on screen; false when there is none. */
  cancel() {
    const entry = this.onScreen
    if (!entry || entry.type === 'toast') return false
    this.end(entry.cancel)
    return true
  }

  /** A click beside the box: of most dialogs nobody hears again. */
  dismiss() {
    const entry = this.onScreen
    if (entry?.type === 'prompt' && !entry.clickOutsideToDismiss) return
    if (entry?.type === 'actionsheet') this.end(entry.cancel)
    else this.end(entry?.type === 'confirm' ? entry.cancelBackdrop : undefined)
  }

  /** The one on screen, or else the next, which would come too late and stay. */
  endLastingToast() {
    if (isLasting(this.onScreen)) return this.end()
    const next = this.alerts.findIndex(isLasting)
    if (next >= 0) this.alerts.splice(next, 1)
  }
}
