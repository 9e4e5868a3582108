import { Http } from '@/core/http'
import type { Folder } from '@/services/workspaces/folders/records'
import { load } from '@/services/load'
import type { Workspace } from '@/services/workspaces/records'
import type { Category } from './records'

interface CategoryAnswer {
  category: Category
  workspaces: { workspace: Workspace; folders: Folder[] }[]
}

const toCategory = ({ category, workspaces }: CategoryAnswer): Category => ({
  ...category,
  workspaces: workspaces.map(({ workspace, folders }) => ({ ...workspace, folders })),
})

/** The categories of the content tree, with their workspaces and folders. */
class CategoriesService {
  async getCategory(id: number) {
    return toCategory(await load<CategoryAnswer>(`/categories/${id}`))
  }

  async getAllCategories(withoutAnyFilter: 0 | 1 | boolean = 0, excludedIds?: number[] | null) {
    const params = { withoutAnyFilter, 'excludedIds[]': excludedIds }
    return (await load<CategoryAnswer[]>('/categories', { params })).map(toCategory)
  }

  getAllCategoriesSimple() {
    return load<Pick<Category, 'id' | 'name'>[]>('/simple/categories')
  }

  async postCategory(category: Partial<Category>) {
    return (await Http.post<Category>('/categories', category)).data
  }

  async putCategory(category: Category) {
    return (await Http.put<Category>(`/categories/${category.id}`, category)).data
  }

  async deleteCategory(id: number) {
    return (await Http.delete(`/categories/${id}`)).data
  }

  async archiveCategory(id: number) {
    return (await Http.post(`/categories/archive/${id}`)).data
  }

  async patchCategoriesPosition(categoriesData: { categoryId: number; position: number }[]) {
    return (await Http.patch('/categories/position', { categoriesData })).data
  }
}

export const Categories = new CategoriesService()
