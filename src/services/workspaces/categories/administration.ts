/*
 * Lists, creates, changes, archives, deletes and reorders categories by request. Each request that
 * writes carries the shared `write` options, which name the tree, the posts and the workspaces as
 * changed; the one that lists carries none of them.
 */
import { id, list, shape, text } from '@/core/answerShapes'
import { apiPath, Http, type RequestOptions } from '@/core/http'
import type { Category } from './records'

/** Options of a request that changes a category. */
const write = { changes: ['tree', 'posts', 'workspaces'] } satisfies RequestOptions

/** Categories as administrators see and change them. */
class CategoryAdministrationService {
  getAllCategoriesSimple() {
    return Http.get<Pick<Category, 'id' | 'name'>[]>('/simple/categories', { reads: list(shape({ id, name: text })) })
  }

  postCategory(category: Partial<Category>) {
    return Http.post<Category>('/categories', category, { ...write, doubles: true })
  }

  putCategory(category: Category) {
    return Http.put<Category>(apiPath`/categories/${category.id}`, category, write)
  }

  /**
   * `seen` goes along as an option, not in the address, and is undefined where a caller leaves it
   * out.
   */
  deleteCategory(id: number, seen?: string) {
    return Http.delete(apiPath`/categories/${id}`, { ...write, seen })
  }

  /**
   * The id in the path says it all, so there is no body.
   */
  archiveCategory(id: number) {
    return Http.post(apiPath`/categories/archive/${id}`, undefined, { ...write, doubles: false })
  }

  patchCategoriesPosition(categoriesData: { categoryId: number; position: number }[]) {
    return Http.patch('/categories/position', { categoriesData }, write)
  }
}

export const CategoryAdministration = new CategoryAdministrationService()
