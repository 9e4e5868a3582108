import { Tree } from './tree'

/** A colleague has published there. Some servers don't say which post: it counts all the same. */
export function countNewPost(workspaceId: number, postId?: number) {
  const nodes = Tree.findWorkspaceById(workspaceId)
  if (Tree.tree && !nodes.length) Tree.renewSoon() // a new workspace, as it seems
  for (const { workspace_data: data } of nodes) {
    const unread = (data.unread_post ??= [])
    const id = postId ?? -1 - unread.length
    if (unread.includes(id)) continue
    unread.push(id)
    Tree.countUnread(data, 1)
  }
}

export function countRemovedPost(workspaceId: number, postId?: number) {
  for (const { workspace_data: data } of Tree.findWorkspaceById(workspaceId)) {
    const unread = data.unread_post ?? []
    if (!postId && unread.length) Tree.renewSoon() // perhaps one of these
    if (!postId || !unread.includes(postId)) continue
    data.unread_post = unread.filter((id) => id !== postId)
    Tree.countUnread(data, -1)
  }
}
