import { shallowRef } from 'vue'

/** The initials for which the latest list has people. */
export const letters = shallowRef<string[]>([])
