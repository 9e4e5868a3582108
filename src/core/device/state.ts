import { reactive } from 'vue'
import type { DeviceRecord } from './records'

/** The state of `QVDevice`, for its own parts and for dialogs. */
export const state = reactive({
  device: { initialized: false, playerId: null, pushToken: null } as DeviceRecord,
  /** Counts as an open modal while a video fills the screen. */
  isFullScreen: false,
})
