/*
 * Registers the routes of the shared documents: an abstract parent with a container as its
 * component, and below it the folders and the list of articles.
 */
import { listAddress } from '@/core/router/listAddress'
import type { State } from '@/core/router/states'

export const states: State[] = [
  {
    name: 'auth.admin.sharedDocuments',
    url: '/shared-documents',
    abstract: true,
    component: () => import('@/core/router/Container.vue'),
  },
  {
    name: 'auth.admin.sharedDocuments.categories',
    url: '/categories',
    component: () => import('./Folders.vue'),
  },
  {
    name: 'auth.admin.sharedDocuments.articles',
    ...listAddress('/articles'),
    component: () => import('./binders'),
  },
]
