/*
 * Lists the tree dialog and registers the action that opens it. The service is loaded at that
 * moment; if loading or showing it fails, `tellMissing` steps in.
 */
import { quietly } from '@/core/http'
import type { Dialog } from '@/core/modal/modal'
import { registerActions } from '@/core/navbar/actions'
import { loadPart } from '@/core/parts'
import { tellMissing } from '@/core/page/release'

export const dialogs: Dialog[] = [{ modalName: 'tree-modal', component: () => import('./TreeModalDialog.vue') }]

registerActions({
  async openTree() {
    try {
      const { TreeModal } = await loadPart(() => import('./treeModal'))
      await quietly(TreeModal.show())
    } catch {
      tellMissing()
    }
  },
})
