/*
 * Asks before a folder, a binder, one resource or all resources of a binder are deleted, and then
 * sends the request. Each function builds a question and a `seen` record, which pairs what the
 * person was shown with a way to load it afresh, and hands both to `end`. The state that comes
 * back from there goes along with the delete request. Folders need a step more: their content is
 * loaded first, to count what would be lost.
 */
import { toRemovalQuestion } from '@/components/ui/list/editing'
import { warning } from '@/core/alert/questions'
import type { ConfirmOptions } from '@/core/alert/records'
import { isRefused, quietly, type ErrorBody } from '@/core/http'
import { whileHere } from '@/core/router/currentPage'
import { reloadState } from '@/core/router/router'
import { t, tHtml } from '@/core/translations/translate'
import { act, withdraw } from '@/services/actions'
import { see, type Seen } from '@/services/decisions'
import { SharedDocumentsOrder } from '@/services/knowledge/resources/order'
import type { ResourceArticle, ResourceCategory, SharedResource } from '@/services/knowledge/resources/records'
import { SharedDocuments } from '@/services/knowledge/resources/sharedDocuments'
import {
  findContent,
  toBinderState,
  toFolderState,
  toResourcesState,
  toResourceState,
} from '@/services/knowledge/resources/comparedState'

// Each returns whether it is gone.

const remove = 'ADMIN_MENU_HELPDESK_COMMON_DELETE_BUTTON_LABEL'

/**
 * The shared last step of all four removals. The reload for a refusal is prepared here, before
 * anything is sent, while the page is still the one where the removal began.
 */
const end = (record: object, question: ConfirmOptions, seen: Seen, request: (state?: string) => Promise<unknown>) =>
  act(record, 'removal', { question, seen, send: (state) => withdraw(request(state)), refused: whileHere(reloadState) })

/**
 * The least that is needed to place a binder in a folder; both ways of loading binders can supply
 * it.
 */
type Held = Pick<ResourceArticle, 'id'> & { category?: { id: number } }

/** Some servers list the binders only to administrators: whoever manages a folder asks each of those within. */
async function loadBinders(id: number, folders: ResourceCategory[]): Promise<Held[]> {
  try {
    // Only a refusal leads on to the slower way below; any other failure is thrown on, since
    // asking folder by folder would not answer it.
    return await quietly(SharedDocumentsOrder.getArticles(), isRefused)
  } catch (failure) {
    if (!isRefused(failure as ErrorBody)) throw failure
  }
  // The folder itself comes first, then those within it. For folder 3 holding 5 and 8, the ids are
  // 3, 5, 8.
  const ids = [id, ...findContent(id, folders, []).inner.map((folder) => folder.id)]
  // One folder that can't be loaded makes the whole call fail, so the question never names a
  // number that is too low.
  const opened = await Promise.all(ids.map((folderId) => SharedDocuments.getCategory(folderId)))
  // Answers keep the order of `ids`, so the index tells the folder: a binder from the second
  // answer above belongs to folder 5.
  return opened.flatMap(({ articles = [] }, index) =>
    articles.map((article) => ({ id: article.id, category: { id: ids[index] } })),
  )
}

/**
 * One after the other, because `loadBinders` may need the folders to know which ones to ask.
 */
async function loadContent(id: number) {
  const folders = await SharedDocumentsOrder.getCategories()
  return { folders, binders: await loadBinders(id, folders) }
}

/** Asks with the number of folders and binders that go along, at any depth. */
export async function deleteCategory(
  category: ResourceCategory,
  question = { title: 'SHARED_DOCUMENT_REMOVE_CATEGORY', text: 'SHARED_DOCUMENT_REMOVE_CATEGORY_CONFIRM' },
) {
  // The name is kept as the person saw it; it is part of the state that is compared later.
  const { id, name } = category
  let content: Awaited<ReturnType<typeof loadContent>> | undefined
  await act(category, 'opening', {
    send: () => loadContent(id),
    settle: (loaded) => void (content = loaded),
    isAside: true,
  })
  // Only `settle` fills `content`, so after a failed load nothing is asked or deleted, and the
  // folder counts as still there.
  if (!content) return false
  const { inner, held } = findContent(id, content.folders, content.binders)
  // Loads folders and binders again for the comparison, with the folder's present name. If the
  // folder is gone by then, the result is `undefined`.
  const load = async () => {
    const now = await loadContent(id)
    const folder = now.folders.find((each) => each.id === id)
    return folder && { ...now, name: folder.name }
  }
  // The name is compared along with the content, so a renamed folder differs from the one in the
  // question too.
  const seen = see({ ...content, name }, (now) => toFolderState({ id, name: now.name }, now.folders, now.binders), {
    load,
  })
  // The folder itself isn't counted, only what goes along with it.
  const losses = { UI_FOLDER: inner.length, UI_BINDER: held.length }
  return end(category, toRemovalQuestion({ ...question, subject: name, losses }), seen, (state) =>
    SharedDocuments.deleteCategory(id, state),
  )
}

/**
 * The number of documents in the question comes from the same `toBinderState` that serves the
 * comparison, so the two can't drift apart.
 */
export function deleteArticle(article: ResourceArticle) {
  const seen = see(article, toBinderState, { load: () => SharedDocuments.getArticle(article.id) })
  const question = {
    title: t('SHARED_DOCUMENT_REMOVE_ARTICLE'),
    subject: article.title,
    text: tHtml('SHARED_DOCUMENT_REMOVE_ARTICLE_CONFIRM', { count_documents: toBinderState(article)[1] }),
    button: warning(remove),
  }
  return end(article, question, seen, (state) => SharedDocuments.deleteArticle(article.id, state))
}

export function deleteResource(resource: SharedResource, { id }: ResourceArticle) {
  // The present resource is looked up in its reloaded binder, and is `undefined` when it has been
  // removed or the binder has no list.
  const load = async () => (await SharedDocuments.getArticle(id)).resources?.find((each) => each.id === resource.id)
  const seen = see(resource, toResourceState, { load })
  const question = {
    title: t('SHARED_DOCUMENT_REMOVE_RESOURCE'),
    subject: resource.label,
    text: t('SHARED_DOCUMENT_REMOVE_RESOURCE_CONFIRM'),
    button: warning(remove),
  }
  return end(resource, question, seen, (state) => SharedDocuments.deleteResource(resource.id, state))
}

/**
 * The binder stays and only its resources go, so the comparison uses `toResourcesState` and not
 * the state of the whole binder.
 */
export function deleteAllResources(article: ResourceArticle) {
  const seen = see(article, toResourcesState, { load: () => SharedDocuments.getArticle(article.id) })
  const question = {
    title: t('SHARED_DOCUMENT_CLEAN_ALL_RESOURCES_CONFIRM'),
    subject: article.title,
    text: t('SHARED_DOCUMENT_CLEAN_ALL_RESOURCES_CONFIRM_TEXT'),
    button: warning('DIALOG_YES'),
  }
  return end(article, question, seen, (state) => SharedDocuments.deleteResourcesForArticle(article.id, state))
}
