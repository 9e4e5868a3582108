import { isRemovalConfirmed } from '@/components/ui/list/editing'
import { isConfirmed, warning } from '@/core/alert/questions'
import { t, tHtml } from '@/core/translations/translate'
import { act, withdraw } from '@/services/actions'
import { SharedDocumentsOrder } from '@/services/knowledge/resources/order'
import type { ResourceArticle, ResourceCategory, SharedResource } from '@/services/knowledge/resources/records'
import { SharedDocuments } from '@/services/knowledge/resources/sharedDocuments'

// Each returns whether it is gone.

const remove = 'ADMIN_MENU_HELPDESK_COMMON_DELETE_BUTTON_LABEL'

/** Asks with the number of folders and binders that go along, at any depth. */
export async function deleteCategory(
  category: ResourceCategory,
  question = { title: 'SHARED_DOCUMENT_REMOVE_CATEGORY', text: 'SHARED_DOCUMENT_REMOVE_CATEGORY_CONFIRM' },
) {
  let losses: Record<string, number> = {}
  const isCounted = await act(category, 'opening', {
    send: () => Promise.all([SharedDocumentsOrder.getCategories(), SharedDocumentsOrder.getArticles()]),
    settle([folders, binders]) {
      const getWithin = (id: number): number[] =>
        folders.filter(({ parent }) => parent?.id === id).flatMap((folder) => [folder.id, ...getWithin(folder.id)])
      const inner = getWithin(category.id)
      const isWithin = (folder?: { id: number }) => folder?.id === category.id || inner.includes(folder?.id ?? 0)
      const held = binders.filter((binder) => isWithin(binder.category))
      losses = { UI_FOLDER: inner.length, UI_BINDER: held.length }
    },
  })
  return (
    isCounted &&
    (await isRemovalConfirmed({ ...question, subject: category.name, losses })) &&
    act(category, 'removal', { send: () => withdraw(SharedDocuments.deleteCategory(category.id)) })
  )
}

export const deleteArticle = async (article: ResourceArticle, count = Number(article.resources_count ?? 0)) =>
  (await isConfirmed({
    title: t('SHARED_DOCUMENT_REMOVE_ARTICLE'),
    subject: article.title,
    text: tHtml('SHARED_DOCUMENT_REMOVE_ARTICLE_CONFIRM', { count_documents: count }),
    button: warning(remove),
  })) && act(article, 'removal', { send: () => withdraw(SharedDocuments.deleteArticle(article.id)) })

export const deleteResource = async (resource: SharedResource) =>
  (await isConfirmed({
    title: t('SHARED_DOCUMENT_REMOVE_RESOURCE'),
    subject: resource.label,
    text: t('SHARED_DOCUMENT_REMOVE_RESOURCE_CONFIRM'),
    button: warning(remove),
  })) && act(resource, 'removal', { send: () => withdraw(SharedDocuments.deleteResource(resource.id)) })

export const deleteAllResources = async (article: ResourceArticle) =>
  (await isConfirmed({
    title: t('SHARED_DOCUMENT_CLEAN_ALL_RESOURCES_CONFIRM'),
    subject: article.title,
    text: t('SHARED_DOCUMENT_CLEAN_ALL_RESOURCES_CONFIRM_TEXT'),
    button: warning('DIALOG_YES'),
  })) && act(article, 'removal', { send: () => withdraw(SharedDocuments.deleteResourcesForArticle(article.id)) })
