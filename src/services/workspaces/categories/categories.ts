/*
 * Loads one category or the list of them, and turns the answers into nested records. An answer
 * holds a category beside its workspaces, and each workspace beside its folders; both requests
 * read it by the same shape and pass it through `toCategory`, so that callers find folders in
 * workspaces and workspaces in categories.
 */
import { list, listIfSent, shape } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { isArchived } from '@/services/workspaces/archived'
import { folderShape, type Folder } from '@/services/workspaces/folders/records'
import { workspaceShape, type Workspace } from '@/services/workspaces/records'
import { categoryShape, type Category } from './records'

interface CategoryAnswer {
  category: Category
  workspaces?: { workspace: Workspace; folders?: Folder[] }[]
}

const answerShape = shape<CategoryAnswer>({
  category: categoryShape,
  workspaces: listIfSent(shape({ workspace: workspaceShape, folders: listIfSent(folderShape) })),
})

/**
 * A missing list becomes an empty one: a category 1 beside a workspace 2 without folders gives {
 * id: 1, workspaces: [{ id: 2, folders: [] }] }. The workspaces beside the category replace those
 * it may hold itself.
 */
const toCategory = ({ category, workspaces = [] }: CategoryAnswer): Category => ({
  ...category,
  workspaces: workspaces.map(({ workspace, folders = [] }) => ({ ...workspace, folders })),
})

/** The categories of the content tree, with their workspaces and folders. */
class CategoriesService {
  async getCategory(id: number) {
    return toCategory(await Http.get(apiPath`/categories/${id}`, { reads: answerShape }))
  }

  /** Those in the menus; for administrators `withoutAnyFilter` all of them, the archived ones included. */
  async getAllCategories(withoutAnyFilter: 0 | 1 | boolean = 0, excludedIds?: number[] | null) {
    const params = { withoutAnyFilter, 'excludedIds[]': excludedIds }
    const categories = (await Http.get('/categories', { params, reads: list(answerShape) })).map(toCategory)
    // A category without a date of its own goes too if one of its parents is archived.
    return withoutAnyFilter ? categories : categories.filter((category) => !isArchived(category))
  }
}

export const Categories = new CategoriesService()
