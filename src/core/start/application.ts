import { shallowReactive } from 'vue'
import type { StateMatch } from '@/core/router/router'

/** State shared by start-up, the guards and the shells. */
export const Application = shallowReactive({
  /** False until it is known who is signed in. */
  isRouterListening: false,
  /** Where a link opened from outside leads; kept until the page reloads. */
  isFromNotification: null as StateMatch | null,
  /** A fingerprint, face or passcode has been accepted. */
  touchOrFaceIdOK: false,
  /** The person has chosen to see the posts although a live campaign runs. */
  disableLessXhrMode: false,
  /** Somebody has signed in by a mailed link since the page was loaded: a new password needs no old one. */
  hasMagicSession: false,
})
