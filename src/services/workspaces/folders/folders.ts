import { Http } from '@/core/http'
import type { Folder } from './records'

/** Folders inside workspaces. */
class FoldersService {
  getFolder(id: number) {
    return Http.get<Folder>(`/folders/${id}`)
  }
}

export const Folders = new FoldersService()
