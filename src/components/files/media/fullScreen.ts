import { onBeforeUnmount } from 'vue'
import { QVDevice } from '@/core/device/device'
import { Phone } from '@/core/device/phone'

/** Turns the phone with a video that fills its screen. To be bound to the video with `v-on`. */
export function useFullScreen() {
  let isFull = false

  function enter() {
    if (isFull) return
    isFull = true
    QVDevice.isFullScreen = true
    if (QVDevice.getDevice().platform === 'android') Phone.unlockOrientation()
    else Phone.lockOrientation('landscape')
  }

  function leave() {
    if (!isFull) return
    isFull = false
    QVDevice.isFullScreen = false
    Phone.lockOrientation('portrait')
  }

  onBeforeUnmount(leave)
  return {
    fullscreenchange: ({ target }: Event) => (document.fullscreenElement === target ? enter() : leave()),
    // iPhones play in a screen of their own.
    webkitbeginfullscreen: enter,
    webkitendfullscreen: leave,
  }
}
