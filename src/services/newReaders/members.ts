import { runConcurrently } from '@/core/concurrency'
import { ifReadable } from '@/services/actions'
import { ResourceEditing } from '@/services/knowledge/resources/editing'
import { SharedDocuments } from '@/services/knowledge/resources/sharedDocuments'
import type { OrganizationalUnit } from '@/services/people/organisation/records'
import { findArticlesFor } from './blog'
import { isOfferedTo, loadFilled } from './feeds'
import type { Shown } from './question'

type Group = Pick<OrganizationalUnit, 'id'>

async function findFolders(isMeant: (group: Group) => boolean) {
  const names: string[] = []
  const folders = (await ifReadable(ResourceEditing.getAllCategories())) ?? []
  await runConcurrently(folders, 4, async ({ id }) => {
    const folder = await ifReadable(SharedDocuments.getCategory(id))
    if (folder?.organizational_units?.some(isMeant)) names.push(folder.name)
  })
  return names
}

/**
 * What user groups have for themselves, and their new members come to read. An administrator needn't be an editor of the
 * blog, nor look after each folder.
 */
export async function findShownToMembers(groups: Group[]): Promise<Shown['things']> {
  if (!groups.length) return {}
  const isMeant = ({ id }: Group) => groups.some((group) => Number(group.id) === Number(id))
  const [feeds, articles, folders] = await Promise.all([
    loadFilled(),
    ifReadable(findArticlesFor(isMeant)),
    findFolders(isMeant),
  ])
  return {
    TREE_WORKSPACES: feeds.filter((feed) => isOfferedTo(feed, isMeant)).map(({ name }) => name),
    BLOG_TYPE_NAME_ARTICLES: articles ?? [],
    SHARED_DOCUMENTS_CATEGORIES: folders,
  }
}
