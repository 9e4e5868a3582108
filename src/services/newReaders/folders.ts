import { ResourceEditing, toUnitIds, type CategoryModel } from '@/services/knowledge/resources/editing'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import { findNewGroups } from './groups'
import type { Shown } from './question'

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
  const [were, are] = [before, after].map((place) => {
    const ids = findIds(place)
    return groups.filter(({ id }) => ids.includes(String(id)))
  })
  return { readers: findNewGroups([were], [are]), things: { SHARED_DOCUMENTS_CATEGORIES: [after.name!] } }
}
