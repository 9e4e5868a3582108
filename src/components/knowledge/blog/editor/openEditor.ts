/*
 * Opens the article editor from anywhere, with or without an article. A caller that already has
 * the choices passes them on; otherwise they are loaded first, and if one of the three requests
 * fails, the editor doesn't open.
 */
import { ask } from '@/core/alert/questions'
import { Languages } from '@/core/settings/languages'
import { Blog } from '@/services/knowledge/blog/blog'
import type { BlogArticle } from '@/services/knowledge/blog/records'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import { EditArticle, type Offered } from './editArticle'

async function loadOffered(): Promise<Offered> {
  // The names follow the order of the requests, so both lists have to change together.
  const [organizationalUnits, availableLanguages, categories] = await Promise.all([
    OrganizationalUnits.getAll(),
    Languages.getAllEnabled(),
    Blog.getBlogCategories(),
  ])
  return { organizationalUnits, availableLanguages, categories }
}

/** Lets somebody write an article, and shows the screen anew once it is saved. */
export async function openEditor(article?: BlogArticle, offered?: Offered) {
  const choices = offered ?? (await loadOffered())
  await ask(EditArticle.show({ article, ...choices }))
}
