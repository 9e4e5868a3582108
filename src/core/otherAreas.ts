import { shallowRef } from 'vue'
import { loadPart } from '@/core/parts'
import type { State } from '@/core/router/states'

/** Stands for all states of the other areas until they are loaded. */
export const otherStates = 'auth.**'

let load = async () => ({ states: [] as State[] })
const areMissing = shallowRef(false)

/**
 * The first page knows only the areas that it shows. The others bring their states, dialogs and actions right after it,
 * or as soon as somebody needs one of them.
 */
export function announceOtherAreas(loadThem: typeof load) {
  load = loadThem
  areMissing.value = true
}

/** Until the other areas are loaded, a state or action that isn't registered may still be. */
export const areOthersMissing = () => areMissing.value

export async function loadOtherAreas() {
  const areas = await loadPart(load)
  areMissing.value = false
  return areas
}
