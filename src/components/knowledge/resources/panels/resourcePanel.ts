/*
 * Backs the form for a single resource of a binder. `createPanel` builds the model from the binder
 * and the resource, if there is one, and passes it to the inherited `edit`; the functions given to
 * the constructor load, save and label it. After saving, the page is reloaded by way of
 * `whileHere`.
 */
import { whileHere } from '@/core/router/currentPage'
import { reloadState } from '@/core/router/router'
import { toResourceModel, type ResourceModel } from '@/services/knowledge/resources/editing'
import type { ResourceArticle, SharedResource } from '@/services/knowledge/resources/records'
import { SharedDocuments } from '@/services/knowledge/resources/sharedDocuments'
import { getFieldLabels } from '@/components/knowledge/fieldLabels'
import { EditPanel } from '@/components/ui/editing/editPanel'

interface Options {
  articleModel: ResourceArticle
  resourceModel?: SharedResource | null
}

class SharedDocumentResourceService extends EditPanel<ResourceModel> {
  constructor() {
    const load = async ({ id, articleId }: ResourceModel) => {
      const article = await SharedDocuments.getArticle(articleId!)
      // The resource is picked out of its freshly loaded binder. Both ids become numbers first, so
      // that 7 and '7' match.
      const resource = article.resources?.find((each) => Number(each.id) === Number(id))
      // Gives `undefined` when the binder no longer holds the resource.
      return resource && toResourceModel(article, resource)
    }
    super({
      name: 'import_shared_document_resource_shared',
      load,
      save: (model) => SharedDocuments.postResource(model),
      labels: () => getFieldLabels([]),
    })
  }

  createPanel({ articleModel, resourceModel }: Options) {
    const model = toResourceModel(articleModel, resourceModel)
    return this.edit(model, { parent: articleModel.id, savedCallback: whileHere(reloadState) })
  }
}

export const SharedDocumentResource = new SharedDocumentResourceService()
