/*
 * Creates, reads, renames, moves and deletes the folders of workspaces by request. Those that
 * write share the `write` options, which name the tree and the posts as changed, while the two
 * that read have a shape for their answers instead. Deletion is the one request that passes
 * through `withdraw`.
 */
import { id, list, shape, text } from '@/core/answerShapes'
import { apiPath, Http, type RequestOptions } from '@/core/http'
import { withdraw } from '@/services/actions'
import { folderShape, type Folder } from './records'

type WithId = { id: number }

/** Options of a request that changes a folder; posts name theirs. */
const write = { changes: ['tree', 'posts'] } satisfies RequestOptions

/** Requests about folders in workspaces. */
class FoldersService {
  /** Without a parent, the folder is created at the top level of the workspace. */
  add(name: string, workspaceId: number, parentId: number | null = null) {
    // The top level is sent as a `folder_id` of null, not left out.
    const body = { folder_name: name, workspace_id: workspaceId, folder_id: parentId }
    return Http.post('/folders', body, { ...write, doubles: true, reads: folderShape })
  }

  getFolder(id: number) {
    return Http.get(apiPath`/folders/${id}`, { reads: folderShape })
  }

  getFolders() {
    return Http.get<Pick<Folder, 'id' | 'name'>[]>('/folders', { reads: list(shape({ id, name: text })) })
  }

  update(folder: Folder) {
    return Http.put(apiPath`/folders/${folder.id}`, folder, write)
  }

  delete(folder: WithId, seen?: string) {
    return withdraw(Http.delete(apiPath`/folders/${folder.id}`, { ...write, seen }))
  }

  /**
   * Names the workspace as well as the parent, so a null parent still says at whose top level the
   * folder belongs.
   */
  moveFolder(folderId: number, workspaceId: number, parentId: number | null) {
    const body = { workspace_id: workspaceId, folder_id: parentId }
    return Http.put(apiPath`/folders/${folderId}/parent`, body, write)
  }

  /**
   * Names another folder as the target and no workspace, unlike `moveFolder`.
   */
  move(folder: WithId, target: WithId) {
    return Http.put(apiPath`/folders/move/${folder.id}`, { folderMove: target.id }, write)
  }
}

export const Folders = new FoldersService()
