import { computed, ref } from 'vue'
import { getKey, getText } from '@/components/ui/controls/pickerOptions'
import { findWay, getRows, type TreeRow, type TreeShape } from './treeRows'

export interface TreeOptions<Item> {
  items: Item[]
  keyOf?: (item: Item) => string
  textOf?: (item: Item) => string
  /** What lies within; `children` unless told otherwise. */
  childrenOf?: (item: Item) => Item[] | undefined
}

/** What is open of a tree, and the rows that this makes. */
export function useTree<Item>(options: TreeOptions<Item>, isChosen: (item: Item) => boolean) {
  const shape: TreeShape<Item> = {
    keyOf: (item) => (options.keyOf ?? getKey)(item),
    textOf: (item) => (options.textOf ?? getText)(item),
    childrenOf: (item) =>
      (options.childrenOf ? options.childrenOf(item) : (item as { children?: Item[] }).children) ?? [],
  }
  const opened = ref(new Set(findWay(options.items, shape, isChosen)))
  const rows = computed(() => getRows(options.items, shape, opened.value))

  /** What is opened again shows its own records alone. */
  function foldWithin(item: Item) {
    for (const child of shape.childrenOf(item)) if (opened.value.delete(shape.keyOf(child))) foldWithin(child)
  }

  function toggle({ item, key }: TreeRow<Item>) {
    if (opened.value.delete(key)) foldWithin(item)
    else opened.value.add(key)
  }

  return { rows, shape, toggle }
}
