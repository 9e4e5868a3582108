/*
 * Runs the dialog for a folder: the record is turned into a form model, begun under the id of its
 * default parent, and saved or loaded again through the functions given to EditPanel.
 */
import { reactive } from 'vue'
import { ResourceEditing, toCategoryModel, type CategoryModel } from '@/services/knowledge/sharedDocuments/editing'
import type { ResourceCategory } from '@/services/knowledge/sharedDocuments/records'
import { SharedDocuments } from '@/services/knowledge/sharedDocuments/sharedDocuments'
import { EditPanel, type SavedOptions } from '@/components/knowledge/editing/editPanel'

interface Options extends SavedOptions {
  categoryModel?: ResourceCategory | null
  defaultParentCategory?: ResourceCategory | null
}

class SharedDocumentCategoryService extends EditPanel<CategoryModel> {
  constructor() {
    const send = (model: CategoryModel) => ResourceEditing.saveCategory(model)
    const load = async ({ id }: CategoryModel) => toCategoryModel(await SharedDocuments.getCategory(id!))
    super('add_edit_shared_document_category_shared', 'resource-category.drafts', send, load)
  }

  createPanel({ categoryModel, defaultParentCategory: parent, ...options }: Options = {}) {
    return this.begin(toCategoryModel(categoryModel, parent), parent?.id, options)
  }
}

/**
 * One reactive instance is shared by all importers, so templates follow its changes. The cast
 * restores the class type, since the mapped type that reactive returns drops private and protected
 * members.
 */
export const SharedDocumentCategory = reactive(new SharedDocumentCategoryService()) as SharedDocumentCategoryService
