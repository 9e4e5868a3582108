/*
 * Runs the dialog in which a binder is created or changed. createPanel turns the record and the
 * default category into a form model and hands it to EditPanel, which is given the ways to load,
 * save and label such a model. save() stops before the request while something needed is missing.
 */
import { showFirstFault } from '@/components/ui/controls/firstFault'
import { Alert } from '@/core/alert/alert'
import { tell } from '@/core/alert/questions'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import { ResourceEditing, toArticleModel, type ArticleModel } from '@/services/knowledge/sharedDocuments/editing'
import type { ResourceArticle, ResourceCategory } from '@/services/knowledge/sharedDocuments/records'
import { SharedDocuments } from '@/services/knowledge/sharedDocuments/sharedDocuments'
import { getFieldLabels } from '@/components/knowledge/fieldLabels'
import { EditPanel, type Opening } from '@/components/ui/editing/editPanel'

interface Options extends Opening {
  articleModel?: ResourceArticle | null
  defaultCategory?: ResourceCategory | null
}

const tellMissingType = () =>
  Alert.showToast({
    text: punctuate(t('SHARED_DOCUMENT_RESOURCE_TYPE'), ':', t('WORKSPACE_CUSTOM_FORM_FIELD_REQUIRED')),
    duration: 1500,
  })

class SharedDocumentArticleService extends EditPanel<ArticleModel> {
  constructor() {
    // Expects a model with an id; a new binder has nothing to load.
    const load = async ({ id, organizational_units }: ArticleModel) => {
      const now = toArticleModel(await SharedDocuments.getArticle(id!))
      // A binder that is for nobody yet takes the groups of the form.
      return now.organizational_units.length ? now : { ...now, organizational_units }
    }
    super({
      name: 'add_edit_shared_document_article',
      load,
      save: (model) => ResourceEditing.saveArticle(model),
      labels: async () => getFieldLabels(await ResourceEditing.getAllCategories()),
    })
  }

  /**
   * The default category goes into the model and also gives, by its id, the place of the opening.
   */
  createPanel({ articleModel, defaultCategory: category, ...options }: Options = {}) {
    return this.edit(toArticleModel(articleModel, category), { ...options, place: category?.id })
  }

  /**
   * Sends the model only when nothing is missing; otherwise it stays in the form, and
   * showFirstFault runs after the message.
   */
  async save() {
    if (this.tellMissing()) await showFirstFault()
    else await super.save()
  }

  /** Says what is still missing. Returns whether something is. */
  private tellMissing() {
    // Tells one thing at a time, in this order: category, labels, types. Without a model the
    // category counts as missing, so nothing is sent.
    const { category, shared_document_article_resources: resources = [] } = this.model ?? {}
    if (!category) tell('ADMIN_MENU_HELPDESK_COMMON_ARTICLE_NO_CATEGORY_ERROR')
    else if (resources.some(({ label }) => label === undefined || label === null))
      tell('SHARED_DOCUMENT_ARTICLE_NO_LABEL_RESOURCES')
    else if (resources.some(({ type }) => !type)) tellMissingType()
    else return false
    return true
  }
}

export const SharedDocumentArticle = new SharedDocumentArticleService()
