import {
  ResourceEditing,
  toUnitIds,
  type ArticleModel,
  type CategoryModel,
  type ResourceModel,
} from '@/services/knowledge/resources/editing'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import type { OrganizationalUnit } from '@/services/people/organisation/records'
import { findNewGroups } from './groups'
import type { Shown } from './question'

const pick = (groups: OrganizationalUnit[], ids: string[]) => groups.filter(({ id }) => ids.includes(String(id)))

type Place = Pick<CategoryModel, 'organizational_units' | 'parent'>

/** What others can open in a folder of the resources space once it has other groups, or lies elsewhere. */
export async function findShownByFolder(after: CategoryModel, before: CategoryModel): Promise<Shown | null> {
  if (!before.articles?.length && !before.children?.length) return null
  const [folders, groups] = await Promise.all([ResourceEditing.getAllCategories(), OrganizationalUnits.getAll()])
  /** Its own groups, or those of the nearest folder around it that has some. */
  function findIds({ organizational_units: own, parent }: Place): string[] {
    const around = folders.find(({ id }) => String(id) === parent)
    if (own.length || !around) return own
    const above = around.parent ? String(around.parent.id) : null
    return findIds({ organizational_units: toUnitIds(around.organizational_units), parent: above })
  }
  const [were, are] = [before, after].map((place) => pick(groups, findIds(place)))
  return { readers: findNewGroups([were], [are]), things: { SHARED_DOCUMENTS_CATEGORIES: [after.name!] } }
}

/** User groups by their ids, of the same thing as it was and as it will be. */
type Change = Record<'before' | 'after', Pick<ResourceModel, 'organizational_units'>>

async function findReaders(changes: Change[]) {
  const isWider = ({ before, after }: Change) =>
    after.organizational_units.some((id) => !before.organizational_units.includes(id))
  const wider = changes.filter(isWider)
  if (!wider.length) return []
  const groups = await OrganizationalUnits.getAll()
  const find = ({ organizational_units: ids }: Change['after']) => pick(groups, ids)
  return [...new Set(wider.flatMap(({ before, after }) => findNewGroups([find(before)], [find(after)])))]
}

/** The same for a binder, and for each resource in it. */
export async function findShownByBinder(after: ArticleModel, before: ArticleModel): Promise<Shown | null> {
  const entries = before.shared_document_article_resources
  if (!entries.length) return null
  const changes = after.shared_document_article_resources.flatMap((entry) => {
    const known = entries.find(({ id }) => id && Number(id) === Number(entry.id))
    return known ? [{ before: known, after: entry }] : []
  })
  const readers = await findReaders([{ before, after }, ...changes])
  return { readers, things: { SHARED_DOCUMENTS_ARTICLES: [after.title!] } }
}

/** The same for a single resource. */
export async function findShownByResource(after: ResourceModel, before: ResourceModel): Promise<Shown> {
  const name = before.label || before.media?.name || before.link || before.article?.title
  return { readers: await findReaders([{ before, after }]), things: { RESOURCES_SHARED_DOCUMENTS_MODAL: [name!] } }
}
