/*
 * Shows the action sheets for a folder and a binder, and leads each button to the editing,
 * announcing or deletion of that record. Edits and creations start here in the full form, by
 * passing false for lightVersion. After a deletion the person is taken to the folder above, unless
 * it didn't happen or they have moved on.
 */
import { Alert } from '@/core/alert/alert'
import { go } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import type { ResourceArticle, ResourceCategory } from '@/services/knowledge/resources/records'
import { announce } from './announce'
import { createArticle, createCategory, editArticle, editCategory } from './editing'
import { watchPage } from '@/core/router/currentPage'
import { deleteArticle, deleteCategory } from './removal'

/** Opens a folder; without an id, the top of the space. */
const goToCategory = (id?: number | null) =>
  id ? go('auth.sharedDocuments.categories', { categoryId: id }) : go('auth.sharedDocuments.root-categories')

export function showCategoryOptions(category: ResourceCategory) {
  // Taken when the sheet opens, so that moving on at any time before the deletion is done counts.
  const isStillThere = watchPage()
  // Deleting folder 12 inside folder 5 leads to 5; a folder without a parent leads to the top of
  // the space.
  const leave = async () => (await deleteCategory(category)) && isStillThere() && goToCategory(category.parent?.id)
  Alert.showActionSheet({
    title: t('CHAT_DETAILS_PANEL_ACTIONS_TITLE_LABEL'),
    buttons: [
      { label: t('CREATE_SHARED_RESOURCE_CATEGORY'), callback: () => void createCategory(category, false) },
      { label: t('CREATE_SHARED_RESOURCES_ARTICLE'), callback: () => void createArticle(category, false) },
      { label: t('EDIT_SHARED_RESOURCES_CATEGORY'), callback: () => void editCategory(category, false) },
      {
        label: t('SEND_NOTIFICATION_FOR_RESOURCES_UPDATES'),
        callback: () => void announce('category', category.id),
      },
      { label: t('DELETE_SHARED_RESOURCES_CATEGORY'), classes: ['red'], callback: () => void leave() },
    ],
  })
}

export function showArticleOptions(article: ResourceArticle) {
  const isStillThere = watchPage()
  // The way out of a deleted binder is its category; without one, it is the top of the space.
  const leave = async () => (await deleteArticle(article)) && isStillThere() && goToCategory(article.category?.id)
  Alert.showActionSheet({
    title: t('CHAT_DETAILS_PANEL_ACTIONS_TITLE_LABEL'),
    buttons: [
      { label: t('SHARED_DOCUMENT_ARTICLE_EDIT'), callback: () => void editArticle(article, false) },
      { label: t('SEND_PUSH_NOTIFICATION'), callback: () => void announce('article', article.id) },
      { label: t('SHARED_DOCUMENT_ARTICLE_DELETE'), callback: () => void leave() },
    ],
  })
}
