import { ResourceEditing, toCategoryModel, type CategoryModel } from '@/services/knowledge/resources/editing'
import type { ResourceCategory } from '@/services/knowledge/resources/records'
import { SharedDocuments } from '@/services/knowledge/resources/sharedDocuments'
import { getFieldLabels } from '@/components/knowledge/fieldLabels'
import { OptionsPanel, showOptions, type ShortOpening } from './options'

interface Options extends ShortOpening {
  categoryModel?: ResourceCategory | null
  defaultParentCategory?: ResourceCategory | null
}

class SharedDocumentCategoryService extends OptionsPanel<CategoryModel> {
  constructor() {
    super({
      name: 'add_edit_shared_document_category_shared',
      load: async ({ id }) => toCategoryModel(await SharedDocuments.getCategory(id!)),
      save: (model) =>
        ResourceEditing.saveCategory(model).catch((failure) => showOptions(SharedDocumentCategory, failure)),
      labels: async () => getFieldLabels(await ResourceEditing.getAllCategories()),
    })
  }

  createPanel({ categoryModel, defaultParentCategory: parent, ...options }: Options = {}) {
    return this.show({ ...options, parent: parent?.id }, toCategoryModel(categoryModel, parent))
  }
}

export const SharedDocumentCategory = new SharedDocumentCategoryService()
