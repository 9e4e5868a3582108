import type { Person } from '../records/people'
import { hasRole } from '../records/people'
import { allowed, defineRoutes, found, refuse } from '../requests'
import type { Folder, Workspace } from '../records/workspaces'

interface ById {
  Params: { id: number }
  Body: { folder_name?: string; name?: string; description?: string; workspace_id?: number; folder_id?: number | null }
}

/** Folders in workspaces. They contain posts and other folders. */
export default defineRoutes(({ api, workspaces, posts }) => {
  const { folders } = workspaces

  function mayArrange(workspace: Workspace | undefined, person: Person) {
    if (!workspace || !workspaces.mayWrite(workspace, person)) return false
    return !workspace.only_owner_folder_create || workspace.ownerId === person.id || hasRole(person, 'ROLE_ADMIN')
  }
  const arranged = ({ user, params }: { user: Person; params: ById['Params'] }) =>
    allowed(folders.get(params.id), ({ workspaceId }) => mayArrange(workspaces.all.get(workspaceId), user))

  /** Returns the id of the parent folder. It must be in the same workspace, and not within the folder itself. */
  function parentIn(workspaceId: number, parentId: number | null | undefined, folder?: Folder) {
    if (!parentId) return null
    const parent = folders.get(parentId)
    if (parent?.workspaceId !== workspaceId) refuse(400)
    for (let above: Folder | undefined = parent; above; above = folders.get(above.parentId)) {
      if (above.id === folder?.id) refuse(400)
    }
    return parentId
  }

  api.post<ById>('/folders', ({ user, body }) => {
    const workspace = allowed(workspaces.all.get(Number(body.workspace_id)), (one) => mayArrange(one, user))
    const name = body.folder_name?.trim() || refuse(400)
    const parentId = parentIn(workspace.id, body.folder_id)
    const folder = folders.insert({ workspaceId: workspace.id, parentId, name, description: '' })
    const parent = folders.get(parentId)
    return { ...workspaces.folder(folder), parent: parent ? workspaces.folder(parent) : null }
  })
  api.get('/folders', ({ user }) =>
    folders.all().flatMap(({ id, name, workspaceId }) => {
      const workspace = workspaces.all.get(workspaceId)!
      return workspaces.mayRead(workspace, user) ? [{ id, name, workspace_name: workspace.name }] : []
    }),
  )
  api.get<ById>('/folders/:id(\\d+)', ({ user, params }) =>
    workspaces.folder(
      allowed(folders.get(params.id), ({ workspaceId }) => workspaces.mayOpen(workspaces.all.get(workspaceId)!, user)),
    ),
  )
  api.put<ById>('/folders/:id(\\d+)', (request) => {
    const folder = arranged(request)
    const { name = folder.name, description = folder.description } = request.body
    folders.update(folder.id, { name: name.trim() || refuse(400), description: description ?? '' })
  })
  api.put<ById>('/folders/:id(\\d+)/parent', (request) => {
    const folder = arranged(request)
    folders.update(folder.id, { parentId: parentIn(folder.workspaceId, request.body.folder_id, folder) })
  })

  // Posts in a deleted folder aren't deleted: they stay in the workspace.
  function remove(folder: Folder) {
    for (const inner of folders.filter(({ parentId }) => parentId === folder.id)) remove(inner)
    for (const post of posts.all.filter(({ folderId }) => folderId === folder.id))
      posts.all.update(post.id, { folderId: null })
    folders.remove(folder.id)
  }
  api.delete<ById>('/folders/:id(\\d+)', (request) => remove(arranged(request)))

  api.get<ById>('/folders/:id(\\d+)/ancestors', ({ params }) => {
    const above: Folder[] = []
    for (
      let folder = folders.get(found(folders.get(params.id)).parentId);
      folder;
      folder = folders.get(folder.parentId)
    )
      above.push(folder)
    return above.map((folder) => workspaces.folder(folder))
  })
})
