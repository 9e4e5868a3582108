import { listAddress } from '@/core/router/listAddress'
import type { State } from '@/core/router/states'

export const states: State[] = [
  { name: 'auth.admin.forms', ...listAddress('/forms'), component: () => import('./Forms.vue') },
  // The list draws the editor in its place, so that it stays open when a new form gets its address.
  // A new workspace brings itself along.
  { name: 'auth.admin.forms.add', url: '/add?tab&{workspace:int}' },
  { name: 'auth.admin.forms.edit', url: '/edit/{formId:int}?tab' },
]
