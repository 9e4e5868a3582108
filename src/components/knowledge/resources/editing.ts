import { SharedDocumentArticle } from '@/components/knowledge/resourcePanels/articlePanel'
import { SharedDocumentCategory } from '@/components/knowledge/resourcePanels/categoryPanel'
import { SharedDocumentImportResources } from '@/components/knowledge/resourcePanels/importPanel'
import { SharedDocumentResource } from '@/components/knowledge/resourcePanels/resourcePanel'
import { JoinDocument } from '@/components/files/joinDocument/joinDocument'
import { Alert } from '@/core/alert/alert'
import { ask, tell } from '@/core/alert/questions'
import { quietly } from '@/core/http'
import { reloadState } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { copyRecord } from '@/services/copy'
import type { ResourceArticle, ResourceCategory, SharedResource } from '@/services/knowledge/sharedDocuments/records'
import { SharedDocuments } from '@/services/knowledge/sharedDocuments/sharedDocuments'

const savedCallback = () => void reloadState()
const ignoreFailure = () => null // the request layer has shown the failure

// Folders and binders. The short form is for the buttons beside them, the full one for the menus.

export const createCategory = (parent: ResourceCategory | null, lightVersion = true) =>
  ask(
    SharedDocumentCategory.createPanel({
      defaultParentCategory: copyRecord(parent),
      savedCallback,
      lightVersion,
    }),
  )

export async function editCategory(category: ResourceCategory, lightVersion = true) {
  const categoryModel = category.simple_data
    ? await SharedDocuments.getCategory(category.id).catch(ignoreFailure)
    : copyRecord(category)
  if (!categoryModel) return
  await ask(SharedDocumentCategory.createPanel({ categoryModel, savedCallback, lightVersion }))
}

export const createArticle = (category: ResourceCategory | null, lightVersion = true) =>
  ask(
    SharedDocumentArticle.createPanel({
      defaultCategory: copyRecord(category),
      savedCallback,
      lightVersion,
    }),
  )

export async function editArticle(article: ResourceArticle, lightVersion = true) {
  const articleModel = article.simple_data
    ? await SharedDocuments.getArticle(article.id).catch(ignoreFailure)
    : copyRecord(article)
  if (!articleModel) return
  await ask(SharedDocumentArticle.createPanel({ articleModel, savedCallback, lightVersion }))
}

// Resources

export const editResource = (article: ResourceArticle, resource?: SharedResource) =>
  ask(
    SharedDocumentResource.createPanel({
      articleModel: copyRecord(article),
      ...(resource && { resourceModel: copyRecord(resource) }),
    }),
  )

async function uploadResources(article: ResourceArticle) {
  const chosen = await ask(JoinDocument.createPanel({ multiple: true }))
  if (!chosen?.files.length) return
  try {
    await quietly(SharedDocumentImportResources.postMultipleFiles(chosen.files, article.id))
    reloadState()
  } catch {
    tell('SHARED_DOCUMENT_ERROR')
  }
}

export function showAddSheet(article: ResourceArticle) {
  const importResources = () => ask(SharedDocumentImportResources.createPanel({ articleModel: copyRecord(article) }))
  Alert.showActionSheet({
    title: t('SHARED_DOCUMENT_ADD_SOME_DIRECT_RESOURCES'),
    buttons: [
      { label: t('SHARED_DOCUMENT_UPLOAD_ONE_OR_MULTIPLE_FILES'), callback: () => void uploadResources(article) },
      { label: t('SHARED_DOCUMENT_ADD_ONE_RESOURCE'), callback: () => void editResource(article) },
      { label: t('SHARED_DOCUMENT_IMPORT_MULTIPLE_RESOURCES'), callback: () => void importResources() },
    ],
  })
}
