/*
 * Reduces folders, binders and resources to short lists of values that can be compared between two
 * moments. For a folder, findContent first collects what lies within it, so a change deep inside
 * also changes the state.
 */
import { idsOf } from '@/services/comparedState'
import type { ResourceArticle, ResourceCategory, SharedResource } from './records'

// What the deletion of each rests on: its name, and what the question says goes along.

type Folder = Pick<ResourceCategory, 'id' | 'name'> & { parent?: { id: number } | null }
type Binder = Pick<ResourceArticle, 'id'> & { category?: { id: number } }

/** The folders and binders in a folder, at any depth. */
export function findContent<Inner extends Folder, Held extends Binder>(id: number, folders: Inner[], binders: Held[]) {
  // Goes down one level per call, so parents must not form a circle. With 2 in 1 and 3 in 2,
  // folder 1 gives 2 and 3.
  const getWithin = (parentId: number): Inner[] =>
    folders.filter(({ parent }) => parent?.id === parentId).flatMap((folder) => [folder, ...getWithin(folder.id)])
  const inner = getWithin(id)
  const ids = [id, ...idsOf(inner)]
  return { inner, held: binders.filter(({ category }) => category && ids.includes(category.id)) }
}

export const toFolderState = ({ id, name }: Folder, folders: Folder[], binders: Binder[]) => {
  const { inner, held } = findContent(id, folders, binders)
  return [name, idsOf(inner), idsOf(held)]
}

type Counted = Pick<ResourceArticle, 'title' | 'resources_count'> & { resources?: unknown[] }
/**
 * A loaded list wins over the count: an empty one gives 0 even if resources_count is 5.
 */
export const toBinderState = ({ title, resources, resources_count }: Counted) => [
  title,
  Number(resources?.length ?? resources_count ?? 0),
]
export const toResourcesState = ({ resources }: { resources?: { id: number }[] }) => idsOf(resources ?? [])

type Described = Pick<SharedResource, 'label' | 'link'> & { attachment?: { id?: number } | null }
/**
 * An empty link and a missing one give the same state.
 */
export const toResourceState = ({ label, link, attachment }: Described) => [label, link || null, attachment?.id ?? null]
