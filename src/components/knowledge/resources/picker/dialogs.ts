import type { Dialog } from '@/core/modal/modal'
import { User } from '@/core/user/user'

export const dialogs: Dialog[] = [
  {
    modalName: 'select-shared-documents',
    component: () => import('./SelectSharedDocumentsDialog.vue'),
    isOffered: () => User.isLoggedIn() && User.getUserObject() !== null,
    // It finds out whether there is anything to choose from.
    mountsEarly: true,
  },
]
