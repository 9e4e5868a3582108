/*
 * Changes posts in bulk for administrators of the workspaces concerned. Each route declares its
 * body and the rights it needs with `takes`, then passes the workspace found by that check to a
 * record function that does the work. The move also turns the sent ids into a test for single
 * posts, and reports the posts that `movePosts` returns as news.
 */
import { ByName, Each, Figure, Flag, List, Named, Scalar } from '../bodies'
import { importForm, importPosts, updatePosts } from '../records/postImport'
import { movePosts } from '../records/postMoves'
import { PostNews } from '../records/postNews'
import { defineRoutes, needs, refuse, takes } from '../requests'

/** Importing posts from a spreadsheet, and moving them to another workspace. */
export default defineRoutes((server) => {
  const { api, workspaces, posts } = server

  const importing = takes({ importForm, dryRun: Flag }, needs({ id: 'administer workspace' }))
  api.post('/workspaces/:id(\\d+)/customs/posts', importing, ({ named, body, user }) => {
    const run = { person: user, isDry: Boolean(body.dryRun) }
    return { total_imported_posts: importPosts(server, named.workspace, body.importForm ?? {}, run) }
  })
  const updating = takes({ updateForm: importForm, dryRun: Flag, workspaceId: Named('administer workspace') })
  api.post('/workspaces/update/posts', updating, ({ named, body, user }) => {
    const run = { person: user, isDry: Boolean(body.dryRun) }
    return { total_updated_posts: updatePosts(server, named.workspace, body.updateForm ?? {}, run) }
  })

  const moving = takes(
    { inputMapping: ByName(Scalar), ...Each(List(Figure), 'selectedIds', 'excludedIds') },
    needs({ id: 'administer workspace', toId: 'administer workspace' }),
  )
  /** What is no number could mean any post, so nothing moves then. */
  const toIds = (ids: number[] = []) => new Set(ids.map((id) => id || refuse(400)))
  api.put('/posts/move/from/:id(\\d+)/to/:toId(\\d+)', moving, ({ named: { workspace: from }, params, body, user }) => {
    // Both ids in the path are workspaces and `named.workspace` serves as the source, so the
    // target is looked up separately.
    const to = workspaces.all.get((params as { toId: number }).toId)!
    const [selected, excluded] = [toIds(body.selectedIds), toIds(body.excludedIds)]
    // No selection means every post, and exclusion wins: with 4 and 7 selected and 7 excluded,
    // just 4 qualifies.
    const isMeant = ({ id }: { id: number }) => (!selected.size || selected.has(id)) && !excluded.has(id)
    const moved = movePosts(server, from, to, body.inputMapping ?? {}, isMeant)
    const news = new PostNews(server)
    for (const id of moved) news.changed(posts.all.get(id)!, user)
    return moved
  })
})
