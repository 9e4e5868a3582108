import { computed, ref, shallowRef, watch } from 'vue'
import { getKey, getText } from '@/components/ui/controls/pickerOptions'
import { quietly } from '@/core/http'
import { findMatches, findWay, getRows, type TreeRow, type TreeShape } from './treeRows'

export interface TreeOptions<Item> {
  items: Item[]
  keyOf?: (item: Item) => string
  textOf?: (item: Item) => string
  /** What lies within; `children` unless told otherwise. */
  childrenOf?: (item: Item) => Item[] | undefined
  /** Brings what lies within a record when it is opened for the first time. */
  load?: (item: Item) => Promise<Item[]>
  /** Whether something would come; with `load`, every record may hold some until then. */
  hasChildren?: (item: Item) => boolean
}

/** What is open and what is loaded of a tree, and the rows that this makes. */
export function useTree<Item>(options: TreeOptions<Item>, isChosen: (item: Item) => boolean) {
  const query = ref('')
  const loaded = shallowRef(new Map<string, Item[]>())
  const states = ref(new Map<string, 'loading' | 'failed'>())

  const keyOf = (item: Item) => (options.keyOf ?? getKey)(item)
  const readChildren = (item: Item) =>
    options.childrenOf ? options.childrenOf(item) : (item as { children?: Item[] }).children
  const childrenOf = (item: Item) => readChildren(item) ?? loaded.value.get(keyOf(item))
  const shape: TreeShape<Item> = {
    keyOf,
    textOf: (item) => (options.textOf ?? getText)(item),
    childrenOf,
    hasChildren: (item) => {
      const children = childrenOf(item)
      return children ? children.length > 0 : Boolean(options.load) && (options.hasChildren?.(item) ?? true)
    },
  }

  const opened = ref(new Set(findWay(options.items, shape, isChosen)))
  /** What was opened or closed by hand among what was found. */
  const turned = ref(new Set<string>())
  watch(query, () => turned.value.clear())

  const matches = computed(() => (query.value.trim() ? findMatches(options.items, shape, query.value) : undefined))
  const rows = computed(() =>
    getRows(
      options.items,
      shape,
      (key, opensByItself) => (matches.value ? turned.value.has(key) !== opensByItself : opened.value.has(key)),
      matches.value,
    ),
  )

  async function fetchChildren(item: Item, key: string) {
    if (states.value.get(key) === 'loading') return false
    states.value.set(key, 'loading')
    const children = await quietly(options.load!(item)).catch(() => null)
    if (children) {
      loaded.value = new Map(loaded.value).set(key, children)
      states.value.delete(key)
    } else states.value.set(key, 'failed')
    return Boolean(children)
  }

  /** What is opened again shows its own records alone. */
  function foldWithin(item: Item) {
    for (const child of childrenOf(item) ?? []) if (opened.value.delete(keyOf(child))) foldWithin(child)
  }

  async function toggle({ item, key, isOpen }: TreeRow<Item>) {
    if (!isOpen && !childrenOf(item) && !(await fetchChildren(item, key))) return
    const marks = matches.value ? turned.value : opened.value
    if (!marks.delete(key)) marks.add(key)
    else if (!matches.value) foldWithin(item)
  }

  return { query, rows, shape, states, toggle }
}
