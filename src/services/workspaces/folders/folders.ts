import { apiPath, Http } from '@/core/http'
import { withdraw } from '@/services/actions'
import type { Folder } from './records'

type WithId = { id: number }

/** Requests about folders in workspaces. After a change, the caller empties the tree's cache. */
class FoldersService {
  /** Without a parent, the folder is created at the top level of the workspace. */
  add(name: string, workspaceId: number, parentId: number | null = null) {
    return Http.post<Folder>('/folders', { folder_name: name, workspace_id: workspaceId, folder_id: parentId })
  }

  getFolder(id: number) {
    return Http.get<Folder>(apiPath`/folders/${id}`)
  }

  getFolders() {
    return Http.get<Pick<Folder, 'id' | 'name'>[]>('/folders')
  }

  update(folder: Folder) {
    return Http.put(apiPath`/folders/${folder.id}`, folder)
  }

  delete(folder: WithId) {
    return withdraw(Http.delete(apiPath`/folders/${folder.id}`))
  }

  moveFolder(folderId: number, workspaceId: number, parentId: number | null) {
    return Http.put(apiPath`/folders/${folderId}/parent`, { workspace_id: workspaceId, folder_id: parentId })
  }

  move(folder: WithId, target: WithId) {
    return Http.put(apiPath`/folders/move/${folder.id}`, { folderMove: target.id })
  }

  getAncestors(id: number) {
    return Http.get<Folder[]>(apiPath`/folders/${id}/ancestors`)
  }
}

export const Folders = new FoldersService()
