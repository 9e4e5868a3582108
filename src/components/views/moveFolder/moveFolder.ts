import { Panel } from '@/core/modal/panel'
import type { Post } from '@/services/posts/records'
import type { Folder } from '@/services/workspaces/folders/records'
import type { Workspace } from '@/services/workspaces/records'

interface Options {
  workspace: Workspace | null
  /** What is to move: a folder, or a post. */
  folder?: Folder | null
  post?: Post | null
}

/** Asks where in its workspace a folder or a post goes. The answer's folder is null for the top. */
class MoveFolderService extends Panel<{ folder: Folder | null }> {
  workspace: Workspace | null = null
  folder: Folder | null = null
  post: Post | null = null
  pickedFolder: Folder | null = null

  createPanel({ workspace, folder = null, post = null }: Options) {
    Object.assign(this, { workspace, folder, post, pickedFolder: post?.folder ?? null })
    return this.ask()
  }

  /** Never the folder that moves, nor what lies in it. */
  getFolders(folders: Folder[] = this.workspace?.folders ?? []) {
    return folders.filter(({ id }) => id !== this.folder?.id)
  }
}

export const MoveFolder = new MoveFolderService('move_folder')
