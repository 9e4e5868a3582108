import { reactive } from 'vue'
import { quietly } from '@/core/http'
import { Modal } from '@/core/modal/modal'
import { Tree } from '@/services/workspaces/tree/tree'
import { TreePath } from '@/components/posts/tree/path'

/** The dialog that leads to every category, workspace and folder. The springboard shows the same tree beside its widgets. */
class TreeModalService extends TreePath {
  /** For hosts of the tree: the view to return to once no place is chosen any more. */
  currentMode = 'posts' as const

  async init() {
    this.reset()
    this.fill(await quietly(Tree.getTreeFromServer()).catch(() => Tree.getTree()))
    return this.tree
  }

  async show() {
    await this.init()
    Modal.open('tree-modal')
  }

  cancel() {
    Modal.close('tree-modal')
  }
}

export const TreeModal = reactive(new TreeModalService() as object) as TreeModalService
