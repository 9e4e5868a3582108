import { shallowRef } from 'vue'
import { Route, type Params, go } from '@/core/router/router'
import type { Level } from '@/services/people/organisation/records'
import { readIds, replaceLevels, writeIds } from '@/services/people/directory/levels'

/** What a phonebook's address asks for. Each change of it makes the screen anew, on the first page. */
export function usePhonebook(state: string, allLevels: Level[], keepFocus: () => void) {
  const { q = null, letter = null, levels = null, page = 1 } = Route.params
  const address: Params = { q, letter, levels }
  /** What is pressed shows at once, and the next choice adds to it, though the people are still on their way. */
  const chosen = shallowRef(address)
  const getIds = () => readIds(chosen.value.levels)

  function open(changes: Params) {
    keepFocus()
    const wanted = (chosen.value = { ...chosen.value, ...changes })
    // After a failure, or once somebody's own page is opened instead, the list still shows those who were there before. So it
    // does if that is what was chosen.
    const end = () => void (chosen.value === wanted && (chosen.value = address))
    go(state, wanted, { reload: false }).then(end, end)
  }

  /** A page is one of the list that shows: what is still on its way comes from its first page. */
  function turnTo(page: number) {
    keepFocus()
    go(state, chosen.value === address ? { ...address, page } : chosen.value, { reload: false })
  }

  return {
    get q() {
      return chosen.value.q as string | null
    },
    get letter() {
      return chosen.value.letter as string | null
    },
    get ids() {
      return getIds()
    },
    page: page as number,
    open,
    turnTo,
    /** Those of one dimension, in the order in which they were chosen. */
    getChosen: (index: number) =>
      getIds().flatMap((id) => allLevels.filter((level) => level.id === id && Number(level.index) === index)),
    chooseLevels: (index: number, chosen: Level[]) =>
      open({ levels: writeIds(replaceLevels(getIds(), allLevels, index, chosen)) }),
  }
}
export type Phonebook = ReturnType<typeof usePhonebook>
