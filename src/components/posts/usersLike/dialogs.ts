import type { Dialog } from '@/core/modal/modal'

export const dialogs: Dialog[] = [{ modalName: 'users_like', component: () => import('./UsersLikeDialog.vue') }]
