import { shallowRef, watch } from 'vue'

/**
 * What somebody chooses of a list shows at once, and the next choice adds to it, though the entries are still on their way.
 * If these don't come, it is again what the list shows: they may have failed, or whoever has begun a comment stays with the
 * posts that they have.
 */
export function useChosen<Choice>(getListed: () => Choice) {
  const chosen = shallowRef(getListed())
  watch(getListed, (listed) => (chosen.value = listed))
  function choose(choice: Choice, move: Promise<unknown>) {
    chosen.value = choice
    const end = () => void (chosen.value === choice && (chosen.value = getListed()))
    move.then(end, end)
  }
  return { chosen, choose }
}
