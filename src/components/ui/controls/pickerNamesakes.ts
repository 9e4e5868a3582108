import { computed, shallowReactive, watch, type Ref } from 'vue'
import { quietly } from '@/core/http'
import { addDetail, tellApart } from '@/presentation/namesakes'
import type { OptionSource } from './pickerOptions'

/** Of those who were chosen earlier, no more are looked up. */
const mostLookedUp = 10

/**
 * How options are called: people of one name with what tells them apart, also once one of them is chosen and the list is
 * closed.
 */
export function useNamesakes<Option>(
  props: Pick<OptionSource<Option>, 'textOf' | 'search'> & {
    keyOf: (option: Option) => string
    looksUpChosen?: boolean
  },
  offered: Ref<Option[]>,
  chosen: Ref<Option[]>,
) {
  /** What searches have found so far, by key. */
  const found = shallowReactive(new Map<string, Option>())
  const keep = (options: Option[]) => options.forEach((option) => found.set(props.keyOf(option), option))
  watch(offered, (options) => props.search && keep(options))
  watch(
    chosen,
    async (options) => {
      const { search, textOf, keyOf, looksUpChosen } = props
      const unknown = options.filter((option) => !found.has(keyOf(option))).slice(0, mostLookedUp)
      if (looksUpChosen && search)
        for (const option of unknown) keep(await quietly(search(textOf(option))).catch(() => []))
    },
    { immediate: true },
  )
  const details = computed(() =>
    tellApart([...found.values(), ...offered.value, ...chosen.value], { nameOf: props.textOf, keyOf: props.keyOf }),
  )
  return (option: Option) => addDetail(props.textOf(option), details.value.get(props.keyOf(option)))
}
