/*
 * Runs the dialog of a binder with its advanced options. createPanel remembers the groups that the
 * model had at the opening; save passes them with the model to closeResources and goes on only
 * after that has resolved. A failed save hands its failure to showOptions, while tellMissing opens
 * the options when something missing stands among them.
 */
import { ask, tell } from '@/core/alert/questions'
import {
  findMissingOfBinder,
  ResourceEditing,
  toArticleModel,
  type ArticleModel,
} from '@/services/knowledge/resources/editing'
import type { ResourceArticle, ResourceCategory } from '@/services/knowledge/resources/records'
import { SharedDocuments } from '@/services/knowledge/resources/sharedDocuments'
import { getFieldLabels } from '@/components/knowledge/fieldLabels'
import { OptionsPanel, showOptions, type ShortOpening } from './options'
import { closeResources } from './takenAway'

interface Options extends ShortOpening {
  articleModel?: ResourceArticle | null
  defaultCategory?: ResourceCategory | null
}

class SharedDocumentArticleService extends OptionsPanel<ArticleModel> {
  constructor() {
    const load = async ({ id, organizational_units }: ArticleModel) => {
      const now = toArticleModel(await SharedDocuments.getArticle(id!))
      // A binder that is for nobody yet takes the groups of the form.
      return now.organizational_units.length ? now : { ...now, organizational_units }
    }
    super({
      name: 'add_edit_shared_document_article',
      load,
      save: (model) =>
        ResourceEditing.saveArticle(model).catch((failure) => showOptions(SharedDocumentArticle, failure)),
      parts: ['shared_document_article_resources'],
      labels: async () => getFieldLabels(await ResourceEditing.getAllCategories()),
    })
  }

  createPanel({ articleModel, defaultCategory: category, ...options }: Options = {}) {
    const model = toArticleModel(articleModel, category)
    // The groups are copied, so that changes to the form's array don't alter the remembered ones.
    return this.show({ ...options, about: [...model.organizational_units], parent: category?.id }, model)
  }

  override async save() {
    const { model } = this
    // Whatever closeResources answers becomes true, so an empty answer can't be taken for a no.
    const isMeant = model && (await ask(closeResources(model, this.about as string[]).then(() => true)))
    // Another record may have been opened while the question stood; it must not be saved in place
    // of this one.
    if (isMeant && this.model === model) await super.save()
  }

  /** Names what stands among the options, and opens them. */
  tellMissing() {
    // A missing title ends the check at once. Missing groups open the options without a message;
    // anything else opens them and tells the first one found.
    const { title, organizational_units: units, ...options } = findMissingOfBinder(this.model!)
    const missing = Object.values(options).find(Boolean)
    if (title) return
    if (units || missing) this.lightVersion = false
    if (!units && missing) tell(missing)
  }
}

export const SharedDocumentArticle = new SharedDocumentArticleService()
