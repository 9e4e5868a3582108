import { showFirstFault } from '@/components/ui/controls/firstFault'
import { tellRequired } from '@/components/ui/form/tellRequired'
import { tell } from '@/core/alert/questions'
import {
  isUnfinished,
  ResourceEditing,
  toArticleModel,
  type ArticleModel,
} from '@/services/knowledge/resources/editing'
import type { ResourceArticle, ResourceCategory } from '@/services/knowledge/resources/records'
import { SharedDocuments } from '@/services/knowledge/resources/sharedDocuments'
import { getFieldLabels } from '@/components/knowledge/fieldLabels'
import { EditPanel, type Opening } from '@/components/ui/editing/editPanel'
import { showOptions } from './options'

interface Options extends Opening {
  articleModel?: ResourceArticle | null
  defaultCategory?: ResourceCategory | null
}

const valueLabels = { attachment: 'SHARED_DOCUMENT_FILE', link: 'SHARED_DOCUMENT_LINK', action: 'UI_WRITE_POST' }

class SharedDocumentArticleService extends EditPanel<ArticleModel> {
  /** Something was missing when somebody wanted to save. */
  wasRefused = false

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
    this.wasRefused = false
    return this.edit(toArticleModel(articleModel, category), { ...options, place: category?.id })
  }

  async save() {
    this.wasRefused = this.tellMissing()
    if (this.wasRefused) await showFirstFault()
    else await super.save()
  }

  /** Says what is still missing. Returns whether something is. */
  private tellMissing() {
    const { category, shared_document_article_resources: resources = [] } = this.model ?? {}
    const unfinished = resources.find(isUnfinished)
    if (!category) tell('ADMIN_MENU_HELPDESK_COMMON_ARTICLE_NO_CATEGORY_ERROR')
    else if (resources.some(({ label }) => label === undefined || label === null))
      tell('SHARED_DOCUMENT_ARTICLE_NO_LABEL_RESOURCES')
    else if (resources.some(({ type }) => !type)) tellRequired('SHARED_DOCUMENT_RESOURCE_TYPE')
    else if (unfinished) tellRequired(valueLabels[unfinished.type!])
    else return false
    return true
  }
}

export const SharedDocumentArticle = new SharedDocumentArticleService()
