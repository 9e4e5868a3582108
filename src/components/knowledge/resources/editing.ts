/*
 * Opens the panels in which folders, binders and resources are made and changed, and carries files
 * into a binder. Panels get copies, so that typing in them doesn't alter the records on screen.
 * Editing a folder or binder first fetches the whole record if only a summary is at hand; by
 * default, saving then reloads the state through a callback. Uploaded files take their own path,
 * on which a failure can lead to another try.
 */
import { SharedDocumentArticle } from './panels/binderPanel'
import { SharedDocumentCategory } from './panels/folderPanel'
import { SharedDocumentImportResources } from './panels/importPanel'
import { SharedDocumentResource } from './panels/resourcePanel'
import { JoinDocument } from '@/components/files/joinDocument/joinDocument'
import { Alert } from '@/core/alert/alert'
import { ask, choice, isConfirmed, tellFailure } from '@/core/alert/questions'
import { quietly, type ErrorBody } from '@/core/http'
import { getReason, isFinal } from '@/core/refusals'
import { watchPage, whileHere } from '@/core/router/currentPage'
import { reloadState } from '@/core/router/router'
import { t, tHtml } from '@/core/translations/translate'
import { act } from '@/services/actions'
import { copyRecord } from '@/services/copyRecord'
import type { UploadedFile } from '@/services/files/uploads/records'
import type { ResourceArticle, ResourceCategory, SharedResource } from '@/services/knowledge/resources/records'
import { SharedDocuments } from '@/services/knowledge/resources/sharedDocuments'

/** A copy to change. Of a summary the rest is loaded first; nothing if that fails or the person has gone elsewhere. */
async function getWhole<Kind extends ResourceCategory | ResourceArticle>(record: Kind, load: () => Promise<Kind>) {
  // Only a record marked simple_data needs the request; a full one is copied at once.
  if (!record.simple_data) return copyRecord(record)
  // Taken before the request, so that leaving during the load is noticed.
  const isStillThere = watchPage()
  let whole: Kind | null = null
  await act(record, 'opening', { send: load, settle: (answer) => (whole = answer), isAside: true })
  return isStillThere() ? whole : null
}

// Folders and binders. The short form is for the buttons beside them, the full one for the menus.

export const createCategory = (parent: ResourceCategory | null, lightVersion = true) =>
  ask(
    SharedDocumentCategory.createPanel({
      defaultParentCategory: copyRecord(parent),
      savedCallback: whileHere(reloadState),
      lightVersion,
    }),
  )

/**
 * The default callback is made when the function is called, before the record is loaded, so
 * whileHere starts from the page on which editing began.
 */
export async function editCategory(
  category: ResourceCategory,
  lightVersion = true,
  savedCallback = whileHere(reloadState),
) {
  const categoryModel = await getWhole(category, () => SharedDocuments.getCategory(category.id))
  if (!categoryModel) return
  await ask(SharedDocumentCategory.createPanel({ categoryModel, savedCallback, lightVersion }))
}

export const createArticle = (category: ResourceCategory | null, lightVersion = true) =>
  ask(
    SharedDocumentArticle.createPanel({
      defaultCategory: copyRecord(category),
      savedCallback: whileHere(reloadState),
      lightVersion,
    }),
  )

/**
 * Works like editCategory, with the binder's own loader and panel; false for lightVersion opens
 * the full form.
 */
export async function editArticle(
  article: ResourceArticle,
  lightVersion = true,
  savedCallback = whileHere(reloadState),
) {
  const articleModel = await getWhole(article, () => SharedDocuments.getArticle(article.id))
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

/** Files that didn't get into the binder are kept until they do, or until somebody gives them up. */
async function addFiles(files: UploadedFile[], articleId: number, reload: () => void): Promise<void> {
  // Ends when the files are in, the failure is final or the person declines. Another try calls
  // this function again with the same files and the same reload.
  try {
    await quietly(SharedDocumentImportResources.postMultipleFiles(files, articleId))
    reload()
  } catch (failure) {
    const { mayBeDone } = failure as ErrorBody
    if (mayBeDone) reload() // people are asked to look there
    // A final failure is only told; the question whether to try again is for the others.
    if (isFinal(failure as ErrorBody)) return tellFailure(failure as ErrorBody, 'SHARED_DOCUMENT_ERROR')
    // An empty custom_name falls back to name: a file called 'Plan' and one with only 'a.pdf' read
    // 'Plan, a.pdf'.
    const names = files.map(({ custom_name, name }) => custom_name || name).join(', ')
    const isWanted = await isConfirmed({
      title: t(getReason(failure as ErrorBody) ?? 'SHARED_DOCUMENT_ERROR'),
      text: tHtml('UI_FILES_WAIT_TO_BE_ADDED', { names }),
      button: choice('UI_RETRY'),
    })
    if (isWanted) return addFiles(files, articleId, reload)
    if (mayBeDone) reload() // they may have come late
  }
}

async function uploadResources(article: ResourceArticle) {
  const chosen = await ask(JoinDocument.createPanel({ multiple: true }))
  // The dialog may give nothing, and a choice may be empty; neither sends a request.
  if (chosen?.files.length) await addFiles(chosen.files, article.id, whileHere(reloadState))
}

/**
 * The sheet doesn't wait for what its buttons start: each callback drops its promise with void.
 */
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
