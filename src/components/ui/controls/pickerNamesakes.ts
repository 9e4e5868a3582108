import { computed, shallowReactive, watch, type Ref } from 'vue'
import { addDetail, tellApart } from '@/presentation/namesakes'
import type { OptionSource } from './pickerOptions'

/**
 * How options are called: people of one name with what tells them apart, also once one of them is chosen and the list is
 * closed.
 */
export function useNamesakes<Option>(
  props: Pick<OptionSource<Option>, 'textOf' | 'search'> & { keyOf: (option: Option) => string },
  offered: Ref<Option[]>,
  chosen: Ref<Option[]>,
) {
  /** What searches have found so far, by key. */
  const found = shallowReactive(new Map<string, Option>())
  watch(offered, (options) => {
    if (props.search) for (const option of options) found.set(props.keyOf(option), option)
  })
  const details = computed(() =>
    tellApart([...found.values(), ...offered.value, ...chosen.value], { nameOf: props.textOf, keyOf: props.keyOf }),
  )
  return (option: Option) => addDetail(props.textOf(option), details.value.get(props.keyOf(option)))
}
