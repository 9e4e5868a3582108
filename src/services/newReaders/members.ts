import { ifReadable } from '@/services/actions'
import { ResourceEditing } from '@/services/knowledge/resources/editing'
import type { OrganizationalUnit } from '@/services/people/organisation/records'
import { getOffered } from '@/services/workspaces/readers'
import { findArticlesFor } from './blog'
import { loadFilled, showsMore, type Reading } from './feeds'
import type { Shown } from './question'

type Group = Pick<OrganizationalUnit, 'id'>

/**
 * What user groups have for themselves, and their new members come to read, unless another group of theirs has it too. An
 * administrator needn't be an editor of the blog. `hadIn` tells what they may do in a data feed already.
 */
export async function findShownToMembers(
  groups: Group[],
  others: Group[] = [],
  hadIn: (feed: { id: number }) => Reading = () => ({}),
): Promise<Shown['things']> {
  if (!groups.length) return {}
  const holds = (some: Group[], { id }: Group) => some.some((group) => Number(group.id) === Number(id))
  const areMeant = (audience: Group[]) =>
    audience.some((group) => holds(groups, group)) && !audience.some((group) => holds(others, group))
  const [feeds, articles, folders] = await Promise.all([
    loadFilled(),
    ifReadable(findArticlesFor(areMeant)),
    ifReadable(ResourceEditing.getAllCategories()),
  ])
  const offered = feeds.filter(
    (feed) => areMeant(getOffered(feed) ?? []) && showsMore(feed, hadIn(feed), { is_readable: true }),
  )
  const reserved = (folders ?? []).filter(({ organizational_units: audience }) => areMeant(audience ?? []))
  return {
    TREE_WORKSPACES: offered.map(({ name }) => name),
    BLOG_TYPE_NAME_ARTICLES: articles ?? [],
    SHARED_DOCUMENTS_CATEGORIES: reserved.map(({ name }) => name),
  }
}
