/*
 * Backs the form that creates or changes a folder. `createPanel` builds the form's model and keeps
 * a copy of the folder's groups as they were; `save` compares the two through `findToClose` and
 * notes the answer in the shared `about` object. The inherited save comes after that, and the
 * `save` function given to the constructor writes the folder first and then closes what lies in
 * it.
 */
import { ask } from '@/core/alert/questions'
import { ResourceEditing, toCategoryModel, type CategoryModel } from '@/services/knowledge/resources/editing'
import type { ResourceCategory } from '@/services/knowledge/resources/records'
import { SharedDocuments } from '@/services/knowledge/resources/sharedDocuments'
import { getFieldLabels } from '@/components/knowledge/fieldLabels'
import { OptionsPanel, showOptions, type ShortOpening } from './options'
import { close, findToClose, type StillOpen } from './takenAway'

interface Options extends ShortOpening {
  categoryModel?: ResourceCategory | null
  defaultParentCategory?: ResourceCategory | null
}

/** The folder that the dialog shows: its groups as they were, and what closes with it. */
interface OpenFolder {
  units: string[]
  closing?: StillOpen | null
}

const closeWith = ({ closing }: OpenFolder, model: CategoryModel) =>
  closing ? close(closing, model) : Promise.resolve()

class SharedDocumentCategoryService extends OptionsPanel<CategoryModel> {
  /** It finds out what stays open in the folder. */
  private isLooking = false

  constructor() {
    super({
      name: 'add_edit_shared_document_category_shared',
      load: async ({ id }) => toCategoryModel(await SharedDocuments.getCategory(id!)),
      save: (model, about) =>
        ResourceEditing.saveCategory(model)
          .then((saved) => closeWith(about as OpenFolder, model).then(() => saved))
          .catch((failure) => showOptions(SharedDocumentCategory, failure)),
      labels: async () => getFieldLabels(await ResourceEditing.getAllCategories()),
    })
  }

  createPanel({ categoryModel, defaultParentCategory: parent, ...options }: Options = {}) {
    const model = toCategoryModel(categoryModel, parent)
    // A copy: edits to the model's own list must not reach it, or no group would ever seem to be
    // taken away.
    const about: OpenFolder = { units: [...model.organizational_units] }
    return this.show({ ...options, about, parent: parent?.id }, model)
  }

  override isSaving() {
    // The inherited save has not begun while the content is being looked through, so that time has
    // to count as well.
    return this.isLooking || super.isSaving()
  }

  override async save() {
    const { model } = this
    const about = this.about as OpenFolder
    if (!model || this.isLooking) return
    // Set before the first wait, so that a second call returns above instead of asking twice.
    this.isLooking = true
    // A folder that isn't taken from anybody has nothing to close.
    const found = await ask(findToClose(model, about.units)).finally(() => (this.isLooking = false))
    // `undefined` means that no answer came, and nothing is saved. `null` means that there is
    // nothing to close or that it stays open, and saving goes on. A model that was replaced
    // meanwhile is not saved on the strength of this answer.
    if (found === undefined || this.model !== model) return
    about.closing = found
    await super.save()
  }
}

export const SharedDocumentCategory = new SharedDocumentCategoryService()
