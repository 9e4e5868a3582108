import type { Folder } from '@/services/workspaces/folders/records'

export const orderFoldersByName = (folders: Folder[] = []) =>
  [...folders].sort((one, other) => one.name.toLowerCase().localeCompare(other.name.toLowerCase()))

/** Whether a folder is the selected one, or leads to it. */
export const isFolderActive = (folder: Folder, selected: Folder | null): boolean =>
  folder.id === selected?.id || (folder.folders ?? []).some((child) => isFolderActive(child, selected))
