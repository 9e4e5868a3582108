import { Route, type GoOptions, type Params, go } from '@/core/router/router'
import type { Level } from '@/services/people/organisation/records'
import { readIds, replaceLevels, writeIds } from '@/services/people/directory/levels'

/** What a phonebook's address asks for. Each change of it makes the screen anew, on the first page. */
export function usePhonebook(state: string, allLevels: Level[], keepFocus: () => void) {
  const { q = null, letter = null, levels: text, page = 1 } = Route.params
  const ids = readIds(text)

  function open(changes: Params, options: GoOptions = { reload: false }) {
    keepFocus()
    return go(state, { q, letter, levels: writeIds(ids), ...changes }, options)
  }

  return {
    q: q as string | null,
    letter: letter as string | null,
    page: page as number,
    ids,
    open,
    /** Those of one dimension, in the order in which they were chosen. */
    getChosen: (index: number) =>
      ids.flatMap((id) => allLevels.filter((level) => level.id === id && Number(level.index) === index)),
    chooseLevels: (index: number, chosen: Level[]) =>
      open({ levels: writeIds(replaceLevels(ids, allLevels, index, chosen)) }),
  }
}
export type Phonebook = ReturnType<typeof usePhonebook>
