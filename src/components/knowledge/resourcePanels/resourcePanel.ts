/*
 * Runs the dialog for one resource of a binder. The resource is loaded by way of its binder: load
 * fetches that and picks the resource out of it. A save is followed by a reload of the current
 * state.
 */
import { reactive } from 'vue'
import { reloadState } from '@/core/router/router'
import { toResourceModel, type ResourceModel } from '@/services/knowledge/sharedDocuments/editing'
import type { ResourceArticle, SharedResource } from '@/services/knowledge/sharedDocuments/records'
import { SharedDocuments } from '@/services/knowledge/sharedDocuments/sharedDocuments'
import { EditPanel } from '@/components/knowledge/editing/editPanel'

interface Options {
  articleModel: ResourceArticle
  resourceModel?: SharedResource | null
}

class SharedDocumentResourceService extends EditPanel<ResourceModel> {
  constructor() {
    const send = (model: ResourceModel) => SharedDocuments.postResource(model)
    const load = async ({ id, articleId }: ResourceModel) => {
      const article = await SharedDocuments.getArticle(articleId!)
      // Both ids are made numbers, so '7' matches 7. A resource that is no longer in the binder
      // gives undefined.
      const resource = article.resources?.find((each) => Number(each.id) === Number(id))
      return resource && toResourceModel(article, resource)
    }
    super('import_shared_document_resource_shared', 'shared-resource.drafts', send, load)
  }

  createPanel({ articleModel, resourceModel }: Options) {
    const options = { savedCallback: () => void reloadState() }
    return this.begin(toResourceModel(articleModel, resourceModel), articleModel.id, options)
  }
}

export const SharedDocumentResource = reactive(new SharedDocumentResourceService()) as SharedDocumentResourceService
