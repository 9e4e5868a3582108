import type { Dialog } from '@/core/modal/modal'
import { registerActions } from '@/core/navbar/actions'
import { setParams } from '@/core/router/router'
import { ChangePassword } from './changePassword'

export const dialogs: Dialog[] = [
  { modalName: 'change_password', component: () => import('./ChangePasswordDialog.vue') },
]

registerActions({
  async changePassword() {
    await ChangePassword.createPanel().catch(() => {}) // closed without a new password
    setParams({ askChangePassword: null }) // a reload doesn't ask again
  },
})
