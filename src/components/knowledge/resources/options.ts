import { Alert } from '@/core/alert/alert'
import type { ActionSheetButton } from '@/core/alert/records'
import { ask } from '@/core/alert/questions'
import { go } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import type { ResourceArticle, ResourceCategory } from '@/services/knowledge/sharedDocuments/records'
import { SharedDocuments } from '@/services/knowledge/sharedDocuments/sharedDocuments'
import { createArticle, createCategory, editArticle, editCategory } from './editing'
import { hasEditor, type Editors } from './editors'
import { deleteArticle, deleteCategory } from './removal'

/** What a panel does, once there is one. */
const withEditor = (name: keyof Editors, key: string, edit: () => Promise<unknown>): ActionSheetButton[] =>
  hasEditor(name) ? [{ label: t(key), callback: () => void edit() }] : []

const isTold = () => false // by the request

/** What is typed stays until it has been sent, or somebody closes the dialog. */
async function announce(kind: 'category' | 'article', id: number) {
  const fields = ['Titre de la notification', 'Contenu de la notification'].map((label) => ({
    label,
    value: '',
    required: true,
  }))
  const dialog = {
    title: 'Envoyer une notification',
    text: "Prévenez les utilisateurs d'une mise à jour des ressources.",
    button: { label: 'Envoyer', classes: ['red', 'bold'] },
    textAreas: fields,
  }
  while (await ask(Alert.showTextArea(dialog))) {
    const [title, content] = fields.map(({ value }) => value.trim())
    const sending = SharedDocuments.announce(kind, id, { title, content })
    if (await sending.then(() => true, isTold)) return
  }
}

/** Around the folder, or at the top. */
export const goToCategory = (id?: number | null) =>
  id ? go('auth.sharedDocuments.categories', { categoryId: id }) : go('auth.sharedDocuments.root-categories')

export function showCategoryOptions(category: ResourceCategory) {
  const leave = async () => (await deleteCategory(category)) && goToCategory(category.parent?.id)
  Alert.showActionSheet({
    title: 'Options',
    buttons: [
      ...withEditor('SharedDocumentCategory', 'CREATE_SHARED_RESOURCE_CATEGORY', () => createCategory(category, false)),
      ...withEditor('SharedDocumentArticle', 'CREATE_SHARED_RESOURCES_ARTICLE', () => createArticle(category, false)),
      ...withEditor('SharedDocumentCategory', 'EDIT_SHARED_RESOURCES_CATEGORY', () => editCategory(category, false)),
      {
        label: t('SEND_NOTIFICATION_FOR_RESOURCES_UPDATES'),
        callback: () => void announce('category', category.id),
      },
      { label: t('DELETE_SHARED_RESOURCES_CATEGORY'), classes: ['red'], callback: () => void leave() },
    ],
  })
}

export function showArticleOptions(article: ResourceArticle) {
  const leave = async () =>
    (await deleteArticle(article, article.resources?.length)) && goToCategory(article.category?.id)
  Alert.showActionSheet({
    title: 'Options',
    buttons: [
      ...withEditor('SharedDocumentArticle', 'SHARED_DOCUMENT_ARTICLE_EDIT', () => editArticle(article, false)),
      { label: t('SEND_PUSH_NOTIFICATION'), callback: () => void announce('article', article.id) },
      { label: t('SHARED_DOCUMENT_ARTICLE_DELETE'), callback: () => void leave() },
    ],
  })
}
