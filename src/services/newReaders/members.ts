import { ifReadable } from '@/services/actions'
import { ResourceEditing } from '@/services/knowledge/resources/editing'
import type { OrganizationalUnit } from '@/services/people/organisation/records'
import { findArticlesFor } from './blog'
import { isOfferedTo, loadFilled } from './feeds'
import type { Shown } from './question'

type Group = Pick<OrganizationalUnit, 'id'>

/**
 * What user groups have for themselves, and their new members come to read, unless another group of theirs has it too. An
 * administrator needn't be an editor of the blog.
 */
export async function findShownToMembers(groups: Group[], others: Group[] = []): Promise<Shown['things']> {
  if (!groups.length) return {}
  const holds = (some: Group[], { id }: Group) => some.some((group) => Number(group.id) === Number(id))
  const areMeant = (audience: Group[]) =>
    audience.some((group) => holds(groups, group)) && !audience.some((group) => holds(others, group))
  const [feeds, articles, folders] = await Promise.all([
    loadFilled(),
    ifReadable(findArticlesFor(areMeant)),
    ifReadable(ResourceEditing.getAllCategories()),
  ])
  const reserved = (folders ?? []).filter(({ organizational_units: audience }) => areMeant(audience ?? []))
  return {
    TREE_WORKSPACES: feeds.filter((feed) => isOfferedTo(feed, areMeant)).map(({ name }) => name),
    BLOG_TYPE_NAME_ARTICLES: articles ?? [],
    SHARED_DOCUMENTS_CATEGORIES: reserved.map(({ name }) => name),
  }
}
