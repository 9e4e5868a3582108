/*
 * Pairs the name `EditArticle` opens with its component, imported on demand.
 */
import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [
  { modalName: 'blog_admin_article', component: () => import('./EditArticleDialog.vue') },
]
