import { shallowRef } from 'vue'

/** The initials under which the server has somebody, of the list that came last. */
export const letters = shallowRef<string[]>([])
