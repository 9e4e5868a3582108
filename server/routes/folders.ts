/*
 * Manages the tree of folders in each workspace: creating, renaming, moving, listing and deleting.
 * Creation and moves pass through one check of the new parent, which keeps a tree within its
 * workspace and free of circles. The walks up to the ancestors and down through inner folders have
 * no limit of their own and end because of that rule.
 */
import { toFolderState } from '../../src/services/workspaces/comparedState'
import { Known, LongText, Named, Text } from '../bodies'
import { checkSeen, defineRoutes, needs, refuse, takes } from '../requests'
import type { Folder } from '../records/workspaces'

const parent = Known('read folder')
const arranging = needs({ id: 'arrange folder' })

/** Folders in workspaces. They contain posts and other folders. */
export default defineRoutes(({ api, workspaces, posts }) => {
  const { folders } = workspaces

  /** Returns the id of the parent folder. It must be in the same workspace, and not within the folder itself. */
  function parentIn(workspaceId: number, parentId: number | null | undefined, folder?: Folder) {
    // No parent means the top level. A move without a folder_id therefore takes the folder out of
    // its parent.
    if (!parentId) return null
    const parent = folders.get(parentId)
    // Also refuses a parent that doesn't exist, as its workspaceId is then undefined.
    if (parent?.workspaceId !== workspaceId) refuse(400)
    // Walks up from the new parent. If folder 1 holds 2 and 2 holds 3, moving 1 into 3 passes 3
    // and 2, meets 1 and is refused. A new folder has no id yet, so nothing matches.
    for (let above: Folder | undefined = parent; above; above = folders.get(above.parentId)) {
      if (above.id === folder?.id) refuse(400)
    }
    return parentId
  }

  const creating = takes({ folder_name: Text, workspace_id: Named('arrange workspace'), folder_id: parent })
  api.post('/folders', creating, ({ named: { workspace }, body }) => {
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
  api.get('/folders/:id(\\d+)', needs({ id: 'read folder' }), ({ named }) => workspaces.folder(named.folder))
  const changing = takes({ name: Text, description: LongText }, arranging)
  api.put('/folders/:id(\\d+)', changing, ({ named: { folder }, body }) => {
    // A value that was left out keeps its stored text. A blank name is refused, while a
    // description of null becomes empty.
    const { name = folder.name, description = folder.description } = body
    folders.update(folder.id, { name: name?.trim() || refuse(400), description: description ?? '' })
  })
  api.put('/folders/:id(\\d+)/parent', takes({ folder_id: parent }, arranging), ({ named: { folder }, body }) => {
    folders.update(folder.id, { parentId: parentIn(folder.workspaceId, body.folder_id, folder) })
  })

  // Posts in a deleted folder aren't deleted: they stay in the workspace.
  function remove(folder: Folder) {
    // Inner folders go first and posts are released before their folder is removed, so nothing is
    // left pointing to a folder that is gone.
    for (const inner of folders.filter(({ parentId }) => parentId === folder.id)) remove(inner)
    for (const post of posts.all.filter(({ folderId }) => folderId === folder.id))
      posts.all.update(post.id, { folderId: null })
    folders.remove(folder.id)
  }
  api.delete('/folders/:id(\\d+)', arranging, ({ named, query }) => {
    checkSeen(query, toFolderState(workspaces.folder(named.folder)))
    remove(named.folder)
  })

  api.get('/folders/:id(\\d+)/ancestors', needs({ id: 'read folder' }), ({ named }) => {
    const above: Folder[] = []
    // Starts at the parent, so the folder itself isn't in the result. The nearest folder comes
    // first and the top one last.
    let folder = folders.get(named.folder.parentId)
    for (; folder; folder = folders.get(folder.parentId)) above.push(folder)
    return above.map((folder) => workspaces.folder(folder))
  })
})
