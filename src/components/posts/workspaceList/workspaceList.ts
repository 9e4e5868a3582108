/*
 * Holds the workspaces offered in a dialog and does what was wanted with the chosen one. show
 * stores the options and opens the dialog; goToWorkspace then either starts a post in the
 * workspace or goes there, and closes the dialog through cancel.
 */
import { reactive } from 'vue'
import { Modal } from '@/core/modal/modal'
import { runAction } from '@/core/navbar/actions'
import type { WorkspaceNode } from '@/services/workspaces/tree/records'
import { Tree, type View } from '@/services/workspaces/tree/tree'

interface Options {
  workspaces: WorkspaceNode[] | null
  /** To go there, or to write there. */
  type: 'shortcut' | 'action'
  /** Null leaves it to the workspace. */
  displayMode: View | null
}

/** The dialog that asks which of several workspaces is meant. */
class WorkspaceListService implements Options {
  workspaces: Options['workspaces'] = null
  type: Options['type'] = 'shortcut'
  displayMode: Options['displayMode'] = 'posts'

  /**
   * Options left out return to their defaults, so nothing stays from the last opening. A
   * displayMode of null is kept, since defaults only replace undefined.
   */
  show({ workspaces = null, type = 'shortcut', displayMode = 'posts' }: Partial<Options>) {
    Object.assign(this, { workspaces, type, displayMode })
    Modal.open('workspace-list')
  }

  goToWorkspace({ workspace_data: data }: WorkspaceNode) {
    const { id, category } = data.workspace
    // Here displayMode plays no part: the composer only gets the category and the id.
    if (this.type === 'action') runAction('openComposer', { workspace: { category, value: id } })
    else Tree.goToWorkspace(data, this.displayMode)
    this.cancel()
  }

  cancel() {
    this.workspaces = null
    Modal.close('workspace-list')
  }
}

export const WorkspaceList = reactive(new WorkspaceListService()) as WorkspaceListService
