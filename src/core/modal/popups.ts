import { shallowReactive } from 'vue'

/** What closes each list or calendar that lies above everything, the latest last. */
export const openPopups = shallowReactive(new Set<() => void>())

/** A dialog that opens, often from one of them, would lie below. */
export const closePopups = () => [...openPopups].reverse().forEach((close) => close())
