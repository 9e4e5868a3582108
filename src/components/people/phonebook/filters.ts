import { computed } from 'vue'
import { useChosen } from '@/components/ui/list/chosen'
import { go, type Params } from '@/core/router/router'
import type { Level } from '@/services/people/organisation/records'
import { readIds, replaceLevels, writeIds } from '@/services/people/directory/levels'

/** What a phonebook's address asks for. Each change of it begins on the first page. */
export function usePhonebook(state: string, props: Readonly<{ address: Params; allLevels: Level[] }>) {
  const listed = computed<Params>(() => {
    const { q = null, letter = null, levels = null } = props.address
    return { q, letter, levels }
  })
  const { chosen, choose } = useChosen(() => listed.value)
  const getIds = () => readIds(chosen.value.levels)

  function open(changes: Params) {
    const wanted = { ...chosen.value, ...changes }
    choose(wanted, go(state, wanted, { reload: 'list' }))
  }

  /** A page is one of the list that shows: what is still on its way comes from its first page. */
  const turnTo = (page: number) =>
    go(state, chosen.value === listed.value ? { ...listed.value, page } : chosen.value, { reload: 'list' })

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
    get page() {
      return props.address.page as number
    },
    /** Whether the list that shows leaves somebody out. */
    get isNarrowed() {
      return Object.values(listed.value).some(Boolean)
    },
    open,
    turnTo,
    /** Those of one dimension, in the order in which they were chosen. */
    getChosen: (index: number) =>
      getIds().flatMap((id) => props.allLevels.filter((level) => level.id === id && Number(level.index) === index)),
    chooseLevels: (index: number, levels: Level[]) =>
      open({ levels: writeIds(replaceLevels(getIds(), props.allLevels, index, levels)) }),
  }
}
export type Phonebook = ReturnType<typeof usePhonebook>
