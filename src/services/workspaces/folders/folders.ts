import { load } from '@/services/load'
import type { Folder } from './records'

/** Folders inside workspaces. */
class FoldersService {
  getFolder(id: number) {
    return load<Folder>(`/folders/${id}`)
  }
}

export const Folders = new FoldersService()
