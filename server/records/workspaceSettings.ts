import { refuse } from '../answers'
import type { Server } from '../server'
import { hasRole, type Person } from './people'
import { allFiles } from './postAnswers'
import type { PostStatus, ReactionKind, Workspace } from './workspaces'

interface Identified {
  id?: number | string | null
}

/** The workspace as the back office sends it, with all its members. */
export interface SentWorkspace extends Record<string, unknown> {
  name?: string
  category?: Identified | null
  owner?: Identified | null
  icon?: { hard_name?: string } | null
  post_status?: Partial<PostStatus>[]
  reactions?: Partial<ReactionKind>[]
  workspace_form?: Identified | null
}

/** Members that aren't settings: they are computed, or changed by other requests. */
const told = new Set([
  ...['id', 'category', 'owner', 'owner_id', 'has_owner', 'icon', 'icon_name', 'position', 'archived_at'],
  ...['reader', 'writer', 'workspace_form', 'post_status', 'reactions', 'tracks', 'slots', 'folders'],
  ...['categoryId', 'ownerId', 'formId', 'user_is_subscribed', 'followers', 'writers', 'admins'],
  ...['is_user_in_ous_for_read_management', 'is_user_in_ous_for_write_management'],
  'is_user_in_ous_for_half_read_management',
])

const forSuperAdmins = new Set([
  ...['hidden', 'readable_by_default', 'writable_by_default'],
  ...['readable_by_default_for_internals', 'writable_by_default_for_internals'],
])

/** Turns an uploaded picture into the workspace's icon, which everybody can see. */
export function takeIcon({ files }: Server, icon: SentWorkspace['icon'], by: Person) {
  const upload = files.uploads.get(icon?.hard_name)
  if (!upload?.type.startsWith('image/') || upload.personId !== by.id) return {}
  files.uploads.update(upload.id, { picture: true })
  return { icon_name: upload.id }
}

function readSettings(server: Server, sent: SentWorkspace, by: Person) {
  const { workspaces, people } = server
  const name = String(sent.name ?? '').trim()
  const category = workspaces.categories.get(Number(sent.category?.id))
  if (!name || !sent.category) refuse(400)
  if (!category) return refuse(409, { error: 'UI_CATEGORY_GONE' })
  const isAllowed = (key: string) => !told.has(key) && (!forSuperAdmins.has(key) || hasRole(by, 'ROLE_SUPER_ADMIN'))
  return {
    ...Object.fromEntries(Object.entries(sent).filter(([key]) => isAllowed(key))),
    name,
    categoryId: category.id,
    ownerId: people.all.get(Number(sent.owner?.id))?.id ?? null,
    ...takeIcon(server, sent.icon, by),
  }
}

const nextPosition = ({ workspaces }: Server, categoryId: number) =>
  1 + Math.max(-1, ...workspaces.all.filter((one) => one.categoryId === categoryId).map(({ position }) => position))

/** One that somebody stores anew, after a colleague has deleted it, comes with its form, statuses and reactions. */
export function createWorkspace(server: Server, sent: SentWorkspace, by: Person) {
  const settings = readSettings(server, sent, by)
  const { all, forms, statuses, reactions } = server.workspaces
  const workspace = all.insert({
    icon_name: server.files.uploads.get(String(sent.icon_name))?.id ?? '',
    icon_color: '#30CCD6',
    description: '',
    archived_at: null,
    ...settings,
    formId: forms.get(Number(sent.workspace_form?.id))?.id ?? null,
    default_view_status: null,
    position: nextPosition(server, settings.categoryId),
  } as Omit<Workspace, 'id'>)
  const place = { id: undefined, workspace: undefined, workspaceId: workspace.id }
  for (const status of sent.post_status ?? []) statuses.insert({ ...status, ...place } as Omit<PostStatus, 'id'>)
  for (const reaction of sent.reactions ?? []) reactions.insert({ ...reaction, ...place } as Omit<ReactionKind, 'id'>)
  return workspace
}

/** Saves the settings. People get the rights that come with a new setting, but nobody loses a right that they have. */
export function changeWorkspace(server: Server, workspace: Workspace, sent: SentWorkspace, by: Person) {
  const { workspaces, people } = server
  const settings = readSettings(server, sent, by)
  for (const person of people.all.all()) {
    const [before, now] = [workspace, { ...workspace, ...settings }].map((each) =>
      Object.entries(workspaces.firstRights(each, person)),
    )
    const changed = now.filter(([, has], index) => has !== before[index][1])
    // People who would lose a right get a rule of their own that keeps it.
    if (changed.length) workspaces.setRule(workspace, person, Object.fromEntries(changed.filter(([, has]) => has)))
  }
  const isMoved = settings.categoryId !== workspace.categoryId
  workspaces.all.update(workspace.id, {
    ...settings,
    ...(isMoved && { position: nextPosition(server, settings.categoryId) }),
  })
  for (const { id, tile_order } of sent.post_status ?? []) {
    const status = workspaces.statuses.get(Number(id))
    if (status?.workspaceId === workspace.id && tile_order != null)
      workspaces.statuses.update(status.id, { tile_order: Number(tile_order) })
  }
}

/** Copies the settings, statuses, reactions and people of a workspace, but not its posts and folders. */
export function duplicateWorkspace(server: Server, workspace: Workspace) {
  const { all, statuses, reactions } = server.workspaces
  const copy = all.insert({
    ...structuredClone(workspace),
    id: undefined,
    name: `${workspace.name} (copie)`,
    position: nextPosition(server, workspace.categoryId),
    archived_at: null,
    default_view_status: null,
  } as unknown as Workspace)
  const isHere = ({ workspaceId }: { workspaceId: number }) => workspaceId === workspace.id
  for (const status of statuses.filter(isHere)) statuses.insert({ ...status, id: undefined, workspaceId: copy.id })
  for (const reaction of reactions.filter(isHere))
    reactions.insert({ ...reaction, id: undefined, workspaceId: copy.id })
  copyRights(server, workspace, copy)
  return copy
}

export function copyRights({ workspaces, people }: Server, source: Workspace, target: Workspace) {
  for (const person of people.all.all()) {
    const { is_readable, is_half_readable, is_writable, is_admin } = workspaces.ruleOf(source, person)
    workspaces.setRule(target, person, { is_readable, is_half_readable, is_writable, is_admin })
  }
}

/** Deletes a workspace with everything in it. */
export function removeWorkspace({ workspaces, posts, discussions, files }: Server, { id }: Workspace) {
  const isHere = ({ workspaceId }: { workspaceId: number }) => workspaceId === id
  const gone = new Set(posts.all.filter(isHere).map((post) => post.id))
  for (const postId of gone) files.removeAll(allFiles(posts.all.get(postId)!))
  discussions.comments.removeWhere(({ kind, subjectId }) => kind === 'post' && gone.has(subjectId))
  posts.all.removeWhere(isHere)
  workspaces.statuses.removeWhere(isHere)
  workspaces.folders.removeWhere(isHere)
  workspaces.rules.removeWhere(({ workspace_id }) => workspace_id === id)
  workspaces.all.remove(id)
}
