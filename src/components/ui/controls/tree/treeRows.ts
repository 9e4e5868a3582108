import { simplify } from '@/components/ui/controls/pickerOptions'

/** How to read the records of a tree. */
export interface TreeShape<Item> {
  keyOf: (item: Item) => string
  textOf: (item: Item) => string
  /** Undefined until they are loaded. */
  childrenOf: (item: Item) => Item[] | undefined
  hasChildren: (item: Item) => boolean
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

interface Match {
  isOwn: boolean
  hasInner: boolean
}

/** What a text is found in: the records themselves, and those on the way to them. */
export function findMatches<Item>(items: Item[], { keyOf, textOf, childrenOf }: TreeShape<Item>, text: string) {
  const wanted = simplify(text)
  const matches = new Map<string, Match>()
  const visit = (item: Item): boolean => {
    const isOwn = simplify(textOf(item)).includes(wanted)
    const hasInner = (childrenOf(item) ?? []).map(visit).includes(true)
    if (isOwn || hasInner) matches.set(keyOf(item), { isOwn, hasInner })
    return isOwn || hasInner
  }
  items.forEach(visit)
  return matches
}

/** The rows that are in sight: roots, what lies within open records, and with `matches` only what was found. */
export function getRows<Item>(
  items: Item[],
  { keyOf, childrenOf, hasChildren }: TreeShape<Item>,
  isOpened: (key: string, opensByItself: boolean) => boolean,
  matches?: Map<string, Match>,
) {
  const rows: TreeRow<Item>[] = []
  // All that lies within a record that was found may be seen.
  const add = (siblings: Item[], level: number, isWithinMatch: boolean) => {
    const shown = isWithinMatch ? siblings : siblings.filter((item) => matches!.has(keyOf(item)))
    shown.forEach((item, index) => {
      const key = keyOf(item)
      const match = matches?.get(key)
      const isOpen = hasChildren(item) && isOpened(key, Boolean(match?.hasInner))
      rows.push({ item, key, level, hasChildren: hasChildren(item), isOpen, position: index + 1, count: shown.length })
      if (isOpen) add(childrenOf(item) ?? [], level + 1, isWithinMatch || Boolean(match?.isOwn))
    })
  }
  add(items, 1, !matches)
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
    const leadsThere = (childrenOf(item) ?? []).map(visit).includes(true)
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
