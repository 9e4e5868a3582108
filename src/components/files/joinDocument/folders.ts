import { compareTexts } from '@/core/compareTexts'
import type { Folder } from '@/services/workspaces/folders/records'

export const orderFoldersByName = (folders: Folder[] = []) =>
  [...folders].sort((one, other) => compareTexts(one.name, other.name))

/** Whether a folder is the selected one, or leads to it. */
export const isFolderActive = (folder: Folder, selected: Folder | null): boolean =>
  folder.id === selected?.id || (folder.folders ?? []).some((child) => isFolderActive(child, selected))
