import { listAddress } from '@/core/router/listAddress'
import type { State } from '@/core/router/states'

const editor = () => import('./FormEditor.vue')

export const states: State[] = [
  { name: 'auth.admin.forms', ...listAddress('/forms'), component: () => import('./Forms.vue') },
  { name: 'auth.admin.forms.add', url: '/add?tab', component: editor },
  { name: 'auth.admin.forms.edit', url: '/edit/{formId:int}?tab', component: editor },
]
