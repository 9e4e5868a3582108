/*
 * Maps the dialogs of the space to components that are imported only when needed. A modalName must
 * match the name that its panel is built with, such as 'add_edit_shared_document_article'.
 */
import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [
  { modalName: 'add_edit_shared_document_category_shared', component: () => import('./FolderDialog.vue') },
  { modalName: 'add_edit_shared_document_article', component: () => import('./BinderDialog.vue') },
  { modalName: 'import_shared_document_resource_shared', component: () => import('./ResourceDialog.vue') },
  { modalName: 'import_shared_document_import_resources_shared', component: () => import('./ImportDialog.vue') },
]
