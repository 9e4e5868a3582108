import { RoleStore } from '@/core/roles'

type Workspace = { id: number }

export const workspacePermissionFormat = ({ id }: Workspace, permission: string) => `${id}_${permission.toUpperCase()}`

/** Whether the signed-in user holds a right ("read", "silent", "write", "admin") on a workspace. */
export const workspacePermissionCheck = (workspace: Workspace, permission: string) =>
  RoleStore.has(workspacePermissionFormat(workspace, permission))
