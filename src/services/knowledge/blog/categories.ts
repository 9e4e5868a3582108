/*
 * Turns a flat list of categories into two levels, roots with their children, and finds a category
 * in either level by its id.
 */
import { byPosition } from '@/services/byPosition'
import type { BlogCategory } from './records'

export interface CategoryNode extends BlogCategory {
  children: BlogCategory[]
}

/** Builds the tree of categories. A parent that isn't in the list is taken from its children. */
export function buildTree(categories: BlogCategory[]): CategoryNode[] {
  const nodes = new Map<number, CategoryNode>()
  for (const category of categories) {
    const { parent } = category
    const id = Number(category.id)
    // If children came first, their parent's node exists already. Spreading it last keeps the
    // children it has collected, and its fields win over those of the record.
    if (!parent) nodes.set(id, { ...category, children: [], ...nodes.get(id) })
    else if (nodes.has(Number(parent.id))) nodes.get(Number(parent.id))!.children.push(category)
    else nodes.set(Number(parent.id), { ...parent, children: [category] })
  }
  for (const { children } of nodes.values()) children.sort(byPosition)
  return [...nodes.values()].sort((one, other) => byPosition(one, other) || one.id - other.id)
}

export const findCategory = (tree: CategoryNode[], id: number | null | undefined): BlogCategory | undefined =>
  id
    ? tree.flatMap((node) => [node, ...node.children]).find((category) => Number(category.id) === Number(id))
    : undefined
