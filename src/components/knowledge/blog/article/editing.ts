import { EditArticle } from '@/components/knowledge/blog/editor/editArticle'
import { quietly } from '@/core/http'
import { reloadState } from '@/core/router/router'
import { Languages } from '@/core/settings/languages'
import { Blog } from '@/services/knowledge/blog/blog'
import type { BlogArticle } from '@/services/knowledge/blog/records'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'

/** Opens the editor once it has all that it offers; the page shows what has been saved. */
export async function editArticle(article: BlogArticle) {
  const loads = [OrganizationalUnits.getAll(), Blog.getBlogCategories(), Languages.getAllEnabled()] as const
  const [organizationalUnits, categories, availableLanguages] = await quietly(Promise.all(loads))
  EditArticle.show({ article, organizationalUnits, categories, availableLanguages }).then(reloadState, () => {})
}
