import { isConfirmed, warning } from '@/core/alert/questions'
import { t, tHtml } from '@/core/translations/translate'
import { act, withdraw } from '@/services/actions'
import type { ResourceArticle, ResourceCategory, SharedResource } from '@/services/knowledge/sharedDocuments/records'
import { SharedDocuments } from '@/services/knowledge/sharedDocuments/sharedDocuments'

// Each returns whether it is gone.

const remove = 'ADMIN_MENU_HELPDESK_COMMON_DELETE_BUTTON_LABEL'

export const deleteCategory = async (category: ResourceCategory) =>
  (await isConfirmed({
    title: t('SHARED_DOCUMENT_REMOVE_CATEGORY'),
    text: t('SHARED_DOCUMENT_REMOVE_CATEGORY_CONFIRM'),
    button: warning(remove),
  })) && act(category, 'removal', { send: () => withdraw(SharedDocuments.deleteCategory(category.id)) })

export const deleteArticle = async (article: ResourceArticle, count = Number(article.resources_count ?? 0)) =>
  (await isConfirmed({
    title: t('SHARED_DOCUMENT_REMOVE_ARTICLE'),
    text: tHtml('SHARED_DOCUMENT_REMOVE_ARTICLE_CONFIRM', { count_documents: count }),
    button: warning(remove),
  })) && act(article, 'removal', { send: () => withdraw(SharedDocuments.deleteArticle(article.id)) })

export const deleteResource = async (resource: SharedResource) =>
  (await isConfirmed({
    title: t('SHARED_DOCUMENT_REMOVE_RESOURCE'),
    text: t('SHARED_DOCUMENT_REMOVE_RESOURCE_CONFIRM'),
    button: warning(remove),
  })) && act(resource, 'removal', { send: () => withdraw(SharedDocuments.deleteResource(resource.id)) })

export const deleteAllResources = async (article: ResourceArticle) =>
  (await isConfirmed({
    title: t('SHARED_DOCUMENT_CLEAN_ALL_RESOURCES_CONFIRM'),
    text: t('SHARED_DOCUMENT_CLEAN_ALL_RESOURCES_CONFIRM_TEXT'),
    button: warning('DIALOG_YES'),
  })) && act(article, 'removal', { send: () => withdraw(SharedDocuments.deleteResourcesForArticle(article.id)) })
