import { shallowReactive } from 'vue'
import type { StateMatch } from '@/core/router/router'

/** What start-up, the guards and the shells know together. */
export const Application = shallowReactive({
  /** The router follows the address. */
  isRouterListening: false,
  /** Where an address opened from outside leads; kept until the page reloads. */
  isFromNotification: null as StateMatch | null,
  /** A fingerprint, face or passcode has been accepted. */
  touchOrFaceIdOK: false,
  /** Somebody wants to see the posts although a live campaign runs. */
  disableLessXhrMode: false,
  /** Somebody has signed in by a mailed link since the page was loaded: a new password needs no old one. */
  hasMagicSession: false,
})
