import { importPosts, type SentImport, updatePosts } from '../records/postImport'
import { type InputMapping, movePosts } from '../records/postMoves'
import { PostNews } from '../records/postNews'
import { defineRoutes, found, isTrue, needs, only, refuse } from '../requests'

const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')

interface Move {
  Params: { id: number; toId: number }
  Body: { inputMapping?: InputMapping | null; selectedIds?: unknown[]; excludedIds?: unknown[] }
}

/** Importing posts from a spreadsheet, and moving them to another workspace. */
export default defineRoutes((server) => {
  const { api, workspaces, posts } = server

  api.post<{ Params: { id: number }; Body: { importForm?: SentImport; dryRun?: boolean } }>(
    '/workspaces/:id(\\d+)/customs/posts',
    needs({ id: 'administer workspace' }),
    ({ named, body, user }) => {
      const run = { person: user, isDry: isTrue(body.dryRun) }
      return { total_imported_posts: importPosts(server, named.workspace, body.importForm ?? {}, run) }
    },
  )
  api.post<{ Body: { updateForm?: SentImport; dryRun?: boolean; workspaceId?: number } }>(
    '/workspaces/update/posts',
    editors,
    ({ body, user }) => {
      const workspace = found(workspaces.all.get(Number(body.workspaceId)))
      const run = { person: user, isDry: isTrue(body.dryRun) }
      return { total_updated_posts: updatePosts(server, workspace, body.updateForm ?? {}, run) }
    },
  )

  const moving = needs({ id: 'administer workspace', toId: 'administer workspace' })
  /** What is no number could mean any post, so nothing moves then. */
  const toIds = (ids: unknown[] = []) => new Set(ids.map((id) => Number(id) || refuse(400)))
  api.put<Move>(
    '/posts/move/from/:id(\\d+)/to/:toId(\\d+)',
    moving,
    ({ named: { workspace: from }, params, body, user }) => {
      const to = workspaces.all.get(params.toId)!
      const [selected, excluded] = [toIds(body.selectedIds), toIds(body.excludedIds)]
      const isMeant = ({ id }: { id: number }) => (!selected.size || selected.has(id)) && !excluded.has(id)
      const moved = movePosts(server, from, to, body.inputMapping ?? {}, isMeant)
      const news = new PostNews(server)
      for (const id of moved) news.changed(posts.all.get(id)!, user)
      return moved
    },
  )
})
