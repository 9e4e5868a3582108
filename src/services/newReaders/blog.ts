/*
 * Finds out which articles gain readers when categories or an article change, and which ones some
 * user groups have for themselves. An article is limited by up to three lists of groups: its own,
 * its category's and that of the parent category. Both comparisons hand these lists, as they were
 * and as they will be, to findNewGroups. Articles that are unpublished or already public are left
 * out, and null means that there is nothing to tell.
 */
import { BlogAdministration } from '@/services/knowledge/blog/administration'
import { Blog } from '@/services/knowledge/blog/blog'
import type { BlogArticle, BlogCategory } from '@/services/knowledge/blog/records'
import type { OrganizationalUnit } from '@/services/people/organisation/records'
import { findNewGroups } from './groups'
import { everybody, type Shown } from './question'

type Place = Pick<BlogCategory, 'id'> | null | undefined

/** The groups of a category and of the one around it. */
function getAudiences(categories: BlogCategory[], place: Place) {
  // Ids are compared as numbers, so 3 and '3' match. A missing place becomes NaN, which equals
  // nothing, so no category is found.
  const find = (searched: Place) => categories.find(({ id }) => Number(id) === Number(searched?.id))
  const category = find(place)
  // The parent is looked up in the same list, so its groups are those of that state, not of the
  // copy inside the category. A category that isn't found gives undefined, which findNewGroups
  // takes as no limit.
  return [category, find(category?.parent)].map((each) => each?.organizationalUnits)
}

const toShown = (readers: string[], articles: BlogArticle[]): Shown => ({
  readers: [...new Set(readers)],
  things: { BLOG_TYPE_NAME_ARTICLES: articles.map((article) => Blog.getTitle(article) ?? '') },
})

/** The published articles that others can read once the categories are these. */
export async function findShownByCategories(before: BlogCategory[], after: BlogCategory[]) {
  // The article's own groups stand on both sides because they still limit who gets in: if they are
  // [1], widening the category from [1] to [1, 2] opens nothing.
  const findNew = (place: Place, own?: BlogArticle['organizationalUnits']) =>
    findNewGroups([own, ...getAudiences(before, place)], [own, ...getAudiences(after, place)])
  // Compares the categories alone first, which spares loading the articles when none of them lets
  // anybody in.
  if (!before.some((category) => findNew(category).length)) return null
  const articles = await BlogAdministration.getArticles()
  const opened = articles.flatMap((article) => {
    const { status, isPublic, category, organizationalUnits } = article
    const readers = status === 'publish' && !isPublic ? findNew(category, organizationalUnits) : []
    return readers.length ? { article, readers } : []
  })
  return toShown(
    opened.flatMap(({ readers }) => readers),
    opened.map(({ article }) => article),
  )
}

/** The titles of the published articles that are for some user groups. */
export async function findArticlesFor(areMeant: (groups: OrganizationalUnit[]) => boolean) {
  const articles = await BlogAdministration.getArticles()
  // Reads the groups from the category inside the article. One matching list is enough, and a
  // missing list is tested as an empty one.
  const isFor = ({ organizationalUnits, category }: BlogArticle) =>
    [organizationalUnits, category?.organizationalUnits, category?.parent?.organizationalUnits].some((groups) =>
      areMeant(groups ?? []),
    )
  return articles
    .filter((article) => article.status === 'publish' && !article.isPublic && isFor(article))
    .map((article) => Blog.getTitle(article) ?? '')
}

type Aimed = Pick<BlogArticle, 'isPublic' | 'category' | 'organizationalUnits'>

/** The same for one that gets other readers itself. */
export function findShownByArticle(article: BlogArticle, after: Aimed, categories: BlogCategory[]) {
  if (article.status !== 'publish' || article.isPublic) return null
  // Both sides use the same categories, so a difference can come just from the article's own
  // groups or its move to another category.
  const [were, are] = [article, after].map(({ category, organizationalUnits }) => [
    organizationalUnits,
    ...getAudiences(categories, category),
  ])
  // Being public outweighs the groups that the article may still have.
  return toShown(after.isPublic ? [everybody()] : findNewGroups(were, are), [article])
}
