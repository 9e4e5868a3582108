/*
 * Registers the dialog that lists workspaces, and the action that opens it for the ids it is
 * given. The code of the list and of the tree is loaded only when the action runs.
 */
import { quietly } from '@/core/http'
import type { Dialog } from '@/core/modal/modal'
import { registerActions } from '@/core/navbar/actions'
import { loadPart } from '@/core/parts'
import { tellMissing } from '@/core/page/release'

export const dialogs: Dialog[] = [{ modalName: 'workspace-list', component: () => import('./WorkspaceListDialog.vue') }]

registerActions({
  /** The bars know the workspaces by their ids. */
  async chooseWorkspace(options) {
    try {
      const [{ WorkspaceList }, { Tree }] = await Promise.all([
        loadPart(() => import('./workspaceList')),
        loadPart(() => import('@/services/workspaces/tree/tree')),
      ])
      // The ids are looked up in the tree, so it has to be there first.
      await quietly(Promise.resolve(Tree.getTree()))
      // The lookup gives a list: its first node is taken, and an id that isn't found adds nothing.
      const workspaces = options.flatMap(({ value }) => Tree.findWorkspaceById(Number(value)).slice(0, 1))
      WorkspaceList.show({ workspaces, type: 'action' })
    } catch {
      tellMissing()
    }
  },
})
