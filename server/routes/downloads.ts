/*
 * Sends the files of one post or of a whole workspace as an archive, and serves workspace
 * pictures. Both archives collect their files through attachmentsOf, which asks for what the given
 * person may see in each post. Pictures are either stored files or drawn on request from the
 * workspace's initial.
 */
import { sendDrawing } from '../records/fileStream'
import { drawInitials } from '../demo/portraits'
import type { Attachment } from '../records/files'
import { readPeriod } from '../dates'
import type { Person } from '../records/people'
import type { Post } from '../records/posts'
import { defineRoutes, download, found, needs, open, refuse } from '../requests'

/** Archives of the files of posts, and the pictures of workspaces. */
export default defineRoutes(({ api, files, posts, workspaces }) => {
  // Ids without a stored attachment are skipped, so a missing file does not stop the archive.
  const attachmentsOf = (post: Post, person: Person, inputId?: number): Attachment[] =>
    posts.filesFor(post, person, inputId).flatMap((id) => files.attachments.get(id) ?? [])
  const manages = (person: Person, post: Post) => workspaces.mayManage(posts.workspaceOf(post), person)

  type OfPost = { Querystring: { inputId?: string } }
  for (const path of ['/download/attachments/all/:id(\\d+)/internal.json', '/download/post/:id(\\d+)/attachments']) {
    api.get<OfPost>(path, needs({ id: 'read post' }, download), (request, reply) => {
      const { user, named, query } = request
      const { post } = named
      // The workspace can switch off this download, but its managers keep it.
      if (posts.workspaceOf(post).disable_dl_all_attachments && !manages(user, post)) refuse(403)
      // Counts requests: it goes up before the archive is sent, whether or not the transfer
      // completes.
      posts.all.update(post.id, { downloads: post.downloads + 1 })
      // A missing, zero or non-numeric inputId becomes undefined, which asks for the files without
      // narrowing them to one input.
      return files.sendArchive(
        request,
        reply,
        `Publication ${post.id}`,
        attachmentsOf(post, user, Number(query.inputId) || undefined),
      )
    })
  }

  api.get<{ Querystring: { start?: string; end?: string } }>(
    '/download/workspace/:id(\\d+)/attachments',
    needs({ id: 'manage workspace' }, download),
    (request, reply) => {
      const { user, named, query } = request
      const { workspace } = named
      const isInPeriod = readPeriod(query)
      // The period is tested against created_at of the post, not against the dates of its files.
      const isMeant = (post: Post) => post.workspaceId === workspace.id && isInPeriod(post.created_at)
      return files.sendArchive(
        request,
        reply,
        workspace.name,
        posts.feed(user, isMeant).flatMap((post) => attachmentsOf(post, user)),
      )
    },
  )

  api.get<{ Params: { name: string } }>('/download/workspace/icon/:name', open, (request, reply) => {
    const { name } = request.params
    // The name workspace-12.svg gives the id 12. Any other name leaves id undefined and is looked
    // up as a stored picture.
    const [, id] = name.match(/^workspace-(\d+)\.svg$/) ?? []
    if (!id) return files.sendPicture(request, reply, name)
    const workspace = found(workspaces.all.get(Number(id)))
    const picture = drawInitials(workspace.name[0].toUpperCase(), workspace.id, workspace.icon_color)
    // The drawing depends on the current name and colour, so no-cache makes browsers ask again
    // before they reuse it.
    return sendDrawing(reply, picture, 'no-cache')
  })
})
