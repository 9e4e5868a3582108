/*
 * Works out what the reader may do with a workspace from role names built on its id, the global
 * ROLE_ADMIN role and the user ids on the record.
 */
import { RoleStore } from '@/core/roles'
import { User } from '@/core/user/user'
import type { Workspace } from './records'

/** The reader's rights on a workspace besides reading and writing. */

export const isOwner = ({ owner_id }: Workspace) => User.isMe(owner_id)

/** The owner and the managers chosen by them. */
export const isManager = ({ id, owner }: Workspace) => RoleStore.has(`${id}_ADMIN`) || User.isMe(owner?.id)

/** Whoever writes there without reading sees only their own posts. */
export const mayOnlyWrite = ({ id, subscription_less }: Workspace) =>
  RoleStore.has(`${id}_WRITE`) && !subscription_less && !RoleStore.hasAny([`${id}_READ`, `${id}_ADMIN`, 'ROLE_ADMIN'])

export function mayExportPosts(workspace: Workspace) {
  const { id, has_owner, everyone_can_export, subscription_less } = workspace
  if ((has_owner && isOwner(workspace)) || RoleStore.has(`${id}_ADMIN`) || User.hasRole('ROLE_ADMIN')) return true
  // In a workspace without subscriptions the open setting is enough; elsewhere the reader also
  // needs its READ role. A writer without that role is left with mayExportOwnPosts.
  return Boolean(everyone_can_export && (subscription_less || RoleStore.has(`${id}_READ`)))
}

export const mayExportOwnPosts = ({ id, writers_can_export }: Workspace) =>
  Boolean(writers_can_export) && RoleStore.has(`${id}_WRITE`)

export const mayExportFiles = (workspace: Workspace) => User.hasRole('ROLE_ADMIN') || isManager(workspace)

export const mayExportParticipants = (workspace: Workspace) => User.hasRole('ROLE_ADMIN') || isOwner(workspace)

/**
 * ROLE_ADMIN by itself isn't enough here, unlike for the two exports above, and managers need the
 * workspace's own switch.
 */
export const mayManageParticipants = (workspace: Workspace) =>
  isOwner(workspace) || Boolean(workspace.subscribers_manageable_by_admins && isManager(workspace))
