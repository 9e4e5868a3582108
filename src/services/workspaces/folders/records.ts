/** A folder for posts in a workspace. */
export interface Folder {
  id: number
  name: string
  workspace_id: number
  description?: string
  folders?: Folder[]
  parent?: Folder | null
}
