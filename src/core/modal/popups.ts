import { shallowReactive } from 'vue'

/** What closes each list or calendar that lies above everything, the latest last. */
export const openPopups = shallowReactive(new Set<() => void>())
