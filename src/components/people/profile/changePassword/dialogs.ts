import type { Dialog } from '@/core/modal/modal'
import { registerActions } from '@/core/navbar/actions'
import { setParams } from '@/core/router/router'
import { ChangePassword } from './changePassword'

export const dialogs: Dialog[] = [
  { modalName: 'change_password', component: () => import('./ChangePasswordDialog.vue') },
]

registerActions({
  changePassword() {
    ChangePassword.createPanel().catch(() => {}) // closed without a new password
    setParams({ askChangePassword: null }, { replace: true }) // neither a reload nor the way back asks again
  },
})
