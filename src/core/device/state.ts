import { reactive } from 'vue'
import type { DeviceRecord } from './records'

/** What `QVDevice` tells, for the parts that it is made of and for dialogs. */
export const state = reactive({
  device: { initialized: false, playerId: null, pushToken: null } as DeviceRecord,
  /** Counts as an open modal while a video fills the screen. */
  isFullScreen: false,
})
