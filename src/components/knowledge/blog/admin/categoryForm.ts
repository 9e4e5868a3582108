/*
 * Edits a category of the blog in a panel. A stored record becomes a flat model, which the panel
 * loads anew, labels and hands to `BlogAdministration` to save. Both the loading and the names of
 * the places come from the list of all categories.
 */
import { getFieldLabels } from '@/components/knowledge/fieldLabels'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { whileHere } from '@/core/router/currentPage'
import { reloadState } from '@/core/router/router'
import { tagColors } from '@/services/colors'
import { copyRecord } from '@/services/copyRecord'
import { addUnits } from '@/services/knowledge/blog/articleModel'
import { Blog } from '@/services/knowledge/blog/blog'
import { BlogAdministration, type CategoryModel } from '@/services/knowledge/blog/administration'
import type { BlogCategory } from '@/services/knowledge/blog/records'

/**
 * The defaults stand before the copy, so stored values win over them. The parent comes last, to
 * replace the copied record with its id as text: `{ id: 7 }` becomes `'7'`.
 */
const toModel = (category?: BlogCategory): CategoryModel =>
  category
    ? {
        color: '',
        position: 0,
        organizationalUnits: [],
        ...copyRecord(category),
        parent: category.parent ? String(category.parent.id) : null,
      }
    : { name: {}, parent: null, color: tagColors[0], position: 0, organizationalUnits: [] }

const getPlaces = async () =>
  (await Blog.getBlogCategories()).map((category) => ({
    id: category.id,
    name: Blog.getLocalizedCategoryTitle(category) ?? '',
  }))

class CategoryFormService extends EditPanel<CategoryModel> {
  constructor() {
    const load = async ({ id }: CategoryModel) => {
      // Ids are compared as numbers, so `'7'` finds 7. A category that is gone gives undefined
      // instead of a model.
      const category = (await Blog.getBlogCategories()).find((each) => Number(each.id) === Number(id))
      return category && toModel(category)
    }
    super({
      name: 'blog_admin_category',
      load,
      save: (model) => BlogAdministration.saveCategory(model),
      labels: async () => getFieldLabels(await getPlaces()),
    })
  }

  createPanel(category?: BlogCategory) {
    return this.edit(toModel(category), { savedCallback: whileHere(reloadState) })
  }

  /** Takes over the groups of the chosen parent. */
  chooseParent(categories: BlogCategory[], id?: string | null) {
    // The comparison is strict, with ids as text. Null matches no category, so `addUnits` then
    // gets no parent.
    const parent = categories.find((category) => String(category.id) === id)
    if (this.model) this.model.organizationalUnits = addUnits(this.model.organizationalUnits, parent)
  }
}

export const CategoryForm = new CategoryFormService()
