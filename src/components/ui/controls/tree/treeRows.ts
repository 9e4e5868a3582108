/** How to read the records of a tree. */
export interface TreeShape<Item> {
  keyOf: (item: Item) => string
  textOf: (item: Item) => string
  childrenOf: (item: Item) => Item[]
}

export interface TreeRow<Item> {
  item: Item
  key: string
  /** From 1 on, as screen readers count. */
  level: number
  hasChildren: boolean
  isOpen: boolean
  /** Among those that are shown beside it. */
  position: number
  count: number
}

/** The rows that are in sight: roots, and what lies within open records. */
export function getRows<Item>(items: Item[], { keyOf, childrenOf }: TreeShape<Item>, opened: Set<string>) {
  const rows: TreeRow<Item>[] = []
  const add = (siblings: Item[], level: number) =>
    siblings.forEach((item, index) => {
      const key = keyOf(item)
      const children = childrenOf(item)
      const isOpen = children.length > 0 && opened.has(key)
      const position = index + 1
      rows.push({ item, key, level, hasChildren: children.length > 0, isOpen, position, count: siblings.length })
      if (isOpen) add(children, level + 1)
    })
  add(items, 1)
  return rows
}

/** The keys on the way from the roots to some records, these left out. */
export function findWay<Item>(
  items: Item[],
  { keyOf, childrenOf }: TreeShape<Item>,
  isWanted: (item: Item) => boolean,
) {
  const way: string[] = []
  const visit = (item: Item): boolean => {
    const leadsThere = childrenOf(item).map(visit).includes(true)
    if (leadsThere) way.push(keyOf(item))
    return leadsThere || isWanted(item)
  }
  items.forEach(visit)
  return way
}

/** Where a key leads among the rows; null for keys that don't move. */
export function moveRow<Item>(key: string, from: number, rows: TreeRow<Item>[]) {
  const last = rows.length - 1
  const getParent = () => rows.findLastIndex(({ level }, index) => index < from && level < rows[from].level)
  const moves: Record<string, () => number> = {
    ArrowDown: () => from + 1,
    ArrowUp: () => from - 1,
    PageDown: () => from + 10,
    PageUp: () => from - 10,
    Home: () => 0,
    End: () => last,
    ArrowRight: () => (rows[from]?.isOpen ? from + 1 : from),
    ArrowLeft: () => Math.max(getParent(), 0),
  }
  return key in moves ? Math.max(0, Math.min(moves[key](), last)) : null
}
